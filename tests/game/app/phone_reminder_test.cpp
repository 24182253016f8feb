/*
 * Checks when the main screen asks for a phone number, by moving the stored time of the first
 * start into the past and opening the screen anew. A known number or a guest's account keeps the
 * reminder away even when it is due.
 */
#include "config/server_flags.h"
#include "support/main_fixture.h"

namespace velmora {
namespace {

struct PhoneReminders : MainScreen {
  // Some days after the first start, or after the last reminder.
  bool isReminded(int64_t secondsLater) {
    // With pause - 60 the reminder is a minute early, with pause it is just due.
    Preferences::setInt("timeOnFirstEnterance", Utils::UtcNowSeconds() - secondsLater);
    open();
    player.step(1);
    return player.sees("Phone_Number");
  }
  void press(const char* button) {
    player.tap(button);
    player.step(1);
  }
};

TEST_F(PhoneReminders, ComeEveryTwoDaysUntilThereIsANumber) {
  const int64_t pause = ServerFlags::submitPhoneNumberPopupPeriod;
  EXPECT_FALSE(isReminded(pause - 60));
  ASSERT_TRUE(isReminded(pause));
  picture("phone-reminder");
  press("Later");
  EXPECT_FALSE(player.sees("User Profile"));
  player.step(1);
  EXPECT_FALSE(player.sees("Phone_Number"));

  ASSERT_TRUE(isReminded(pause));
  press("OK");
  EXPECT_TRUE(player.sees("Confirm_Phone"));

  me.phoneNumber = "09120000000";
  EXPECT_FALSE(isReminded(pause));
  me.phoneNumber.clear();
  me.guest = true;  // who has no account to reach
  EXPECT_FALSE(isReminded(pause));
}

}  // namespace
}  // namespace velmora
