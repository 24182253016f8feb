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

  virtual void Setup(int tab) = 0;
  virtual void Purchase(const ShopPackageRow& package, RoundedCardScript& card) = 0;
};

}  // namespace velmora
