/*
 * Switches a button between offering unlimited games and counting down the time that is left of
 * them. Each frame compares what is shown with the player's state and redraws when that changes or
 * a new minute begins. A tap makes the offer, and a successful purchase redraws at once and is
 * logged. The small and the large form share this code but differ in their subtitle.
 */
#include "features/shop/unlimited_games_button.h"

#include <utility>

#include "analytics/analytics_manager.h"
#include "core/clock.h"
#include "core/localization.h"
#include "core/utils.h"
#include "engine/describe.h"
#include "features/shop/unlimited_games.h"
#include "model/local_player.h"
#include "model/shop_analytics.h"

namespace velmora {
namespace {

const Registered<UnlimitedGameButtonController> type("UnlimitedGameButtonController");

UnlimitedGameRequest& state() { return LocalPlayer::GetInstance().unlimitedGames; }

}  // namespace

void UnlimitedGameButtonController::Setup(Ref<Navbar> navbar) {
  navbar_ = navbar;
  CheckUnlimitedGame();
}

void UnlimitedGameButtonController::CheckUnlimitedGame() {
  // Remembers the state being drawn, which the frame update compares with the real one.
  isRunning_ = state().hasUnlimitedGames();
  unlimitedGamePricePanel->setActive(!isRunning_);
  if (isMini) subTitlePanel->setActive(isRunning_);
  // This runs again and again, so the old handler goes first; otherwise one tap would make several
  // offers. While the games run none is added, and a tap does nothing.
  unlimitedGameButton->click.removeAll();
  if (isRunning_) {
    if (!isMini) subTitle->setKey("Unlimited_Game_Is_Active");
    return;
  }
  mainTitle->setKey("Unlimited_Game");
  unlimitedGameButton->click.add({this, &UnlimitedGameButtonController::OnUnlimitedGameClick});
  unlimitedGamePrice->setText(UnlimitedGames::PriceText());
  if (isMini) return;
  subTitle->setText(
      Localization::GetText("Unlimited_Game_Until", {{"$$number", UnlimitedGames::OfferTime()}}));
}

// The offer says how long the games would last, for which once a minute is enough.
void UnlimitedGameButtonController::update() {
  const int64_t minute = Clock::unixSeconds() / 60;
  // The shown minute starts at 0, so the first frame redraws in any case. When the time runs out,
  // the redraw brings back the offer's title and price.
  if (isRunning_ != state().hasUnlimitedGames() || std::exchange(shownMinute_, minute) != minute)
    CheckUnlimitedGame();
  // Comes after the redraw, so the countdown never overwrites the title of an offer that has just
  // come back.
  if (isRunning_) mainTitle->setText(Utils::FormatCountdown(Utils::SecondsUntil(state().expiresAt)));
}

void UnlimitedGameButtonController::OnUnlimitedGameClick() {
  // Asks the player's state itself, since the button may still show what was true at the last
  // redraw.
  if (state().hasUnlimitedGames()) return;
  UnlimitedGames::Offer(UnlimitedGames::PriceText(),
                        {this, &UnlimitedGameButtonController::OnPurchaseSuccess},
                        {navbar_.get(), &Navbar::OpenShop});
  // Logged for every tap that gets this far, also when the coins don't suffice.
  AnalyticsManager::LogParamedEvent("UnlimitedGameClick", ShopAnalytics::Customer());
}

void UnlimitedGameButtonController::OnPurchaseSuccess() {
  // Redraws now instead of waiting for the next frame.
  CheckUnlimitedGame();
  UnlimitedGamePurchaseAnalyticsEvent();
}

void UnlimitedGameButtonController::UnlimitedGamePurchaseAnalyticsEvent() {
  AnalyticsManager::LogParamedEvent("UnlimitedGamePurchase", ShopAnalytics::Customer());
  AnalyticsManager::LogMilestone("UseUnlimitedGame");
}

void UnlimitedGameButtonController::describe(Describe& t) {
  using U = UnlimitedGameButtonController;
  // The subtitle belongs to the large form and its panel to the small one, so neither can be
  // required.
  t.members<&U::mainTitle, &U::unlimitedGamePrice, &U::unlimitedGamePricePanel, &U::unlimitedGameButton,
            &U::isMini>()
      .optional<&U::subTitle, &U::subTitlePanel>();
}

}  // namespace velmora
