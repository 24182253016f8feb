#pragma once
#include "server/world.h"

// How the server's own people (players/people.h) play against everybody else, by the same rules.
namespace velmora::server {

// Brings one of about the same level into the game of a player who waits. False when none is free.
bool joinOne(World& world, Game& game);
// Does what is due in a game: an opponent joins, answers an invitation or plays, or the time of whoever let
// it pass ends.
void goOn(World& world, Game& game);

}  // namespace velmora::server
