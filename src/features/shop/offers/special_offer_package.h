#pragma once
#include "engine/controls/button.h"
#include "engine/image.h"
#include "engine/label.h"
#include "model/shop_package_row.h"
#include "ui/shop_page.h"

namespace velmora {

// The card of a special offer: what it is, how many of it the player may still buy, and for how long. A tap
// buys it.
class SpecialOfferPackage : public PackageCard {
 public:
  Ref<Button> _button;
  Ref<Label> _title;
  Ref<Image> _image;
  // Seen only when there is such a limit.
  Ref<Node> _availableStockContainer, _timerContainer;
  Ref<Label> _availableStockText, _timerText;

  void Setup(const ShopPackageRow& package, ShopPage& shop) override;

  void started() override;
  void update() override;
  static void describe(Describe& t);

 private:
  void OnClick();
  void ShowStockAndTimer();

  ShopPackageRow package_;
  Ref<ShopPage> shop_;
};

}  // namespace velmora
