#pragma once
#include <memory>
#include <vector>

#include "features/profile/game_results.h"
#include "features/profile/player_statistics.h"
#include "features/profile/profile_rows.h"
#include "ui/avatar_controller.h"
#include "ui/bars/tab_controller.h"

namespace velmora {

// The profile of one player, own or foreign: Page::Profile, opened by ShownProfile. Several can lie on top of
// one another, and each stays with the player that it was opened for.
class ProfileStats : public Component {
 public:
  // The head.
  Ref<Label> username, level, clanName;
  Ref<Node> clan, clanInviteButton;
  Ref<AvatarController> avatar;
  Ref<Node> editButton, reportButton;

  Ref<GameResults> results;
  Ref<Label> score, averageScore, perfectGames, trophies;

  // The place among all players, on a bar that has the first one at its right end.
  Ref<Label> rank, totalPlayers;
  Ref<Node> rankArrow, rankTextTransform, rankBarTransform;

  // Record mode.
  Ref<Node> recordPanel, recordHoldTimePanel;
  Ref<Label> record, recordHoldTime;

  Ref<Node> awardsContent, categories, categoriesPanel;
  Ref<Node> awardTemplate, categoryPercentage;

  Ref<TabController> tabController;
  Ref<TabButton> statsTab;

  void Setup();  // for the player in ShownProfile
  void OnUsernameClick();
  void EditAvatarOnClick();
  void ClanProfileOnClick();
  void ClanInviteOnClick();

  void enabled() override;
  static void describe(Describe& t);

 private:
  const AbstractPlayer& player() const { return statistics_->player; }
  bool isOwn() const;
  bool canReportName() const;
  void UpdateUI();
  void UpdateTextFields();
  void UpdateClan();
  void UpdateRankBar();
  void SetupRecord();
  void SetupAwards();
  void SetupCategories();
  void SetupTabs();
  Routine TickRecordHoldTime();

  std::shared_ptr<PlayerStatistics> statistics_;
  int64_t recordHeldSince_ = 0;  // Unix seconds of this device
};

}  // namespace velmora
