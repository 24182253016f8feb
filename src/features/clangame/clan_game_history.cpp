/*
 * Lists the finished games of the clan and opens the one that is tapped. ShowClan gives the list
 * only a count; each cell then finds its game by index in CurrentGameHolder::CurrentClan. A tap
 * goes from the cell up to the ClanGameHistory above it, which opens the game's page.
 */
#include "features/clangame/clan_game_history.h"

#include "core/utils.h"
#include "engine/describe.h"
#include "features/clangame/clan_game_page.h"
#include "model/games/current_game_holder.h"
#include "ui/theme_colors.h"

namespace velmora {

static const Registered<ClanGameHistory> type("ClanGameHistory");
static const Registered<ClanGameHistoryCell> cellType("ClanGameHistoryCell");

void ClanGameHistory::ShowClan(ClanModel& clan) {
  list->totalCount = static_cast<int>(clan.finishedGames.size());
  list->RefreshCells();
  noGame->setActive(clan.finishedGames.empty());
}

void ClanGameHistory::FetchClanGame(const AbstractClanGame& game) {
  ClanGamePageController::Open(game, node().root());
}

void ClanGameHistory::describe(Describe& t) { t.members<&ClanGameHistory::list, &ClanGameHistory::noGame>(); }

// ---- A game

void ClanGameHistoryCell::ScrollCellIndex(int index) {
  const auto& clan = CurrentGameHolder::CurrentClan;
  // The held clan may be gone or have fewer games than the list was told, and the cell then stays
  // as it was. A negative index becomes a huge one through the cast and is turned away too.
  if (!clan || static_cast<size_t>(index) >= clan->finishedGames.size()) return;
  // The cell shares ownership of the game, so a tap opens the one it shows even if the clan's list
  // has changed since.
  model_ = clan->finishedGames[static_cast<size_t>(index)];
  SetResult(model_->result);
  timeText->setText(Utils::FormatAge(Utils::SecondsSince(model_->updatedAt)));
  myClan->setText(clan->title);
  myResult->setText(std::to_string(model_->myClanScore));
  opponentClan->setText(model_->opponent.title);
  opponentResult->setText(std::to_string(model_->opponentClanScore));
}

void ClanGameHistoryCell::SetResult(ClanGameResult result) {
  using enum ClanGameResult;
  resultText->setKey(result == Win ? "We_You_Win" : result == Lose ? "We_You_Lose" : "We_You_Tie");
  resultBackground->setColor(result == Win    ? ThemeColors::GetGreen(1)
                             : result == Lose ? ThemeColors::GetRed(2)
                                              : ThemeColors::GetOrange(2));
}

// Needs a ClanGameHistory among the parents, and a game that ScrollCellIndex has set.
void ClanGameHistoryCell::OnClick() { node().inParents<ClanGameHistory>()->FetchClanGame(*model_); }

void ClanGameHistoryCell::describe(Describe& t) {
  using C = ClanGameHistoryCell;
  t.members<&C::myClan, &C::opponentClan, &C::myResult, &C::opponentResult, &C::resultBackground,
            &C::resultText, &C::timeText>()
      .handlers<&C::OnClick>();
}

}  // namespace velmora
