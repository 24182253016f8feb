#include "features/shop/unlimited_games.h"

#include <cstdio>

#include "config/app_constants.h"
#include "config/server_flags.h"
#include "core/localization.h"
#include "core/utils.h"
#include "model/local_player.h"
#include "ui/link_popup.h"
#include "ui/loading.h"
#include "ui/pages.h"
#include "ui/popup_view.h"
#include "ui/scene_navigator.h"

namespace velmora::UnlimitedGames {
namespace {

using Localization::GetText;

// False, and nothing has changed, when the reply doesn't say what was bought.
bool take(const Json& data) {
  if (data["new_coin"].empty() || data["expires_at"].empty()) return false;
  auto& player = LocalPlayer::GetInstance();
  player.unlimitedGames.hasUnlimitedGames = true;
  player.unlimitedGames.expiresAt = data["expires_at"].toInt64();
  player.coin->SetAmount(data["new_coin"].toInt());
  return true;
}

void buy(Ref<Node> parent, Action bought) {
  Loading::SetActive(true);
  const auto failed = [parent](const Json& reply) { LinkPopup::Setup(reply, parent); };
  LocalPlayer::GetInstance().unlimitedGames.BuyUnlimitedGames(
      [failed, bought = bought.pinned()](const Json& reply) {
        if (!take(reply["data"])) return failed(Json());
        Loading::SetActive(false);
        bought();
      },
      failed);
}

}  // namespace

double Price() { return AppConstants::unlimitedGamePriceFactor * AppConstants::unlimitedGameCost; }

std::string PriceText() {
  char text[32];
  std::snprintf(text, sizeof text, "%.15g", Price());
  return text;
}

std::string OfferTime() {
  return Utils::FormatRemainingTime(Utils::SecondsUntilLocal(Utils::EndOfDaySeconds()), 1);
}

void Offer(const Seller& seller, const std::string& price, Action bought) {
  if (Price() > LocalPlayer::GetInstance().coin->amount) return ShowNotEnoughCoins(seller);
  auto* shown = SceneNavigator::OpenClonedPopup<PopupView>(seller.offerPopup, seller.parent);
  if (!shown) return;
  std::vector<std::string> buttons{price, GetText("No")};
  if (ServerFlags::unlimitedGameNewDesignEnabled) buttons = {PriceText()};
  shown->Setup({.title = GetText("Unlimited_Game"),
                .message = GetText("unlimted_game_popup_message", {{"$$time", OfferTime()}}),
                .buttons = std::move(buttons),
                .actions = {[parent = seller.parent, bought = bought.pinned()] { buy(parent, bought); }}});
}

void ShowNotEnoughCoins(const Seller& seller) {
  auto* shown = SceneNavigator::OpenClonedPopup<PopupView>(seller.generalPopup, seller.parent);
  if (!shown) return;
  const std::string title = GetText("You_Dont_Have_Enough_Coin");
  if (!Pages::Exists(Page::Shop)) return void(shown->Setup({.title = title, .buttons = {GetText("OK")}}));
  shown->Setup({.title = title,
                .message = GetText("Want_To_Go_To_Shop"),
                .buttons = {GetText("Yes"), GetText("No")},
                .actions = {seller.openShop}});
}

}  // namespace velmora::UnlimitedGames
