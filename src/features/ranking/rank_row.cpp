/*
 * Writes a player or a clan into the same parts of a ranking row. Both ways meet in show(), which
 * also switches between avatar and clan icon, while the medal and the mark of the own row take
 * calls of their own.
 */
#include "features/ranking/rank_row.h"

#include "engine/describe.h"
#include "ui/theme_colors.h"

namespace velmora {

void RankedFace::ShowPlayer(const AbstractPlayer& player, int64_t place, int value) {
  show(player.username, place, value, false);
  avatar->CreateAvatar(*player.avatar);
}

void RankedFace::ShowClan(const AbstractClanModel& clan) { show(clan.title, clan.rank, clan.score, true); }

void RankedFace::show(const std::string& name, int64_t place, int value, bool isClan) {
  username->setText(name);
  // Places count from 1, so 0 or less is shown as a dash.
  rank->setText(place > 0 ? std::to_string(place) : "-");
  score->setText(std::to_string(value));
  avatar->node().setActive(!isClan);
  clanIcon->setActive(isClan);
}

void RankedFace::ShowMedal(std::optional<Medal> medal) {
  // In the order of Medal, whose value is the index: Silver is 1 and takes the second picture.
  constexpr const char* kPictures[] = {"goldRank", "silverRank", "bronzeRank"};
  rankHolderImage->node().setActive(medal.has_value());
  if (medal) rankHolderImage->setPicture(kPictures[static_cast<size_t>(*medal)]);
}

void RankedFace::describe(Describe& t) {
  using R = RankedFace;
  t.members<&R::rank, &R::username, &R::score, &R::rankHolderImage, &R::avatar, &R::clanIcon>();
}

void RankRow::ShowOwn(bool own) {
  indicatePanel->setColor(*ThemeColors::ByName(own ? "mint" : "white"));
  rowButton->setOn(!own);
}

void RankRow::describe(Describe& t) {
  // The base lists its own members, which the three below don't include.
  RankedFace::describe(t);
  t.members<&RankRow::indicatePanel, &RankRow::rowButton, &RankRow::scoreSign>();
}

}  // namespace velmora
