#pragma once
#include "server/world.h"

namespace velmora::server {

// The avatar parts that a player has bought, as lists of ids by kind.
Json ownedParts(World& world, const Player& player);

bool avatarsOnSale(const World& world);

Avatar freeLook();  // any face, eyes, mouth and hair that cost nothing, so that new players differ

}  // namespace velmora::server
