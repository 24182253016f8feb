/*
 * Tries out small services around the start of the game without the main screen: the wait before
 * another phone code, the mail to the support, the loading picture for tall screens and the tokens
 * from the phone's identity plugin. Singletons and static hooks that a test changes are put back
 * at its end.
 */
#include <algorithm>

#include "app/loading_scene.h"
#include "app/native_identity.h"
#include "core/settings.h"
#include "features/settings/mail_sender.h"
#include "model/local_player.h"
#include "platform/links.h"
#include "support/ui_fixture.h"
#include "ui/phone_number_timer.h"

using namespace velmora;

using StartServices = UiTest;

TEST_F(StartServices, TheWaitForAnotherCodeGoesOnWithoutItsScreen) {
  auto& timer = PhoneNumberTimer::GetInstance();
  std::vector<float> told;
  timer.StartTimer(60);
  player.step(20);
  // Listening begins 20 seconds into the wait of 60, so the first value told is about 40.
  timer.StartListening([&told](float left) { told.push_back(left); });
  player.step(45);
  EXPECT_NEAR(told.front(), 40, 0.1);
  // 20 and 45 seconds go past the end of the wait. A value below zero marks that end and must be
  // told once, not at every further step.
  EXPECT_EQ(std::count_if(told.begin(), told.end(), [](float left) { return left < 0; }), 1);
  const size_t before = told.size();
  // The wait starts anew from 60 and the listener is still attached, so a second later it hears
  // 59.
  timer.ResetTimer();
  player.step(1);
  EXPECT_GT(told.size(), before);
  EXPECT_NEAR(told.back(), 59, 0.1);
}

TEST_F(StartServices, AMailToTheSupportSaysWhoWrites) {
  Settings::use(Json::object({{"supportMail", "help@velmora.example"}}));
  LocalPlayer::GetInstance().username = "a+b c&d";
  LocalPlayer::GetInstance().invitationCode = "XYZ";
  std::string opened;
  auto opener = std::exchange(Links::opener, [&opened](const std::string& address) {
    opened = address;
    return true;
  });
  scene.add<Mailsender>().SendEmail("no such key");
  // An unknown key is used as the subject itself. Everything is percent-encoded, or the "&" in the
  // name would end the subject early.
  EXPECT_EQ(
      opened,
      "mailto:help@velmora.example?subject=no%20such%20key%20_%20a%2Bb%20c%26d%20_%203.1.6741%20_%20XYZ");
  Links::opener = opener;
  LocalPlayer::ResetInstance();
}

TEST_F(StartServices, AScreenTwiceAsHighAsWideHasAPictureOfItsOwn) {
  // 2160 by 1080 is exactly twice as high as wide and already counts as tall; one less does not.
  for (const auto& [height, picture] :
       {std::pair{2159.0f, ""}, {2160.0f, "Images/loading_foreground_high_aspect"}}) {
    Node page;
    page.setSize({1080, height});
    auto& loading = page.add<LoadingScene>();
    loading.foregroundImage = page.add<Image>();
    loading.ApplyTallScreenForeground();
    EXPECT_EQ(loading.foregroundImage->picture().name, picture);
  }
}

TEST_F(StartServices, APhoneWithoutTheIdentityPluginKnowsNobody) {
  const std::array<std::string, 2> nobody;
  EXPECT_EQ(NativeIdentityBridge().LoadJwtTokens(), nobody);
  // A plugin that cannot be found throws here, and the bridge must answer with empty texts just as
  // it does without a plugin.
  NativeIdentityBridge::findPlugin = []() -> NativeIdentityBridge::Plugin {
    throw std::runtime_error("no class");
  };
  EXPECT_EQ(NativeIdentityBridge().LoadJwtTokens(), nobody);
  EXPECT_EQ(NativeIdentityBridge().GetUniqueIdentifier(), "");
  NativeIdentityBridge::findPlugin = [] {
    return NativeIdentityBridge::Plugin{[] { return std::string("phone"); },
                                        [] {
                                          return std::array<std::string, 2>{"access", "refresh"};
                                        }};
  };
  EXPECT_EQ(NativeIdentityBridge().LoadJwtTokens()[1], "refresh");
  NativeIdentityBridge::findPlugin = nullptr;
}
