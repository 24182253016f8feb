#pragma once
#include "core/json.h"
#include "engine/controls/pull_to_refresh.h"
#include "engine/label.h"

namespace velmora {

// Record mode's first page: what the player has reached, and the ways on. Below a certain level it says from
// when on there is more.
class RecordMainPage : public Component {
 public:
  Ref<Node> reachedLevelView, unreachedLevelView;
  Ref<Label> dailyRecordText, weeklyRecordText, bestRecordText, lastRecordText;
  Ref<Label> description;  // of the unreached level
  Ref<PullToRefresh> pullToRefresh;
  Ref<Node> best;

  // `onRanking` gets the category; -1 for all of them together.
  void Setup(Action onStart, Action onCategories, Callback<int> onRanking);
  void SetRecords();

  void StartRecord() { onStart_(); }
  void LoadCategoryView() { onCategories_(); }
  void LoadRankingTable() { onRanking_(-1); }
  void ShowHintPopup();
  void Refresh();

  void enabled() override;
  static void describe(Describe& t);

 private:
  void RefreshFailCallBack(const Json& reply);

  Action onStart_, onCategories_;
  Callback<int> onRanking_;
};

}  // namespace velmora
