#pragma once

namespace velmora {

// Gives the lower floors what they need of the game above them: the signed-in player for requests and the
// real-time channel, the local database, the category list. Once, before the first request.
void connectFloors();

}  // namespace velmora
