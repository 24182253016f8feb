/*
 * Lists the prizes from ServerFlags::tournamentAwards, best place first. TournamentPrizes makes a
 * row for each award it shows, and TournamentPrize fills that row from the award and its place.
 */
#include "features/tournament/tournament_prizes.h"

#include <array>
#include <ranges>

#include "core/localization.h"
#include "engine/describe.h"
#include "ui/hierarchy_utils.h"

namespace velmora {
namespace {

const Registered<TournamentPrize> prizeType("TournamentPrize");
const Registered<TournamentPrizes> prizesType("TournamentPrizes");

}  // namespace

void TournamentPrize::Setup(const TournamentAward& award, size_t place) {
  using Localization::GetText;
  constexpr std::array kMedals{"goldRank", "silverRank", "bronzeRank"};
  const bool hasMedal = place < kMedals.size();
  const std::string number = std::to_string(place + 1);
  medal->node().setActive(hasMedal);
  // Only behind the check, as a place from 3 on would read past the array.
  if (hasMedal) medal->setPicture(kMedals[place]);
  coins->setText(std::to_string(award.coins));
  experience->setText(std::to_string(award.experience));
  // The award's own title goes first. Without one, place 0 uses the key "Tournament_Rank1", while
  // place 4 puts 5 into the general "Tournament_Rank".
  title->setText(!award.title.empty() ? award.title
                 : hasMedal           ? GetText("Tournament_Rank" + number)
                                      : GetText("Tournament_Rank", {{"$$rank", number}}));
}

void TournamentPrize::describe(Describe& t) {
  using P = TournamentPrize;
  t.members<&P::medal, &P::title, &P::coins, &P::experience>();
}

void TournamentPrizes::started() {
  constexpr size_t kRows = 10;  // more would reach beyond the screen
  // Counted up by the callback, so the places are right only if FillList visits the awards in
  // order.
  size_t place = 0;
  HierarchyUtils::FillList<TournamentPrize>(
      node(), *cell, ServerFlags::tournamentAwards | std::views::take(kRows),
      [&place](TournamentPrize& prize, const TournamentAward& award) { prize.Setup(award, place++); });
}

void TournamentPrizes::describe(Describe& t) { t.members<&TournamentPrizes::cell>(); }

}  // namespace velmora
