#pragma once
#include <array>
#include <limits>

#include "features/ranking/record_rank_view.h"
#include "model/local_player.h"
#include "ui/bars/tab_controller.h"

namespace velmora {

// The page with the rankings of record mode: players, friends and clans, each of today, this week and all
// time. A list is asked for when it is first looked at, and kept as long as the page or until the day is
// over.
class RanklistController : public Component {
 public:
  std::array<Ref<TabButton>, 3> tabs;        // by RecordRank
  std::array<Ref<TabButton>, 3> periodTabs;  // by RecordPeriod
  Ref<SubRanklistController> content;

  // In place of the title, for one category.
  Ref<Node> title, categoryBackground;
  Ref<Image> categoryImage;
  Ref<Label> categoryName;

  // -1 for all categories. Only these have rankings of clans.
  void Setup(int categoryId, bool withClanTab);

  void created() override;
  void update() override;
  static void describe(Describe& t);

 private:
  static constexpr int64_t kNever = std::numeric_limits<int64_t>::max();
  using Who = LocalPlayer::RecordRank;
  using Period = LocalPlayer::RecordPeriod;
  struct Choice {
    Who who = Who::Users;
    Period period = Period::Daily;
    bool operator==(const Choice&) const = default;
  };

  void ShowTab(Who who);
  void ShowPeriod(Period period);
  void ShowList();
  void LoadList();
  void OnListLoaded(Choice asked, const Json& reply);
  void ShowErrorPopup(Choice asked, const Json& reply) const;
  Choice chosen() const { return {who_, periods_[static_cast<size_t>(who_)]}; }
  std::optional<RecordRankList>& listOf(Choice choice);

  int categoryId_ = -1;
  bool hasCategory_ = false;
  Who who_ = Who::Users;
  std::array<Period, 3> periods_{};  // that each tab shows
  std::array<std::array<std::optional<RecordRankList>, 3>, 3> lists_;
  int64_t listsEnd_ = kNever;  // by the server's clock
};

// The tabs of a page that ranks players and clans in the same rows: each shows what fits it.
class RecordRankListController : public Component {
 public:
  std::vector<Ref<Node>> playerTexts, clanTexts, leaderBoardPanels, cupImages;
  Ref<Node> avatar;

  void BestPlayersTabOnClick() { ShowBest(true); }
  void BestClansTabOnClick() { ShowBest(false); }
  void FriendsTabOnClick();
  static void describe(Describe& t);

 private:
  void ShowBest(bool players);
};

}  // namespace velmora
