/*
 * Works out on each call whether expiresAt still lies ahead, and sends a purchase that carries no
 * fields of its own.
 */
#include "model/unlimited_game_request.h"

#include "config/server_paths.h"
#include "core/utils.h"

namespace velmora {

bool UnlimitedGameRequest::hasUnlimitedGames() const { return Utils::SecondsUntil(expiresAt) > 0; }

void UnlimitedGameRequest::BuyUnlimitedGames(Reply onSuccess, Reply onFailure) const {
  request(ServerPaths::storeBuyGameUnlimited, {}, "UnlimitedGame", onSuccess, onFailure);
}

}  // namespace velmora
