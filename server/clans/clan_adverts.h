#pragma once
#include "server/world.h"

// Clans look for members by adverts, each under one category, that run for a day.
namespace velmora::server {

// Returns its id. Refuses more than a few at a time and a second one in the same category.
int64_t advertise(World& world, const Clan& clan, int category);

bool advertises(World& world, const Clan& clan);  // now

}  // namespace velmora::server
