#pragma once
#include "server/world.h"

// What happens at midnight, by UTC.
namespace velmora::server {

void planNextDay(World& world);  // unless it is planned: no error may end the days for good
// Pays the last week that was played to its end, unless that is done, lets the server's own people play, and
// forgets what nobody can see any more.
// `day` is the first one not yet begun: a server that was off makes up for those since.
void beginDay(World& world, int64_t day);

}  // namespace velmora::server
