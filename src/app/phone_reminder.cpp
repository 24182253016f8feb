/*
 * Each time the component is enabled, a coroutine waits a second, checks that a reminder is due
 * and that nothing else occupies the screen, and then opens one popup. The stored time moves
 * forward only when that popup did open, so a reminder that found no room stays due for the next
 * time.
 */
#include "app/phone_reminder.h"

#include "app/main_scene.h"
#include "config/server_flags.h"
#include "core/localization.h"
#include "core/utils.h"
#include "engine/describe.h"
#include "engine/preferences.h"
#include "features/settings/user_profile_page.h"
#include "model/local_player.h"
#include "ui/app_link.h"
#include "ui/loading.h"
#include "ui/popup_view.h"

namespace velmora {
namespace {

const Registered<PhoneReminder> type("PhoneReminder");

constexpr auto kLastTime = "timeOnFirstEnterance";  // the first start of all, or the last reminder

// With no stored time nothing is due; otherwise the missing value could pass for a time long ago.
// The reminder is due as soon as the full period has gone by, not a second after it.
bool isDue() {
  const LocalPlayer& me = LocalPlayer::GetInstance();
  return !me.guest && me.phoneNumber.empty() && Preferences::has(kLastTime) &&
         Utils::UtcNowSeconds() - Preferences::getInt(kLastTime) >= ServerFlags::submitPhoneNumberPopupPeriod;
}

}  // namespace

void PhoneReminder::enabled() { start(remind()); }

// After whatever else the player is asked here. What is more important is shown by then, and this can wait.
Routine PhoneReminder::remind() {
  using Localization::GetText;
  co_await seconds(1);
  // Asked after the wait, because each of these may have changed during that second.
  if (!isDue() || !mainScene->isHere() || mainScene->GetCurTutorial() || Loading::IsActive() ||
      appLink.isBackDefaultMasked)
    co_return;
  const std::string coins = std::to_string(ServerFlags::phoneNumberRewardCoins);
  const Action confirm{this, [](PhoneReminder& self) { UserProfilePage::Open(self.node().parent()); }};
  if (PopupView::Open({.title = GetText("Phone_Number"),
                       .message = GetText("Phone_Reminder", {{"$$amount", coins}}),
                       .buttons = {GetText("OK"), GetText("Later")},
                       .actions = {confirm}}))
    Preferences::setInt(kLastTime, Utils::UtcNowSeconds());
}

void PhoneReminder::describe(Describe& t) { t.members<&PhoneReminder::mainScene>(); }

}  // namespace velmora
