/*
 * Writes both clans' names and scores into the header and shows either the countdown or the text
 * for a finished game, depending on IsFinished. Setup keeps no link to the game, so it has to be
 * called again whenever a score or the state changes.
 */
#include "features/clangame/clan_game_header.h"

#include "engine/describe.h"

namespace velmora {

static const Registered<ClanGameSceneHeader> type("ClanGameSceneHeader");

void ClanGameSceneHeader::Setup(const AbstractClanGame& game) {
  myClanName->setText(game.myClan.title);
  myClanScore->setText(std::to_string(game.myClanScore));
  opponentClanName->setText(game.opponent.title);
  opponentClanScore->setText(std::to_string(game.opponentClanScore));
  timer->SetTargetTime(game.endingTime);
  timer->SetActive(!game.IsFinished());
  timer->node().setActive(!game.IsFinished());
  finishedGameText->setActive(game.IsFinished());
}

void ClanGameSceneHeader::describe(Describe& t) {
  using H = ClanGameSceneHeader;
  t.members<&H::myClanName, &H::myClanScore, &H::opponentClanName, &H::opponentClanScore, &H::timer,
            &H::finishedGameText>();
}

}  // namespace velmora
