#pragma once
#include <string>

#include "engine/action.h"

// The store's own window in which players rate the game. Asked for first, then opened; each of the two ends
// with an error or with an empty text, on the main thread.
namespace velmora::ReviewService {

using Done = Callback<const std::string&>;

void request(Done done);
void launch(Done done);  // when the player has rated, or closed the window

// What goes wrong. Tests change it.
inline std::string requestError, launchError;

}  // namespace velmora::ReviewService
