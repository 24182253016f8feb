#pragma once
#include <vector>

#include "server/chance.h"
#include "server/players/player.h"

namespace velmora::server {

// So many rounds of tournaments that the server's own people hold among themselves, where nobody watches.
// Those come who may and want to, and most often who has come far.
void holdTournaments(std::vector<Player*> people, int rounds, Luck& luck);

}  // namespace velmora::server
