/*
 * Shows gift rewards as a chain of popups. The list isn't kept anywhere else: each popup's closing
 * callback carries the rewards still to come and calls ManageVouchers with them.
 */
#include "features/shop/giftcode/voucher_manager.h"

#include "content/asset_update_manager.h"
#include "core/localization.h"
#include "engine/scene_file.h"
#include "ui/popups/voucher_popup.h"
#include "ui/scene_navigator.h"

namespace velmora {

namespace {

using Localization::GetText;

struct Shown {
  std::string text, picture;
};

Shown describe(const GiftReward& reward) {
  switch (reward.type) {
    case GiftRewardType::UNLIMITED_GAMES:
      return {GetText("Unlimited_Game_Reward"), "Images/opentGift"};
    case GiftRewardType::COIN:
      return {GetText("Reward_Coin", {{"$$Coin", std::to_string(reward.amount)}}), "Images/bankCoin"};
    case GiftRewardType::AVATAR:
      // Handled below the switch, so that the function returns on this path as well. The amount is
      // an id here, not a quantity.
      break;
  }
  return {GetText("Avatar_Reward"), AssetUpdateManager::Instance().GetAvatarUrl(reward.amount)};
}

}  // namespace

void VoucherManager::ManageVouchers(const GiftRewards& rewards) {
  // Ends the chain: A, B and C leave {B, C}, then {C}, then nothing. It also keeps begin() + 1
  // within the list.
  if (rewards.empty()) return;
  auto* popup = SceneNavigator::OpenClonedPopup<VoucherPopupScript>(
      SceneFile::shared("voucher_popup"), nullptr,
      [rest = GiftRewards(rewards.begin() + 1, rewards.end())] { ManageVouchers(rest); });
  if (!popup) return;
  const auto [text, picture] = describe(rewards.front());
  popup->Setup(text, picture, {popup, [](VoucherPopupScript& shown) { SceneNavigator::BackFrom(shown); }});
}

}  // namespace velmora
