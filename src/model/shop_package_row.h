#pragma once
#include <cstdint>
#include <string>

#include "core/json.h"

namespace velmora {

std::string AmountText(float amount);  // 12500000 or 2.5

// One package of the shop: coins, hearts, a booster or a special offer.
struct ShopPackageRow {
  std::string id;
  std::string
      type;  // "coins", "hearts", "boosters", "special_offers"; of the stored catalogue "COIN", "HEART"
  float price = 0;  // in what priceType says
  float discountedPrice = 0;
  std::string priceType;     // "COIN", "CASH", or free
  float finalValue = 0;      // what a bonus makes of the amount
  std::string uid;           // of the store's product
  float percentage = 0;      // of the discount, or its amount
  std::string discountType;  // "CASH", "NUMERICAL", "PERCENTAGE"
  bool hasDiscount = false;
  std::string title;   // the amount, as a card shows it
  int sequenceId = 0;  // of a booster, the one that the player's booster has
  std::string imageUrl;
  std::string iconPath;   // a picture of the game's own, until the other one is there
  int stockPerUser = 0;   // how often one player may buy it; -1: without limit
  int usageCount = 0;     // how often this one has
  int64_t endTimeTs = 0;  // Unix seconds

  ShopPackageRow() = default;
  // From the server. Throws JsonError when something is missing that every package has.
  explicit ShopPackageRow(const Json& package);
  // From the stored catalogues. `type` is "COIN", "HEART" or "BOOSTERS", whose description is their title.
  ShopPackageRow(std::string id, std::string type, std::string description, std::string uid, int value,
                 float price, int percentage, std::string imageUrl);

  bool IsBooster() const;
  bool IsForCoins() const;          // or free: no store takes part
  std::string Unit() const;         // what a package of coins or hearts counts
  std::string AmountToGet() const;  // the title, or what a bonus makes of it
  // With the name of what it is paid in.
  std::string PriceText(float amount) const;

 private:
  void ApplyItemDiscount(const Json& item);
  void SetIconPath();
};

}  // namespace velmora
