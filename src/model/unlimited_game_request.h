#pragma once
#include <cstdint>

#include "model/request.h"

namespace velmora {

// A time in which the player may have any number of games at once.
class UnlimitedGameRequest {
 public:
  int64_t expiresAt = 0;  // server time
  bool hasUnlimitedGames() const;

  // Buys such a time with coins. Whoever asks applies the reply.
  void BuyUnlimitedGames(Reply onSuccess, Reply onFailure) const;
};

}  // namespace velmora
