#pragma once
#include "engine/node.h"
#include "features/profile/player_statistics.h"

namespace velmora::ShownProfile {

inline std::shared_ptr<PlayerStatistics> statistics;  // of the player whose profile was opened last

// Finds out how a player has done, and opens their profile over the screen that holds `parent`.
void Open(const AbstractPlayer& player, Ref<Node> parent, bool force = false);

}  // namespace velmora::ShownProfile
