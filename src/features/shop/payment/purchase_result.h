#pragma once
#include <optional>
#include <string>

#include "core/json.h"

namespace velmora {

// What the game server says about a purchase: what the player has now. What it doesn't mention stays as it
// is.
struct IAPVerificationResult {
  std::string title, message;  // for the player
  std::optional<int> coins, hearts;
  int64_t unlimitedGameExpiresAt = 0;  // Unix seconds, as the next one
  int boosterPower = 0, boosterId = 0;
  int64_t boosterExpireAt = 0;

  explicit IAPVerificationResult(const Json& data);

  // Gives it to the player. The upper bar goes on showing the old coins and hearts until it is redrawn, since
  // they may still have to fly there.
  void Apply() const;
};
using PurchaseByCoinResults = IAPVerificationResult;

}  // namespace velmora
