/*
 * Tells whether a player's free turn is due, or nearly so.
 */
#pragma once
#include "server/players/player.h"

namespace velmora::server {

bool mayTurnForFree(const Player& player);

}  // namespace velmora::server
