/*
 * Shows a record ranking of whichever kind the model holds. Setup keeps the model before it fills
 * the list, since the rows read their data from it by index. show() finds out by casts which
 * extras the ranking offers, such as an end of its period, the last winners or a best one, and the
 * parts without data are hidden. The scroll buttons then lead to the own row and back to the top.
 */
#include "features/ranking/record_rank_view.h"

#include <algorithm>

#include "engine/describe.h"
#include "features/clan/clan_profile_popup.h"

namespace velmora {
namespace {

const Registered<SubRanklistController> viewType("SubRanklistController");
const Registered<RanklistRow> rowType("RanklistRow");
const Registered<LastTopRankPanel> winnersType("LastTopRankPanel");
const Registered<TopRankPanelRow> winnerType("TopRankPanelRow");
const Registered<TopRankPanel> holderType("TopRankPanel");

}  // namespace

void SubRanklistController::Setup(const RecordRankList& model, bool withTip) {
  model_ = model;
  std::visit([&](const auto& ranks) { show(*ranks, withTip); }, model_);
}

template <class Row>
void SubRanklistController::show(const IRankList<Row>& ranks, bool withTip) {
  // Null for a ranking without an end. The pointer then also serves as the flag that hides the
  // timer and turns it off.
  const auto* period = dynamic_cast<const IRankPeriodEnd*>(&ranks);
  timerContainer->setActive(period);
  if (period) timer->SetTargetTime(period->PeriodEndTime());
  timer->SetActive(period);

  const auto* last = dynamic_cast<const ILastTop<Row>*>(&ranks);
  // An empty list makes the panel hide itself, so winners of an earlier model don't stay in view.
  lastRankPanel->Setup(last ? last->LastTop() : std::vector<Row>());
  const auto* best = dynamic_cast<const IBest<Row>*>(&ranks);
  bestPanel->Setup(best ? best->Best() : std::optional<Row>());

  ownRow_ = ranks.OwnRowPosition();
  tip->setKey(ownRow_ ? "recordHowCup_two" : "Ranking_Tip");
  tip->node().setActive(withTip);
  footer->setActive(withTip);

  noRanking->setActive(ranks.Rows().empty());
  list->totalCount = static_cast<int>(ranks.Rows().size());
  list->RefillCells();
  // Comes after the refill, because it asks the list for its range, and after the footer was set,
  // because the buttons may need it even without the tip.
  showScrollButtons(false);
  if (ranks.ScrollToOwnRow()) ScrollToNearMe();
}

void SubRanklistController::ScrollToNearMe() {
  constexpr int kRowsAbove = 1;
  // ownRow_ counts from 1 and cells from 0, and one row is left above: own row 10 is cell 9, so
  // the list goes to cell 8. Row 1 would give -1, which is raised to 0.
  list->ScrollToCell(std::max(ownRow_ - 1 - kRowsAbove, 0), 150 * static_cast<float>(ownRow_));
  showScrollButtons(true);
}

void SubRanklistController::ScrollToTop() {
  list->ScrollToCell(0, 20000 * list->normalizedPosition());
  showScrollButtons(false);
}

// Neither where there is no own row, or nothing to scroll.
void SubRanklistController::showScrollButtons(bool atOwnRow) {
  const bool useful = ownRow_ > 0 && list->range() > 0;
  scrollToNearMeView->setActive(useful && !atOwnRow);
  scrollToTopView->setActive(useful && atOwnRow);
  // Only ever switches the footer on, since the tip may need it when the buttons don't.
  if (useful) footer->setActive(true);
}

void SubRanklistController::describe(Describe& t) {
  using S = SubRanklistController;
  t.members<&S::timerContainer, &S::timer, &S::lastRankPanel, &S::bestPanel, &S::list, &S::noRanking,
            &S::footer, &S::tip, &S::scrollToNearMeView, &S::scrollToTopView, &S::userPopup>()
      .handlers<&S::ScrollToNearMe, &S::ScrollToTop>();
}

// ---- Its rows

void RanklistRow::ScrollCellIndex(int index) {
  // The cell is reused, and OnClick looks at both values, so one left over from another row would
  // open a second popup.
  player_.reset();
  clan_.reset();
  std::visit(
      [&](const auto& ranks) {
        const auto& row = ranks->Rows().at(static_cast<size_t>(index));
        Setup(row);
        ShowOwn(isOwn(row));
        // decltype gives the declared type, with its const and reference, so the type compared
        // with must have them too.
        if constexpr (std::is_same_v<decltype(row), const RankListPlayer&>) {
          player_ = row;
        } else {
          clan_ = row;
          // Has to follow ShowOwn, which switches the button off for the own row.
          rowButton->setOn(true);  // also of the player's own
        }
      },
      view().model());
}

void RanklistRow::OnClick() {
  const SubRanklistController& page = view();
  Node* parent = page.userPopup->node().parent();
  if (player_) page.userPopup->ShowPopup(*player_, parent, false, false);
  if (clan_) ClanProfilePopup::Open(*clan_, JoinRequestSource::NORMAL, parent);
}

void RanklistRow::describe(Describe& t) {
  RankRow::describe(t);
  t.handlers<&RanklistRow::OnClick>();
}

// ---- The winners

template <class Row>
void LastTopRankPanel::Setup(const std::vector<Row>& winners) {
  node().setActive(!winners.empty());
  // Goes through the rows and not the winners: with three rows and two winners the third row is
  // hidden, and winners beyond the last row are left out.
  for (size_t i = 0; i < rows.size(); ++i) {
    rows[i]->node().setActive(i < winners.size());
    if (i < winners.size()) rows[i]->Setup(winners[i]);
  }
}

void LastTopRankPanel::describe(Describe& t) { t.members<&LastTopRankPanel::rows>(); }

template <class Row>
void TopRankPanel::Setup(const std::optional<Row>& best) {
  node().setActive(best.has_value());
  // The holder and heldSince_ keep their old values here, behind a panel that has just been
  // hidden.
  if (!best) return;
  holder->Setup(*best);
  heldSince_ = best->heldSince;
}

void TopRankPanel::update() {
  // Worked out from the start each time and not added up, so missed updates don't make the clock
  // wrong.
  stopwatch->setText(Utils::FormatClock(static_cast<double>(Utils::SecondsSince(heldSince_)), true));
}

void TopRankPanel::describe(Describe& t) { t.members<&TopRankPanel::holder, &TopRankPanel::stopwatch>(); }

}  // namespace velmora
