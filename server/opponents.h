#pragma once
#include "server/world.h"

// The server's own opponents: players with names, looks and skills of their own, who keep to the same rules
// as everybody.
namespace velmora::server {

void settleOpponents(World& world);  // once for each new database
// Brings one of about the same level into the game of a player who waits. False when none is free.
bool joinOne(World& world, Game& game);
// Does what is due in a game: an opponent joins, answers an invitation or plays, or the time of whoever let
// it pass ends.
void goOn(World& world, Game& game);

}  // namespace velmora::server
