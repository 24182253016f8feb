#pragma once
#include "server/world.h"

// The clans of the server's own players: names, members and a past, in every list from the first start.
namespace velmora::server {

void settleClans(
    World& world);  // at each start, once the people are there: those that nobody has founded yet
void fillClan(World& world, Clan& clan, int members);  // with those who have none, until there are so many
void letClansGoOn(World& world);  // each day: they play each other, give coins and look for members

}  // namespace velmora::server
