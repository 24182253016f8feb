#pragma once
#include "engine/action.h"

namespace velmora {

// For what only signed-up players can do: asks a guest to finish signing up, and leads there. `signedUp` runs
// when the player has come back with a name. Members are left alone.
void OfferSignUp(Action signedUp);

}  // namespace velmora
