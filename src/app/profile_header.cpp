/*
 * Sets the card's captions, icons and badge when it is enabled, then keeps the lucky wheel's
 * countdown going. Record mode decides the captions, the icon and where the ranking button leads,
 * so a change to one of these choices has to be matched in the others. All this is read once per
 * enabling; only the time of the next spin is read again on each pass.
 */
#include "app/profile_header.h"

#include "app/main_screen.h"
#include "config/server_flags.h"
#include "core/utils.h"
#include "engine/describe.h"
#include "features/record/record_mode.h"
#include "features/settings/settings_main_page.h"
#include "model/local_player.h"

namespace velmora {

static const Registered<ProfileBkgController> type("ProfileBkgController");

void ProfileBkgController::enabled() {
  weeklyBtnScoreView->setActive(!hasRecordMode());
  weeklyBtnIcon->setActive(hasRecordMode());
  scoreBtnTitleText->setKey(hasRecordMode() ? "Score" : "Total_Personal_Score");
  weeklyBtnTitleText->setKey(hasRecordMode() ? "Weekly_League" : "Weekly_Leauge_Rank");
  luckyWheelBtn->setActive(ServerFlags::luckySpinInMainScene);
  settingNotifBadge->setActive(SettingsMainPage::HasClubNews());
  start(NextSpinCountdown());
}

// The time may come, or change, while the player looks on.
Routine ProfileBkgController::NextSpinCountdown() {
  constexpr int64_t kEarly = 5;  // seconds before its time, the turn is there
  // The wait sits in the loop's step, so the first pass sets the overlay at once and not a second
  // late.
  for (;; co_await seconds(1)) {
    const int64_t left = Utils::SecondsUntil(LocalPlayer::GetInstance().nextFreeLuckySpinAt);
    luckyWheelBtnDisabledOverlay->setActive(left > kEarly);
    // At 6 seconds left the overlay and its text are still kept up; at 5 the overlay goes and the
    // text is no longer written.
    if (left > kEarly)
      luckyWheelNextSpinTimerText->setText(Utils::FormatCountdown(left, Utils::Hours::Wrapped));
  }
}

void ProfileBkgController::OnRankingBtnClick() {
  hasRecordMode() ? mainScreenState->OpenStatisticsState_OnClick()
                  : mainScreenState->OpenRankListWeekly_OnClick();
}

void ProfileBkgController::describe(Describe& t) {
  using P = ProfileBkgController;
  t.members<&P::mainScreenState, &P::scoreBtnTitleText, &P::weeklyBtnTitleText, &P::weeklyBtnScoreView,
            &P::weeklyBtnIcon, &P::luckyWheelBtn, &P::luckyWheelBtnDisabledOverlay,
            &P::luckyWheelNextSpinTimerText, &P::settingNotifBadge>()
      .handlers<&P::OnRankingBtnClick>();
}

}  // namespace velmora
