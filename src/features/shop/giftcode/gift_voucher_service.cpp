/*
 * Sends a gift code to the server and brings what the reply grants to the local player. The list
 * of rewards is shared by two callbacks of the request: the last one parses the reply and fills
 * it, and the success callback passes it on.
 */
#include "features/shop/giftcode/gift_voucher_service.h"

#include <memory>

#include "config/server_paths.h"
#include "content/asset_update_manager.h"
#include "core/text/text.h"
#include "model/local_player.h"
#include "model/request.h"

namespace velmora {

namespace {

// The rewards tell what was added, while the player is set to totals: with added_coin 50 and
// new_coin 300, the list says 50 and the player has 300.
GiftRewards ParseRewards(const Json& data) {
  GiftRewards rewards;
  std::vector<int> parts;
  if (!data["unlimited_games_until"].empty())
    rewards.push_back({GiftRewardType::UNLIMITED_GAMES, data["unlimited_games_until"].toInt64()});
  if (!data["added_coin"].empty()) rewards.push_back({GiftRewardType::COIN, data["added_coin"].toInt()});
  for (const Json& part : data["avatars"].items()) {
    parts.push_back(part.toInt());
    rewards.push_back({GiftRewardType::AVATAR, parts.back()});
  }

  auto& player = LocalPlayer::GetInstance();
  // Without new_coin the player's present amount is the default, so it doesn't change.
  player.coin->SetAmount(data["new_coin"].toInt(player.coin->amount));
  if (!data["unlimited_games_until"].empty())
    player.unlimitedGames.expiresAt = data["unlimited_games_until"].toInt64();
  AssetUpdateManager::Instance().SetAvatarPurchase(parts);
  return rewards;
}

}  // namespace

void GiftVoucherService::SendVoucher(const std::string& code, Callback<const GiftRewards&> onSuccess,
                                     Callback<const Json&> onFailure) {
  const auto rewards = std::make_shared<GiftRewards>();
  request(
      ServerPaths::storeGiftUse, {{"code", code}, {"request_id", requestId("gift " + percentEncoded(code))}},
      "GetRewards", [rewards, onSuccess = onSuccess.pinned()](const Json&) { onSuccess(*rewards); },
      std::move(onFailure), [rewards](const Json& reply) { *rewards = ParseRewards(reply["data"]); });
}

}  // namespace velmora
