#include "features/ranking/rank_row.h"

#include "engine/describe.h"
#include "ui/theme_colors.h"

namespace velmora {

void RankRow::ShowPlayer(const AbstractPlayer& player, int64_t place, int value) {
  show(player.username, place, value, false);
  avatar->CreateAvatar(*player.avatar);
}

void RankRow::ShowClan(const AbstractClanModel& clan) { show(clan.title, clan.rank, clan.score, true); }

void RankRow::show(const std::string& name, int64_t place, int value, bool isClan) {
  username->setText(name);
  rank->setText(std::to_string(place));
  score->setText(std::to_string(value));
  avatar->node().setActive(!isClan);
  clanIcon->setActive(isClan);
}

void RankRow::ShowMedal(std::optional<Medal> medal) {
  constexpr const char* kPictures[] = {"goldRank", "silverRank", "bronzeRank"};
  rankHolderImage->node().setActive(medal.has_value());
  if (medal) rankHolderImage->setPicture(kPictures[static_cast<size_t>(*medal)]);
}

void RankRow::ShowOwn(bool own) {
  indicatePanel->setColor(*ThemeColors::ByName(own ? "mint" : "white"));
  rowButton->setOn(!own);
}

void RankRow::describe(Describe& t) {
  using R = RankRow;
  t.members<&R::indicatePanel, &R::rowButton, &R::rank, &R::username, &R::score, &R::scoreSign,
            &R::rankHolderImage, &R::avatar, &R::clanIcon>();
}

}  // namespace velmora
