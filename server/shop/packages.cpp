/*
 * Builds the list of what the shop sells and hands bought or won goods to players. The lasting
 * packages are read from the catalogues once, while the offers and the sale are worked out anew at
 * each call, since they depend on the day. The finders return pointers into the caller's list, so
 * that list must outlive them. Giving goods changes the player in place and extends what already
 * runs.
 */
#include "server/shop/packages.h"

#include <algorithm>
#include <cstdio>
#include <stdexcept>

#include "core/files.h"
#include "core/json.h"
#include "server/client_config.h"
#include "server/rewards.h"
#include "server/world.h"

namespace velmora::server {

namespace {

// The catalogues that clients come with, so that the shop looks the same without a connection.
Json catalogue(const std::string& name, const char* list) {
  // A file that is missing or can't be parsed stops the loading with an error, rather than leaving
  // an empty shelf.
  const auto json = Json::parse(Files::read(CATALOGUES "/" + name + ".json").value_or(""));
  if (!json) throw std::runtime_error("no catalogue " + name + " in " CATALOGUES);
  return (*json)[list];
}

const Words kCoins{"عملة", "سکه", "coins"};

Words amount(int number, const Words& unit) {
  const std::string digits = std::to_string(number) + " ";
  return {digits + unit.ar, digits + unit.fa, digits + unit.en};
}

// Always counts from the full price, so a second call replaces the first discount instead of
// adding to it. It must run even for 0 per cent, as it is what fills in `payable`.
void reduce(Package& one, int percent) {
  one.discount = percent;
  one.payable = one.price * (100 - percent) / 100;
}

// Who buys many coins gets a tenth more.
void addBonus(Package& one) {
  // From 6000 on: 6000 coins become 6600, with a bonus of 600 and "6000 coins" as the regular
  // text.
  if (one.goods.coins < 6000) return;
  one.regular = amount(one.goods.coins, kCoins);
  one.bonus = one.goods.coins / 10;
  one.goods.coins += one.bonus;
}

std::vector<Package> forMoney() {
  std::vector<Package> all;
  const Json entries = catalogue("ShopPackage", "new_packages");
  for (const Json& entry : entries.items()) {
    Package one{.id = entry["id"].toText(),
                .type = entry["package_type"].toText() == "HEART" ? "hearts" : "coins",
                .product = entry["UID"].toText(),
                .picture = entry["image_url"].toText(),
                .price = entry["price"].toDouble(),
                .goods = {.coins = entry["coin"].toInt(0), .hearts = entry["heart"].toInt(0)}};
    reduce(one, entry["sale_percentage"].toInt(0));
    addBonus(one);
    // Comes after the bonus, so that the title names all the coins, 6600 and not 6000.
    one.title = one.goods.coins ? amount(one.goods.coins, kCoins)
                                : amount(one.goods.hearts, {"قلب", "قلب", "hearts"});
    all.push_back(std::move(one));
  }
  return all;
}

std::vector<Package> boosters() {
  const Json arabic = catalogue("Booster", "new_boosters"), persian = catalogue("Booster-fa", "new_boosters"),
             english = catalogue("Booster-en", "new_boosters");
  std::vector<Package> all;
  // The three files are matched by position, so their entries must stand in the same order. All
  // but the titles comes from the first.
  for (size_t i = 0; i < arabic.size(); ++i) {
    const Json& entry = arabic[i];
    all.push_back({.id = entry["id"].toText(),
                   .type = "boosters",
                   .title = {entry["description"].toText(), persian[i]["description"].toText(),
                             english[i]["description"].toText()},
                   .picture = entry["image_url"].toText(),
                   .price = entry["price"].toDouble(),
                   .payable = entry["price"].toDouble(),
                   .goods = {.booster = entry["id"].toInt(),
                             .boosterPower = entry["multiply"].toInt(),
                             .boosterSeconds = entry["duration"].toInt64()}});
  }
  return all;
}

// On the day after a sale of avatar parts something costs a quarter less.
void beginSale(std::vector<Package>& all) {
  constexpr const char* kCheaper[] = {"coins_500", "hearts_40", "coins_1200", "hearts_100"};
  const int64_t today = now() / kDay;
  if (today % 3 != 1) return;
  // Day 1 picks coins_500, day 4 hearts_40, day 7 coins_1200, day 10 hearts_100, and day 13
  // coins_500 again.
  for (Package& one : all)
    if (one.id == kCheaper[today / 3 % 4]) reduce(one, 25);
}

// Each day has its offer, one day for money and the next for coins. Somebody may still pay for yesterday's.
std::vector<Package> offers() {
  const int64_t today = now() / kDay;
  const Package forMoney{.type = "special_offers",
                         .product = "special_offer",
                         .title = {"1500 عملة ويوم من المباريات بلا حدود", "1500 سکه و یک روز بازی نامحدود",
                                   "1500 coins and a day of unlimited games"},
                         .picture = "Images/shop/coins5",
                         .price = 20,
                         .payable = 12,
                         .goods = {.coins = 1500, .unlimitedSeconds = kDay},
                         .stock = 2};
  const Package forCoins{
      .type = "special_offers",
      .title = {"ثلاثة أضعاف الخبرة ليوم كامل بنصف السعر", "تجربهٔ 3 برابر برای یک روز کامل با نصف قیمت",
                "Triple XP for a whole day at half the price"},
      .picture = "Images/currency/booster3",
      .price = 500,
      .payable = 250,
      .goods = {.booster = 4, .boosterPower = 3, .boosterSeconds = kDay},
      .stock = 2};
  std::vector<Package> all;
  for (const int64_t day : {today - 1, today}) {
    // Odd days are for money, even ones for coins. Two days in a row thus hold exactly one offer
    // with the product "special_offer", so a receipt for it finds one whatever the day.
    all.push_back(day % 2 ? forMoney : forCoins);
    // The day in the id makes the stock count anew for each offer.
    all.back().id = "offer_" + std::to_string(day);
    all.back().endsAt = (day + 1) * kDay;
  }
  return all;
}

// The result points into `all`, so don't pass a temporary list.
template <class Match>
const Package* first(const std::vector<Package>& all, Match match) {
  const auto found = std::ranges::find_if(all, match);
  return found == all.end() ? nullptr : &*found;
}

// Time is added to what is left, or to now when nothing is. Zero seconds leave even a past end as
// it was.
int64_t longer(int64_t until, int64_t seconds) { return seconds ? std::max(until, now()) + seconds : until; }

// The weaker one's time becomes as much of the stronger one's as brings the same experience.
bool boost(Player& player, const Goods& goods) {
  // With 1000 seconds of double left and 3600 of triple added, the extra experience is worth 1000
  // * 1 + 3600 * 2 = 8200. At triple that lasts 8200 / 2 = 4100 seconds. Boosters must therefore
  // multiply by at least 2, or the last division has nothing to divide by.
  const int64_t left = std::max<int64_t>(player.boosterUntil - now(), 0);
  const int64_t worth = left * (player.boosterPower - 1) + goods.boosterSeconds * (goods.boosterPower - 1);
  // Must be known before the player's power is overwritten below.
  const bool joined = left && player.boosterPower != goods.boosterPower;
  if (!left || goods.boosterPower >= player.boosterPower) {
    player.booster = goods.booster;
    player.boosterPower = goods.boosterPower;
  }
  player.boosterUntil = now() + worth / (player.boosterPower - 1);
  return joined;
}

}  // namespace

bool give(Player& player, const Goods& goods) {
  player.coins += goods.coins;
  // Runs before the gift is added, so that growth is reckoned from the hearts the player had
  // without it.
  growHearts(player);
  player.hearts += goods.hearts;
  player.unlimitedUntil = longer(player.unlimitedUntil, goods.unlimitedSeconds);
  // Goods without a booster have number 0 and never reach boost.
  return goods.booster && boost(player, goods);
}

std::vector<Package> packages(const World& world) {
  static const auto lasting = [] {
    auto all = forMoney();
    std::ranges::move(boosters(), std::back_inserter(all));
    return all;
  }();
  // The sale changes this fresh list, not `lasting`, so a discount is gone with its day.
  auto all = offers();
  all.insert(all.end(), lasting.begin(), lasting.end());
  if (world.switches.sales) beginSale(all);
  return all;
}

std::string priceText(const Package& package, Edition edition) {
  char price[32];
  // Drops needless zeros: 12.0 becomes "12 " and 4.5 becomes "4.5 ".
  std::snprintf(price, sizeof price, "%.7g ", package.payable);
  return price + std::string(kCurrency.in(edition));
}

const Package* findPackage(const std::vector<Package>& all, std::string_view id) {
  return first(all, [&](const Package& one) { return one.id == id; });
}
const Package* findProduct(const std::vector<Package>& all, std::string_view product) {
  // What is paid in coins has an empty product, so it is left out before comparing.
  return first(all, [&](const Package& one) { return one.forMoney() && one.product == product; });
}

}  // namespace velmora::server
