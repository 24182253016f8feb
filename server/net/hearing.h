#pragma once
#include "server/world.h"

namespace velmora::server {

// Tells the broker whose clan a player hears, whom they don't want to hear, and which of their sessions a new
// password has ended. It knows before the request that has changed it is answered.
void tellBroker(World& world, int64_t player);
void tellBrokerOfAll(World& world);

}  // namespace velmora::server
