#include "features/tournament/tournament_prizes.h"

#include <array>

#include "core/localization.h"
#include "engine/describe.h"
#include "ui/hierarchy_utils.h"

namespace velmora {
namespace {

const Registered<TournamentPrize> prizeType("TournamentPrize");
const Registered<TournamentPrizes> prizesType("TournamentPrizes");

}  // namespace

void TournamentPrize::Setup(const TournamentAward& award, size_t place) {
  constexpr std::array kMedals{"goldRank", "silverRank", "bronzeRank"};
  medal->node().setActive(place < kMedals.size());
  if (place < kMedals.size()) medal->setPicture(kMedals[place]);
  coins->setText(std::to_string(award.coins));
  experience->setText(std::to_string(award.experience));
  title->setText(award.title.empty() ? Localization::GetText("Tournament_Rank" + std::to_string(place + 1))
                                     : award.title);
}

void TournamentPrize::describe(Describe& t) {
  using P = TournamentPrize;
  t.members<&P::medal, &P::title, &P::coins, &P::experience>();
}

void TournamentPrizes::started() {
  size_t place = 0;
  HierarchyUtils::FillList<TournamentPrize>(
      node(), *cell, ServerFlags::tournamentAwards,
      [&place](TournamentPrize& prize, const TournamentAward& award) { prize.Setup(award, place++); });
}

void TournamentPrizes::describe(Describe& t) { t.members<&TournamentPrizes::cell>(); }

}  // namespace velmora
