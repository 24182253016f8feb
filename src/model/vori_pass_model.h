#pragma once
#include <cstdint>
#include <string>

#include "core/json.h"

namespace velmora {

// The pass whose page the player can open from the main screen.
struct VoriPassModel {
  int id = 0, minLevel = 0;
  std::string title, webUrl, altWebUrl;
  std::string backgroundUrl, altBackgroundUrl, rewardImageUrl;
  int64_t startingTime = 0, endingTime = 0;
  int64_t createdAt = 0, updatedAt = 0;
  bool noCache = false;

  explicit VoriPassModel(const Json& json);  // throws JsonError when a number is missing
};

}  // namespace velmora
