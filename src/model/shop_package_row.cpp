/*
 * Builds a shop package from the server's JSON or from the values of a stored catalogue, and words
 * its amounts and prices for display. Both constructors settle the discount first and choose the
 * icon by type last. A finalValue above 0 marks a bonus, which AmountToGet then shows in place of
 * the title.
 */
#include "model/shop_package_row.h"

#include <cstdio>

#include "config/server_flags.h"
#include "core/localization.h"
#include "core/text/text.h"

namespace velmora {

ShopPackageRow::ShopPackageRow(const Json& package)
    : id(package["id"].toText()),
      type(package["package_type"].toText()),
      price(static_cast<float>(package["price"].toDouble())),
      discountedPrice(static_cast<float>(package["payable_price"].toDouble())),
      priceType(package["price_type"].toText()),
      uid(package["package_identifier"].toText("")),
      percentage(static_cast<float>(package["discount"].toInt(0))),
      discountType(package["discount_type"].toText("")),
      title(package["title"].toText()),
      sequenceId(package["sequence_id"].toInt()),
      imageUrl(package["image_url"].toText("")),
      stockPerUser(package["stock_per_user"].toInt()),
      usageCount(package["usage_count"].toInt()),
      endTimeTs(package["end_time_ts"].toInt64()) {
  // Set from the prices first, because ApplyItemDiscount may still turn it on for a bonus that
  // leaves both prices equal.
  hasDiscount = price != discountedPrice;
  const Json& first = package["items"][0];
  ApplyItemDiscount(first["coin"].empty() ? first["heart"] : first["coin"]);
  SetIconPath();
}

// The price to pay is derived here: 20 percent off 5 gives (100 - 20) * 5 / 100 = 4.
ShopPackageRow::ShopPackageRow(std::string id, std::string type, std::string description, std::string uid,
                               int value, float price, int percentage, std::string imageUrl)
    : id(std::move(id)),
      type(std::move(type)),
      price(price),
      discountedPrice(static_cast<float>(100 - percentage) * price / 100),
      uid(std::move(uid)),
      percentage(static_cast<float>(percentage)),
      hasDiscount(percentage != 0),
      imageUrl(std::move(imageUrl)) {
  priceType = IsBooster() ? "COIN" : "CASH";
  // Reads this->type because the parameter of that name has already been moved from.
  title = IsBooster() ? std::move(description)
                      : std::to_string(value) + " " + Localization::GetText(lowerCase(this->type));
  SetIconPath();
}

// Lower-cased, since the server writes "boosters" and the stored catalogue "BOOSTERS".
bool ShopPackageRow::IsBooster() const { return lowerCase(type) == "boosters"; }

bool ShopPackageRow::IsForCoins() const {
  const std::string paidIn = lowerCase(priceType);
  return paidIn == "coin" || paidIn == "free";
}

// Matches the server's spellings only. Rows from the stored catalogue start with finalValue 0, so
// AmountToGet gives their title without asking for a unit.
std::string ShopPackageRow::Unit() const {
  return type == "hearts"  ? Localization::GetText("Heart")
         : type == "coins" ? Localization::GetText("Coin")
                           : "";
}

std::string ShopPackageRow::AmountToGet() const {
  return finalValue > 0 ? AmountText(finalValue) + " " + Unit() : title;
}

std::string AmountText(float amount) {
  char text[64];  // the longest float has 39 digits
  // From 1e7 on, "%.7g" would change to an exponent, 12500000 becoming 1.25e+07, so large amounts
  // are written as whole numbers. Below the limit 2.5 keeps its fraction.
  std::snprintf(text, sizeof text, amount < 1e6f ? "%.7g" : "%.0f", amount);
  return text;
}

std::string ShopPackageRow::PriceText(float amount) const {
  return AmountText(amount) + " " +
         (IsForCoins() ? Localization::GetText(lowerCase(priceType)) : ServerFlags::currencySymbol);
}

// More of it for the same price.
void ShopPackageRow::ApplyItemDiscount(const Json& item) {
  // Other kinds keep what the package itself said. For this one the item's discount replaces the
  // package's percentage, and a discount of 0 leaves hasDiscount as the prices set it.
  if (item["discount_type"].toText("") != "NUMERICAL") return;
  finalValue = static_cast<float>(item["final_value"].toDouble(0));
  discountType = "NUMERICAL";
  percentage = static_cast<float>(item["discount"].toInt(0));
  if (percentage > 0) hasDiscount = true;
}

void ShopPackageRow::SetIconPath() {
  if (type == "hearts" || type == "HEART")
    iconPath = "Images/currency/heart";
  else if (type == "boosters" || type == "BOOSTER")
    iconPath = "Images/currency/booster";
  else if (type == "special_offers")
    iconPath = "Images/shop/specialOffer";
  else
    iconPath = "Images/currency/bankCoin1@1x";
}

}  // namespace velmora
