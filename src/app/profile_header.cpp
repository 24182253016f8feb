#include "app/profile_header.h"

#include "app/main_screen.h"
#include "engine/describe.h"
#include "features/record/record_mode.h"

namespace velmora {

static const Registered<ProfileBkgController> type("ProfileBkgController");

void ProfileBkgController::enabled() {
  weeklyBtnScoreView->setActive(!hasRecordMode());
  weeklyBtnIcon->setActive(hasRecordMode());
  scoreBtnTitleText->setKey(hasRecordMode() ? "Score" : "Total_Personal_Score");
  weeklyBtnTitleText->setKey(hasRecordMode() ? "Weekly_League" : "Weekly_Leauge_Rank");
}

void ProfileBkgController::OnRankingBtnClick() {
  hasRecordMode() ? mainScreenState->OpenStatisticsState_OnClick()
                  : mainScreenState->OpenRankListWeekly_OnClick();
}

void ProfileBkgController::describe(Describe& t) {
  using P = ProfileBkgController;
  t.members<&P::mainScreenState, &P::scoreBtnTitleText, &P::weeklyBtnTitleText, &P::weeklyBtnScoreView,
            &P::weeklyBtnIcon>()
      .handlers<&P::OnRankingBtnClick>();
}

}  // namespace velmora
