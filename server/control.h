#pragma once
#include "server/world.h"

namespace velmora::server {

// What tests ask of a running server: {"do": "set", "opponent_delay": 0}. Returns what the command says back.
// Throws std::runtime_error for one that makes no sense.
Json control(World& world, const Json& command);

}  // namespace velmora::server
