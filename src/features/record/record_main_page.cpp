/*
 * Shows the player's records and leads on to a game, the categories or the ranking through the
 * callbacks given to Setup. The numbers come from LocalPlayer each time; the page keeps no copy.
 * Pulling down runs Refresh, which loads the membership and ends in SetRecords or, on failure, in
 * RefreshFailCallBack. Setup has to run before the buttons are used, since they call its callbacks
 * directly.
 */
#include "features/record/record_main_page.h"

#include "config/server_flags.h"
#include "core/localization.h"
#include "engine/describe.h"
#include "features/record/record_info_popup.h"
#include "model/local_player.h"
#include "model/membership.h"
#include "ui/ui_animations.h"
#include "ui/waiting.h"

namespace velmora {

static const Registered<RecordMainPage> type("RecordMainPage");

using Localization::GetText;

void RecordMainPage::Setup(Action onStart, Action onCategories, Callback<int> onRanking) {
  onStart_ = std::move(onStart);
  onCategories_ = std::move(onCategories);
  onRanking_ = std::move(onRanking);
  // Read only here: a level reached later switches the two views at the next Setup, not when the
  // page is merely enabled again.
  const bool reached = LocalPlayer::GetInstance().IsRecordModeUnlocked();
  reachedLevelView->setActive(reached);
  unreachedLevelView->setActive(!reached);
  description->setText(
      GetText("Record_Hasnt_Reach_Lvl", {{"$$lvl", std::to_string(ServerFlags::recordMinLevel)}}));
  SetRecords();
}

// Also on the way back from a game, which may have raised them.
void RecordMainPage::enabled() {
  SetRecords();
  UiAnimations::Pop(*best);
}

// Serves three callers: Setup, enabled and the successful end of Refresh. For the last of these it
// also ends the pull, so a new way to load records can simply finish here.
void RecordMainPage::SetRecords() {
  const auto& me = LocalPlayer::GetInstance();
  for (auto [text, record] :
       {std::pair(dailyRecordText, me.dailyRecord), std::pair(weeklyRecordText, me.weeklyRecord),
        std::pair(bestRecordText, me.allTimeRecord), std::pair(lastRecordText, me.lastScoreRecord)})
    text->setText(std::to_string(record));
  pullToRefresh->EndRefreshing();
}

void RecordMainPage::Refresh() {
  const Waiting wait(*this);
  // Both ways out end the pull; a path that did not would leave the control refreshing.
  MemberShip::Load(wait.then(&RecordMainPage::SetRecords), wait.then(&RecordMainPage::RefreshFailCallBack));
}

// The records on the page stay as they were, and the reply goes to LinkPopup.
void RecordMainPage::RefreshFailCallBack(const Json& reply) {
  pullToRefresh->EndRefreshing();
  LinkPopup::Setup(reply);
}

// Three sections in a fixed order, with the shared one about hearts in the middle. The number of
// winners is put into the text from the server flags.
void RecordMainPage::ShowHintPopup() {
  RecordInfoPopup::Open(
      {GetText("what_is_record"),
       {{"Images/recordHowMissle",
         {GetText("recordHowMissle_one"), GetText("recordHowMissle_two"), GetText("recordHowMissle_three"),
          GetText("recordHowMissle_four")}},
        aboutHearts(),
        {"Images/recordHowCup",
         {GetText("recordHowCup_one", {{"$$winnersCount", std::to_string(ServerFlags::recordWinnersCount)}}),
          GetText("recordHowCup_two")}}}});
}

void RecordMainPage::describe(Describe& t) {
  using R = RecordMainPage;
  t.members<&R::reachedLevelView, &R::unreachedLevelView, &R::dailyRecordText, &R::weeklyRecordText,
            &R::bestRecordText, &R::lastRecordText, &R::description, &R::pullToRefresh, &R::best>()
      .handlers<&R::StartRecord, &R::LoadCategoryView, &R::LoadRankingTable, &R::ShowHintPopup,
                &R::Refresh>();
}

}  // namespace velmora
