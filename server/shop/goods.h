#pragma once
#include "server/world.h"

namespace velmora::server {

// One day in three, unlimited games are cheaper.
struct UnlimitedOffer {
  int percentOff = 0;
  int64_t endsAt = 0;
};
UnlimitedOffer unlimitedOffer(const World& world);

}  // namespace velmora::server
