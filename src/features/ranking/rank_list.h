#pragma once
#include "features/profile/player_popup.h"
#include "features/ranking/clan_rank_request.h"
#include "features/ranking/rank_list_service.h"
#include "features/ranking/rank_row.h"
#include "ui/bars/tab_controller.h"
#include "ui/widgets/timer_controller.h"

namespace velmora {

// The page of one ranking. It opens where the player stands in it; a tab leads to the best.
class RankListController : public Component {
 public:
  Ref<Label> title;
  Ref<TabButton> aroundMeTab, bestTab;
  Ref<RecyclingList> list;
  Ref<Node> noRanking;  // in place of an empty list
  Ref<UserPopup> userPopup;

  // Only of this week's ranking, once it is there.
  Ref<Node> timerObject, infoButton;
  Ref<TimerController> weekendCountdown;
  std::array<Ref<Label>, 3> rewardTexts;
  Ref<Label> rules;  // behind the info button

  void Setup(const std::string& type);  // a RankListType

  const std::string& rankListType() const { return type_; }
  const RankListService& rankList() const { return *rankList_; }
  const ClanRankRequest& clanRanklist() const { return *clanRanklist_; }

  void created() override;
  void enabled() override { start(nextWeek_); }
  static void describe(Describe& t);

 private:
  bool ofClans() const { return type_ == RankListType::CLAN; }
  void GetRankList();
  void OnRankListLoaded();
  void ShowList();
  void ShowWeeklyInfo();
  void WriteRules();
  Routine beginNextWeek();
  void AroundMeButtonOnClick() { show(RankListMode::NEAR); }
  void BestButtonOnClick() { show(RankListMode::BEST); }
  void show(RankListMode mode);
  template <class Row>
  void showRows(const std::vector<Row>& rows);

  std::string type_;
  bool loaded_ = false;
  float bestPosition_ = 0;  // to which the best are scrolled
  std::shared_ptr<RankListService> rankList_;
  std::shared_ptr<ClanRankRequest> clanRanklist_;
  Routine nextWeek_;
};

// A row of that page.
class RankCell : public RankRow {
 public:
  void ScrollCellIndex(int index) override;
  void SetPlayer(const RankingCellPlayer& player);
  void SetClan(const AbstractClanModel& clan);
  void OnClick();
  static void describe(Describe& t);

 private:
  RankListController& page() const { return *node().inParents<RankListController>(); }

  std::optional<RankingCellPlayer> cellPlayer_;
  std::optional<AbstractClanModel> cellClan_;
};

}  // namespace velmora
