#pragma once
#include <cstdint>
#include <string>

#include "core/json.h"

namespace velmora {

// The event or challenge whose banner the main screen shows. Times are the server's.
struct SpecialEventModel {
  int id = 0;
  std::string title, webUrl;
  int64_t startingTime = 0, endingTime = 0;
  std::string backgroundUrl, foregroundUrl, iconUrl, iconBackgroundUrl;

  explicit SpecialEventModel(const Json& json) { ParseEvent(json); }
  void ParseEvent(const Json& json);  // throws JsonError without an id or a time
};

}  // namespace velmora
