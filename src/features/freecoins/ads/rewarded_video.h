#pragma once
#include <string>

#include "engine/action.h"

// A video that players watch to get something.
namespace velmora::RewardedVideo {

// Shows the one of that place. `onWatched` runs when it has been seen to its end; otherwise the player reads
// why there is no reward. Reports name the reward and the screen.
void Watch(const std::string& unitId, const std::string& reward, const std::string& screen, Action onWatched);

}  // namespace velmora::RewardedVideo
