#include "features/match/game_info.h"

#include "config/server_flags.h"
#include "engine/describe.h"

namespace velmora {

static const Registered<GameInfoPopupController> type("GameInfoPopupController");

void GameInfoPopupController::started() {
  wonXp->setText(ServerFlags::maxWonXp);
  lostXp->setText(ServerFlags::maxLostXp);
  tieXp->setText(ServerFlags::maxTieXp);
  giveupXp->setText(ServerFlags::giveupXp);
  wonCoins->setText(ServerFlags::wonCoins);
  lostCoins->setText(ServerFlags::lostCoins);
  tieCoins->setText(ServerFlags::tieCoins);
  giveupCoins->setText(ServerFlags::giveupCoins);
}

void GameInfoPopupController::describe(Describe& t) {
  using G = GameInfoPopupController;
  t.field<&G::wonXp>("wonXp").field<&G::lostXp>("lostXp").field<&G::tieXp>("tieXp").field<&G::giveupXp>(
      "giveupXp");
  t.field<&G::wonCoins>("wonCoins")
      .field<&G::lostCoins>("lostCoins")
      .field<&G::tieCoins>("tieCoins")
      .field<&G::giveupCoins>("giveupCoins");
}

}  // namespace velmora
