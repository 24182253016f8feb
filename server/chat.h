#pragma once
#include "server/world.h"

namespace velmora::server {

// Keeps what a player has published to another or to their clan, and passes it on to phones in the other
// languages. The broker has checked that the sender is who they say and may reach the other.
void keepMessage(World& world, const std::string& topic, const Json& message);

}  // namespace velmora::server
