#include "model/unlimited_game_request.h"

#include "config/server_paths.h"

namespace velmora {

void UnlimitedGameRequest::BuyUnlimitedGames(Reply onSuccess, Reply onFailure) const {
  request(ServerPaths::storeBuyGameUnlimited, {}, "UnlimitedGame", onSuccess, onFailure);
}

}  // namespace velmora
