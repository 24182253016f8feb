#pragma once
#include "engine/controls/button.h"
#include "engine/image.h"
#include "engine/label.h"
#include "model/shop_package_row.h"
#include "ui/shop_page.h"

namespace velmora {

// The card of one shop package: what one gets, its picture and its price, and what a discount makes of them.
// A tap buys it.
class RoundedCardScript : public PackageCard {
 public:
  Ref<Image> _cardBackground;  // its colour tells discounts and the booster in use
  Ref<Button> _button;
  Ref<Image> _image;
  Ref<Label> _amount, _price;
  // Of a package that gives more for the same price: both amounts, in place of the one.
  Ref<Node> _discountedAmountContainer;
  Ref<Label> _discountedAmount, _newAmount;
  Ref<Node> _saleTag;
  Ref<Label> _saleAmountText;
  // The plain price, or the old and the new one.
  Ref<Node> _priceBkg, _discountedPriceBkg;
  Ref<Label> _discountedPriceText, _newPriceText;

  void Setup(const ShopPackageRow& package, ShopPage& shop) override;
  void CheckAndUpdateBoosterItem();

  void started() override;
  void update() override;
  static void describe(Describe& t);

 private:
  void OnCardClick();
  void ShowPlain();
  void ShowDiscount();
  void ShowMore();

  ShopPackageRow package_;
  Ref<ShopPage> shop_;
};

}  // namespace velmora
