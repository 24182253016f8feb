#pragma once
#include <vector>

#include "engine/controls/pull_to_refresh.h"
#include "features/profile/player_popup.h"
#include "features/ranking/rank_row.h"
#include "model/tournament_response.h"

namespace velmora {

// Who takes part in a tournament and has which place, how long it still runs, and what the player can do
// now. It shows what the tournament's page knows, and asks nobody.
class TournamentRanking : public Component {
 public:
  Ref<RecyclingList> list;
  Ref<PullToRefresh> refreshControl;
  Ref<UserPopup> userPopup;
  Ref<Label> firstPlaceCoinReward, secondPlaceCoinReward, thirdPlaceCoinReward;

  Ref<Node> timerContainer;  // beside it or in its place stands what is going on
  Ref<Label> timer, statusText;
  Ref<Label> joined;  // while players are missing

  Ref<Node> playBtn, continueBtn, synchronizeBtn;
  Ref<Node> waitingForOpponentsBtn, waitingForResultsBtn;  // signs
  Ref<Image> shareBtn;
  Ref<Button> reviewQuestionsBtn, giveUpBtn;

  void Setup(const tournament::Tournament& tournament);
  // `onTimeOver` runs once when the tournament's time has run out while it is shown.
  void SetOnTimeOver(Action onTimeOver) { onTimeOver_ = std::move(onTimeOver); }
  void PullToRefreshEnding() { refreshControl->EndRefreshing(); }

  struct Place {
    tournament::Player player;
    size_t place = 0;  // from 0; equal players share one
  };
  const std::vector<Place>& places() const { return places_; }

  void update() override;
  static void describe(Describe& t);

 private:
  void ShowStatus(const tournament::Tournament& tournament);
  const Place* own() const;

  std::vector<Place> places_;
  int64_t endTime_ = 0;     // 0: no countdown
  bool isRunning_ = false;  // until then
  Action onTimeOver_;
};

class TournamentRankingCell : public RankRow {
 public:
  Ref<Label> timeTxt;     // the seconds that the player has used, or why there are none
  Ref<Label> rankTxt;     // the trophies that the place brings or costs
  Ref<Image> rankStatus;  // their sign

  void ScrollCellIndex(int index) override;
  void OnClick();
  static void describe(Describe& t);

 private:
  void SetRankingStatus(size_t place, bool missed);

  tournament::PlayerContent player_;
};

}  // namespace velmora
