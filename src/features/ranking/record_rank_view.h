#pragma once
#include <memory>
#include <variant>

#include "features/profile/player_popup.h"
#include "features/ranking/rank_row.h"
#include "features/ranking/record_ranks.h"
#include "ui/widgets/timer_controller.h"

namespace velmora {

using RecordRankList =
    std::variant<std::shared_ptr<const IPlayerRankList>, std::shared_ptr<const IClanRankList>>;

// A place in a ranking of record mode, as a row or among the winners.
template <class Place>
class RecordPlace : public Place {
 public:
  void Setup(const RankListPlayer& player) {
    this->ShowPlayer(player, player.recordRank, player.recordScore);
    showMedal(player.recordRank);
  }
  void Setup(const RankedClanModel& clan) {
    this->ShowClan(clan);
    showMedal(clan.rank);
  }

 private:
  void showMedal(int64_t rank) {
    this->ShowMedal(rank >= 1 && rank <= 3 ? std::optional(static_cast<Medal>(rank - 1)) : std::nullopt);
  }
};

class TopRankPanelRow : public RecordPlace<RankedFace> {};

// The winners of the day or week before.
class LastTopRankPanel : public Component {
 public:
  std::vector<Ref<TopRankPanelRow>> rows;  // the first one first

  template <class Row>
  void Setup(const std::vector<Row>& winners);
  static void describe(Describe& t);
};

// Who holds the best record ever, and for how long.
class TopRankPanel : public Component {
 public:
  Ref<TopRankPanelRow> holder;
  Ref<Label> stopwatch;

  template <class Row>
  void Setup(const std::optional<Row>& best);
  void update() override;
  static void describe(Describe& t);

 private:
  int64_t heldSince_ = 0;
};

// Shows one ranking of record mode. It opens at the player's row when that lies below the best.
class SubRanklistController : public Component {
 public:
  Ref<Node> timerContainer;
  Ref<TimerController> timer;
  Ref<LastTopRankPanel> lastRankPanel;
  Ref<TopRankPanel> bestPanel;
  Ref<RecyclingList> list;
  Ref<Node> noRanking;  // in place of an empty list
  Ref<Node> footer;     // holds the next three
  Ref<Label> tip;
  Ref<Node> scrollToNearMeView, scrollToTopView;
  Ref<UserPopup> userPopup;

  void Setup(const RecordRankList& model, bool withTip);
  void ScrollToNearMe();
  void ScrollToTop();
  const RecordRankList& model() const { return model_; }
  static void describe(Describe& t);

 private:
  template <class Row>
  void show(const IRankList<Row>& ranks, bool withTip);
  void showScrollButtons(bool atOwnRow);

  RecordRankList model_;
  int ownRow_ = 0;  // from 1
};

class RanklistRow : public RecordPlace<RankRow> {
 public:
  void ScrollCellIndex(int index) override;
  void OnClick();
  static void describe(Describe& t);

 private:
  SubRanklistController& view() const { return *node().inParents<SubRanklistController>(); }

  std::optional<RankListPlayer> player_;
  std::optional<RankedClanModel> clan_;
};

}  // namespace velmora
