#pragma once
#include <string>
#include <vector>

#include "server/edition.h"
#include "server/players/player.h"

namespace velmora::server {

class World;

struct Goods {
  int coins = 0, hearts = 0;
  int64_t unlimitedSeconds = 0;       // of games without limit
  int booster = 0, boosterPower = 0;  // its number, and by what it multiplies experience
  int64_t boosterSeconds = 0;
};
// What runs already runs so much longer. Returns whether two boosters of different strength have become one,
// which the player then reads.
bool give(Player& player, const Goods& goods);
inline constexpr Phrase kBoostersJoined{
    "يعمل الآن المعزز الأقوى، وصار الآخر وقتا إضافيا له.",
    "بوستر قوی‌تر فعال است و زمانش بیشتر شد.",
    "The stronger booster runs now. The other one has become extra time."};

// Whoever still makes up their mind when a sale or an offer ends pays what they saw, for so many seconds.
inline constexpr int64_t kGrace = 3600;

// What the shop sells.
struct Package {
  std::string id;
  std::string type;     // "coins", "hearts", "boosters", "special_offers": also the shelf on which it lies
  std::string product;  // at the phone's store; empty for what is paid in coins
  Words title;
  std::string picture;
  double price = 0, payable = 0;  // before and after a discount, in coins or money
  int discount = 0;               // per cent
  int bonus = 0;                  // so many of its coins come on top of `regular`
  Words regular;

  Goods goods;
  int stock = -1;       // how often one player may buy it; -1: without limit
  int64_t endsAt = -1;  // Unix seconds; -1: never

  bool forMoney() const { return !product.empty(); }
};

// In the order in which they are shown, and also those that have ended: somebody may have paid for one.
std::vector<Package> packages(const World& world);

std::string priceText(const Package& package, Edition edition);  // of what costs money

// None when there is no such thing.
const Package* findPackage(const std::vector<Package>& all, std::string_view id);
const Package* findProduct(const std::vector<Package>& all, std::string_view product);

}  // namespace velmora::server
