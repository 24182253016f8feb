#pragma once
#include "server/world.h"

namespace velmora::server {

// Keeps what a player has published on another's topic. The broker has checked that the sender is who they
// say.
void keepMessage(World& world, const Json& message);

}  // namespace velmora::server
