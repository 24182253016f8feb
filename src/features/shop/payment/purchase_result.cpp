/*
 * Reads the server's answer to a purchase and writes it into the local player. The constructor
 * marks what is missing with an empty optional or a zero, and Apply leaves the player's own value
 * in those places.
 */
#include "features/shop/payment/purchase_result.h"

#include "core/localization.h"
#include "core/utils.h"
#include "model/local_player.h"

namespace velmora {

namespace {

// Zero is a real total and sets the player to 0; a missing value reads as -1 and, like other
// negative ones, gives none.
std::optional<int> total(const Json& value) {
  const int number = value.toInt(-1);
  return number < 0 ? std::nullopt : std::optional(number);
}

}  // namespace

IAPVerificationResult::IAPVerificationResult(const Json& data)
    : title(data["message"]["title"].toText("")),
      message(data["message"]["message"].toText("")),
      coins(total(data["coins"])),
      hearts(total(data["hearts"])),
      unlimitedGameExpiresAt(data["unlimited_games"].toInt64(0)) {
  if (title.empty()) title = Localization::GetText("Purchase");
  const Json& booster = data["boosters"];
  // Without a power or an end there is no booster: the fields stay 0, and Apply goes by
  // boosterExpireAt.
  if (booster["booster_power"].empty() || booster["booster_expire_at"].empty()) return;
  boosterPower = booster["booster_power"].toInt(0);
  boosterId = booster["booster_id"].toInt(0);
  boosterExpireAt = booster["booster_expire_at"].toInt64(0);
}

void IAPVerificationResult::Apply() const {
  auto& player = LocalPlayer::GetInstance();
  if (boosterExpireAt) {
    player.booster.ID = boosterId;
    player.booster.UpdateStatus(boosterExpireAt);
  }
  // An end in the past, the 0 of a missing one included, doesn't replace what the player has.
  if (Utils::SecondsUntil(unlimitedGameExpiresAt) > 0)
    player.unlimitedGames.expiresAt = unlimitedGameExpiresAt;
  player.coin->amount = coins.value_or(player.coin->amount);
  player.hearts.amount = hearts.value_or(player.hearts.amount);
}

}  // namespace velmora
