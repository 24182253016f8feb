#pragma once
#include <utility>
#include <vector>

#include "server/world.h"

namespace velmora::server {

std::vector<int64_t> friendsOf(World& world, const Player& player);
// Who has asked for this player's friendship, and when.
std::vector<std::pair<int64_t, int64_t>> friendRequests(World& world, const Player& player);
bool blocks(World& world, int64_t player, int64_t other);

}  // namespace velmora::server
