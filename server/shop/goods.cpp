/*
 * Handles hearts, the price and purchase of unlimited games, coins for adverts, and what clients
 * ask about catalogues at their start. The offer on unlimited games follows the calendar, and both
 * the advertised offer and the charged price come from offerAt. Changes are made to the player
 * directly, and answers carry the new state.
 */
#include "server/shop/goods.h"

#include <unicode/calendar.h>

#include <algorithm>

#include "server/call.h"
#include "server/client_config.h"
#include "server/repetition.h"
#include "server/rewards.h"
#include "server/shop/packages.h"

// Hearts, adverts and what coins buy.
namespace velmora::server {

namespace {

// Falls on the days that leave 2 when divided by 3, between those of the package sale and the
// avatar sale. On day 5 it ends at 6 * kDay, which is midnight by UTC.
UnlimitedOffer offerAt(const World& world, int64_t time) {
  const int64_t day = time / kDay;
  if (!world.switches.sales || day % 3 != 2) return {};
  return {.percentOff = 25, .endsAt = (day + 1) * kDay};
}

int unlimitedCost(const World& world) {
  // Looks back by kGrace as well, so just after midnight the cheaper price still holds.
  const int off = std::max(offerAt(world, now()).percentOff, offerAt(world, now() - kGrace).percentOff);
  return kUnlimitedCost * (100 - off) / 100;
}

Json reviveHearts(Call& call) {
  auto& me = call.me();
  growHearts(me);
  return Json::object({{"new_heart", me.hearts}, {"last_heart_revived_at", me.heartsAt}});
}

// Unlimited games last until midnight where the player is.
int64_t endOfDay(const std::string& zone) {
  UErrorCode status = U_ZERO_ERROR;
  std::unique_ptr<icu::Calendar> calendar(icu::Calendar::createInstance(
      icu::TimeZone::createTimeZone(icu::UnicodeString::fromUTF8(zone)), status));
  calendar->setTime(static_cast<double>(now()) * 1000, status);
  calendar->add(UCAL_DATE, 1, status);
  // The day is moved on first and the clock cleared after it: bought at 22:30, the games last 90
  // minutes, not 24 hours.
  for (auto field : {UCAL_HOUR_OF_DAY, UCAL_MINUTE, UCAL_SECOND, UCAL_MILLISECOND}) calendar->set(field, 0);
  auto end = calendar->getTime(status);
  return U_SUCCESS(status) ? static_cast<int64_t>(end / 1000) : now() + kDay;
}

Json buyUnlimitedGames(Call& call) {
  auto& me = call.me();
  // While a purchase still runs, asking again costs nothing and returns the same end.
  if (me.unlimitedUntil <= now()) {
    pay(me, unlimitedCost(call.world));
    me.unlimitedUntil = endOfDay(call.text("real_locale"));
  }
  return Json::object({{"new_coin", me.coins}, {"expires_at", me.unlimitedUntil}});
}

Json payForVideo(Call& call) {
  constexpr int kPause = 600;
  auto& me = call.me();
  if (me.nextAdAt > now()) throw Refusal(phrases::kAdTooSoon);
  me.coins += kAdReward;
  me.nextAdAt = now() + kPause;
  return Json::object({{"next_free_coin_ad_at", me.nextAdAt}});
}

Json rewardAd(Call& call) { return once(call, tap(call), payForVideo).set("new_coin", call.me().coins); }

// Clients come with all catalogues; only tests have something newer.
Json updateCatalogues(Call& call) {
  Json news = call.world.switches.newCatalogues;
  // Without news the client hears its own version back.
  if (!news.has("asset_version")) news.set("asset_version", call.form["asset_version"].toInt(0));
  return news;
}

// Asked for at every start.
Json nothing(Call&) { return {}; }

}  // namespace

UnlimitedOffer unlimitedOffer(const World& world) { return offerAt(world, now()); }

std::vector<Route> goodsRoutes() {
  return {{"/player/heart_revive", reviveHearts},
          {"/store/buy/game/unlimited", buyUnlimitedGames},
          {"/advertise/coin", rewardAd},
          {"/device/register", nothing, true},
          {"/asset/update", updateCatalogues}};
}

}  // namespace velmora::server
