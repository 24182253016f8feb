#pragma once
#include "server/world.h"

namespace velmora::server {

// The server's own players set records too, every hour. They catch up when somebody is about to look, so
// that the server starts as fast without.
void letPeopleSetRecords(World& world, Edition edition);

}  // namespace velmora::server
