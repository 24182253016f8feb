/*
 * Declares a check on a player that leaves the player unchanged.
 */
#pragma once
#include "server/player.h"

namespace velmora::server {

bool mayTurnForFree(const Player& player);

}  // namespace velmora::server
