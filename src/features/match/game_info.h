#pragma once
#include "engine/label.h"

namespace velmora {

// What a game can bring, as the server says it.
class GameInfoPopupController : public Component {
 public:
  Ref<Label> wonXp, lostXp, tieXp, giveupXp;
  Ref<Label> wonCoins, lostCoins, tieCoins, giveupCoins;

  void started() override;
  static void describe(Describe& t);
};

}  // namespace velmora
