#include "features/shop/unlimited_games.h"

#include <cstdio>

#include "config/app_constants.h"
#include "config/server_flags.h"
#include "core/localization.h"
#include "core/text.h"
#include "core/utils.h"
#include "model/local_player.h"
#include "ui/bars/navbar_events.h"
#include "ui/bars/tab_bar.h"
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

void openShop(Ref<Node> parent) {
  auto* shop = SceneNavigator::OpenClonedState(Pages::Original(Page::Shop), parent);
  if (!shop) return;
  shop->node().setIndex(1);
  Pages::SetUp(Page::Shop, *shop);
  NavbarEvents::OnShopStateAction();
  if (auto* bar = TabBar::Find()) {
    bar->ShowTabBar();
    bar->SlideUpAnimation(MainTab::Shop, false);
  }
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

void Offer(Ref<Node> parent, Ref<Node> popup, Action bought) {
  if (Price() > LocalPlayer::GetInstance().coin->amount) return ShowNotEnoughCoins(parent, popup);
  auto* shown = SceneNavigator::OpenClonedPopup<PopupView>(popup, parent);
  if (!shown) return;
  std::string message = GetText("unlimted_game_popup_message");
  replaceAll(message, "$$time", OfferTime());
  std::vector<std::string> buttons{PriceText() + " " + GetText("Coin"), GetText("No")};
  if (ServerFlags::unlimitedGameNewDesignEnabled) buttons = {PriceText()};
  shown->Setup({.title = GetText("Unlimited_Game"),
                .message = message,
                .buttons = std::move(buttons),
                .actions = {[parent, bought = bought.pinned()] { buy(parent, bought); }}});
}

void ShowNotEnoughCoins(Ref<Node> parent, Ref<Node> popup) {
  auto* shown = SceneNavigator::OpenClonedPopup<PopupView>(popup, parent);
  if (!shown) return;
  const std::string title = GetText("You_Dont_Have_Enough_Coin");
  if (!Pages::Exists(Page::Shop)) return void(shown->Setup({.title = title, .buttons = {GetText("OK")}}));
  shown->Setup({.title = title,
                .message = GetText("Want_To_Go_To_Shop"),
                .buttons = {GetText("Yes"), GetText("No")},
                .actions = {[parent] { openShop(parent); }}});
}

}  // namespace velmora::UnlimitedGames
