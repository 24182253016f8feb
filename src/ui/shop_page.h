#pragma once
#include "engine/component.h"

namespace velmora {

class RoundedCardScript;
struct ShopPackageRow;

// What the bars and package cards need of the shop's page.
class ShopPage : public Component {
 public:
  Ref<RoundedCardScript> ActiveBoosterItem;  // the card that shows the player's booster as in use
  bool picturesAreFresh = false;             // otherwise cards download theirs again

  virtual void Setup(bool openAvatarTab) = 0;
  // `card`: from where what was bought flies to the upper bar.
  virtual void Purchase(const ShopPackageRow& package, RoundedCardScript* card = nullptr) = 0;
};

// Shows one package and lets the player buy it.
class PackageCard : public Component {
 public:
  virtual void Setup(const ShopPackageRow& package, ShopPage& shop) = 0;
};

}  // namespace velmora
