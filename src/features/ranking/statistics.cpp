/*
 * Runs the menu from which the rankings and the player's own profile are opened. The same
 * component is registered for two pages, which differ only in the flag given to Setup.
 * OpenRankList checks the player's level before it clones the ranking page and tells it the type.
 */
#include "features/ranking/statistics.h"

#include "config/server_flags.h"
#include "core/localization.h"
#include "engine/describe.h"
#include "features/profile/shown_profile.h"
#include "features/ranking/rank_list.h"
#include "model/local_player.h"
#include "ui/pages.h"
#include "ui/scene_navigator.h"

namespace velmora {
namespace {

const Registered<StatisticsController> type("StatisticsController");
const Pages::Registered<StatisticsController> tab(Page::Statistics, "statistics",
                                                  [](auto& menu) { menu.Setup(false); });
const Pages::Registered<StatisticsController> page(Page::StatisticsMenu, "statistics",
                                                   [](auto& menu) { menu.Setup(true); });

// Types without a condition get 0, which a player of level 0 already meets.
int requiredLevel(const std::string& type) {
  if (type == RankListType::TROPHY) return ServerFlags::tournamentRequiredLevel;
  if (type == RankListType::CLAN) return ServerFlags::clanRequiredLevel;
  return 0;
}

}  // namespace

void StatisticsController::Setup(bool standalone) { backButton->setActive(standalone); }

void StatisticsController::enabled() {
  userProfileButton->Setup(LocalPlayer::GetInstance());
  // Read each time the menu is enabled, so a changed flag takes effect on the way back to it.
  clanRanklistButton->setActive(ServerFlags::clanActive);
}

void StatisticsController::OpenRankList(const std::string& type) {
  const int level = requiredLevel(type);
  // The required level itself is enough: with 5 required, 4 is turned away and 5 gets in.
  if (LocalPlayer::GetInstance().level < level)
    return tell("Error", Localization::GetText("Need_Level_For_Join", {{"$$level", std::to_string(level)}}));
  // The clone has to be set up with its type here; when none was opened there is nothing to do.
  if (auto* list =
          SceneNavigator::OpenClonedState<RankListController>(rankList, node().parent(), {.bars = NoBars}))
    list->Setup(type);
}

void StatisticsController::OpenProfile() { ShownProfile::Open(LocalPlayer::GetInstance(), node().parent()); }

void StatisticsController::describe(Describe& t) {
  using S = StatisticsController;
  t.members<&S::userProfileButton, &S::clanRanklistButton, &S::backButton, &S::rankList>()
      .handlers<&S::OpenRankList, &S::OpenProfile>();
}

}  // namespace velmora
