#pragma once
#include <string_view>
#include <utility>

#include "core/json.h"

namespace velmora {

// The server writes the values of an enumeration as their names or as their numbers. What is neither counts
// as 0; a missing one throws JsonError.
template <class Enum, size_t count>
Enum enumValue(const Json& json, const std::pair<std::string_view, Enum> (&names)[count]) {
  auto text = json.toText();
  for (const auto& [name, value] : names)
    if (name == text) return value;
  return static_cast<Enum>(json.toInt(0));
}

}  // namespace velmora
