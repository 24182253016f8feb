/*
 * Fills a popup's labels with the XP and coins that a game brings when it is won, lost, tied or
 * given up.
 */
#include "features/match/game_info.h"

#include "config/server_flags.h"
#include "engine/describe.h"

namespace velmora {

static const Registered<GameInfoPopupController> type("GameInfoPopupController");

// The flags are read only here, so one that changes later does not reach labels that are already
// filled.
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
  t.members<&G::wonXp, &G::lostXp, &G::tieXp, &G::giveupXp, &G::wonCoins, &G::lostCoins, &G::tieCoins,
            &G::giveupCoins>();
}

}  // namespace velmora
