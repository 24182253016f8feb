#pragma once
#include "server/world.h"

// The clans of the server's own players: names, members and a past, in every list from the first start.
namespace velmora::server {

// At each start, once the people are there: those that nobody has founded yet.
void settleClans(World& world);
// With those who have none, until there are so many; rather with those who have come as far as it asks.
void fillClan(World& world, Clan& clan, int members);
void letClansGoOn(World& world);  // each day: they play each other, give coins and look for members

}  // namespace velmora::server
