#pragma once
#include "features/new_game/player_cell.h"

namespace velmora {

// The menu of all rankings: behind a tab of its own, or opened over the main screen.
class StatisticsController : public Component {
 public:
  Ref<PlayerCellScript> userProfileButton;
  Ref<Node> clanRanklistButton;
  Ref<Node> backButton;
  Ref<Node> rankList;  // template of a RankListController

  void Setup(bool standalone);  // without the tabs
  void OpenRankList(const std::string& type);
  void OpenProfile();

  void enabled() override;  // also on the way back from a ranking
  static void describe(Describe& t);
};

}  // namespace velmora
