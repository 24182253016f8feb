#pragma once
#include "server/call.h"

namespace velmora::server {

// All that a client reads when it starts: the player with games, friends, pending requests and the
// configuration.
Json playerData(Call& call);

}  // namespace velmora::server
