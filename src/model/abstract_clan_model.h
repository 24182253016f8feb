#pragma once
#include <cstdint>
#include <string>

#include "core/json.h"

namespace velmora {

// A clan as everything that only mentions it knows it.
class AbstractClanModel {
 public:
  int64_t id = 0;
  int score = 0;
  std::string title;
  int size = 0;  // members
  int64_t rank = 0;

  AbstractClanModel() = default;
  explicit AbstractClanModel(const Json& json) { ParseClanData(json); }
  void ParseClanData(const Json& json);  // throws JsonError without an id
};

}  // namespace velmora
