/*
 * Prices, offers and buys a time of unlimited games for coins. An offer first compares the current
 * price with the player's coins and leads to the shop when they don't suffice. After the player
 * agrees, the price is checked again before the request goes out. The reply sets the new balance
 * and end time before the caller hears of it.
 */
#include "features/shop/unlimited_games.h"

#include <cmath>
#include <cstdio>

#include "config/app_constants.h"
#include "config/server_flags.h"
#include "core/clock.h"
#include "core/localization.h"
#include "core/utils.h"
#include "model/local_player.h"
#include "ui/popup_view.h"
#include "ui/waiting.h"

namespace velmora::UnlimitedGames {
namespace {

using Localization::GetText;

// False, and nothing has changed, when the reply doesn't say what was bought.
bool take(const Json& data) {
  if (data["new_coin"].empty() || data["expires_at"].empty()) return false;
  auto& player = LocalPlayer::GetInstance();
  player.unlimitedGames.expiresAt = data["expires_at"].toInt64();
  player.coin->SetAmount(data["new_coin"].toInt());
  return true;
}

void buy(const Action& bought) {
  const Waiting wait;
  // The reply is taken first, so that the callback already sees the new end time and balance. A
  // reply that doesn't say what was bought opens a popup instead.
  LocalPlayer::GetInstance().unlimitedGames.BuyUnlimitedGames(
      wait.then([bought](const Json& reply) { take(reply["data"]) ? bought() : LinkPopup::Setup(Json()); }),
      wait.failed());
}

}  // namespace

// An offer may end while the game is open.
double Price() {
  using namespace AppConstants;
  // An end of 0 means that the discount has none. With a cost of 200 and a factor of 0.55 the
  // price is 110, and 200 once the end has passed.
  const bool over = unlimitedOfferExpiresAt && Utils::SecondsUntil(unlimitedOfferExpiresAt) <= 0;
  const double price = (over ? 1 : unlimitedGamePriceFactor) * unlimitedGameCost;
  // Without rounding, a player with exactly 110 coins would be refused, as the price would be a
  // trace higher.
  return std::round(price * 1e6) / 1e6;  // 55 % of 200 come to 110.00000000000001
}

std::string PriceText() {
  char text[32];
  // Prints no trailing zeros: 110 stays \"110\", and 82.5 stays \"82.5\".
  std::snprintf(text, sizeof text, "%.15g", Price());
  return text;
}

// Until midnight where the player is.
std::string OfferTime() {
  constexpr int64_t kDay = 24 * 3600;
  // At 18:00 UTC with an offset of three hours, 75600 seconds of the local day are over and 10800
  // remain, which is three hours.
  const int64_t now = Utils::Now();
  return Utils::FormatRemainingTime(kDay - (now + Clock::zoneOffset(now)) % kDay, 1);
}

void Offer(const std::string& price, Action bought, Action openShop) {
  if (Price() > LocalPlayer::GetInstance().coin->amount) return ShowNotEnoughCoins(std::move(openShop));
  std::vector<std::string> buttons{price, GetText("No")};
  if (ServerFlags::unlimitedGameNewDesignEnabled) buttons = {PriceText()};
  // If the price rose from 110 to 200 while the popup was open, the offer is made anew, which also
  // checks the coins again. The same or a lower price buys at once.
  auto accept = [shown = Price(), bought = bought.pinned(), openShop] {
    Price() > shown ? Offer(PriceText(), bought, openShop) : buy(bought);  // a cheaper offer may have ended
  };
  PopupView::Open({.title = GetText("Unlimited_Game"),
                   .message = GetText("unlimted_game_popup_message", {{"$$time", OfferTime()}}),
                   .buttons = std::move(buttons),
                   .actions = {accept}},
                  "unlimited_offer");
}

void ShowNotEnoughCoins(Action openShop) {
  ask("You_Dont_Have_Enough_Coin", GetText("Want_To_Go_To_Shop"), std::move(openShop));
}

}  // namespace velmora::UnlimitedGames
