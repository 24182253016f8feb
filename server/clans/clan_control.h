#pragma once
#include "server/world.h"

namespace velmora::server {

// What tests ask of a running server about clans and their games: commands that begin with "clan_".
Json controlClan(World& world, const Json& command);

}  // namespace velmora::server
