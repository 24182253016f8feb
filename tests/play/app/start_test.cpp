/*
 * Follows a player from opening the game to the main screen, through registration, login by
 * password or phone code, updates, links and long pauses. The fixture moves the player to another
 * phone by changing the home folder, so stored data is gone while the accounts on the server
 * remain. The tests lose requests or replies on purpose and check that the player can try again
 * and ends up with the right account. Texts in capitals with underscores are keys, while the
 * Arabic ones are compared as they are shown.
 */
#include "app/application_manager.h"
#include "app/fast_registration.h"
#include "app/login_page.h"
#include "core/clock.h"
#include "platform/device.h"
#include "platform/link_activation.h"
#include "platform/links.h"
#include "support/game_fixture.h"
#include "ui/app_link.h"
#include "ui/bars/tab_bar.h"
#include "ui/deep_link_manager.h"
#include "ui/popup_view.h"
#include "ui/tutorial_manager.h"
#include "ui/tutorial_progress_file.h"

using namespace velmora;

namespace {

struct Start : Game {
  TemporaryFolder otherPhone;

  void openOnAnotherPhone() {
    // The game is closed before the folder changes, so it doesn't write what it knows into the new
    // phone's folder.
    close();
    Files::setHome(otherPhone.path());
    open();
  }
  void openLogin() {
    player.see("Have_Account");
    player.settle();
    press("Have_Account");
  }
  void logIn(const std::string& name, const std::string& password) {
    player.type("Username Field", name);
    player.type("Password Field", password);
    press("Login Button");
  }
  // Instead of starting the first game, to which the first step leads.
  void openFastRegistration() {
    // The first step would otherwise hold its place over the main screen.
    Stage::get().find<TutorialManager>()->TutorialCompleted("0");
    FastRegisterController::Open();
  }
  // A guest becomes "Samira" with a password.
  void chooseName(const std::string& mail = "") {
    openFastRegistration();
    player.settle();
    fillInAccount("Samira");
    if (!mail.empty()) player.type("Email_Optional", mail);
    press("Save");
    press("OK");
  }
  bool atRegistration() const { return player.sees("Play_As_Guest"); }
};

}  // namespace

TEST_F(Start, ANewPlayerIsInAfterOneTapAndStaysSignedIn) {
  signUp();
  const int64_t id = me().id;
  EXPECT_GT(id, 0);
  EXPECT_TRUE(me().guest);
  EXPECT_FALSE(TutorialProgressFile::Passed("0"));
  const std::string events = Files::read(Files::dataFolder() + "/analytics/events.log").value_or("");
  // Analytics has to name the real id from the start; an entry for -1 would mean that it wrote
  // before the player was known.
  EXPECT_NE(events.find("{\"user\":\"" + std::to_string(id) + "\"}"), events.npos);
  EXPECT_EQ(events.find("{\"user\":\"-1\"}"), events.npos);
  EXPECT_EQ(SceneNavigator::navigationStack.size(), 2u);

  restart();
  EXPECT_EQ(me().id, id);
  EXPECT_EQ(SceneNavigator::navigationStack.size(), 2u);
}

TEST_F(Start, WhoComesForAGiftIsGreetedAfterwards) {
  open();
  player.see("Play_As_Guest");
  player.settle();
  player.tap("Play_As_Guest");
  // Stops as soon as the main screen is there, without settling, so that the link arrives before
  // the greeting has opened.
  player.stepUntil([] { return SceneNavigator::IsAtMainScreen(); }, "the main screen");
  DeepLinkManager::onDeepLinkActivated("xeldp://go?voucherscene!FRIENDS");
  player.settle();
  EXPECT_TRUE(player.sees("FRIENDS"));
  EXPECT_FALSE(player.sees("Referral Popup"));
  picture("start/gift");
  leave();
  EXPECT_TRUE(player.sees("Referral Popup"));
}

TEST_F(Start, AGuestWithANameAndPasswordIsFoundAgainOnAnotherPhone) {
  signUp();
  const int64_t id = me().id;
  chooseName("samira@velmora.example");
  EXPECT_FALSE(player.sees("Fast Registration"));
  EXPECT_FALSE(me().guest);

  openOnAnotherPhone();
  openLogin();
  EXPECT_FALSE(player.sees("Login_By_Phone_Number"));
  press("Login Button");
  // Both fields are empty, so both complaints appear in one message, one under the other.
  EXPECT_TRUE(
      player.sees(Localization::GetText("Fill_Username") + "\n" + Localization::GetText("Fill_Password")));
  press("OK");
  logIn("Samira", "wrong password");
  EXPECT_TRUE(player.sees("اسم المستخدم أو كلمة المرور غير صحيحة."));
  press("OK");

  // The password is forgotten: a new one comes by mail.
  press("Forgot_Password");
  player.type("Username_Or_Email", "samira@velmora.example ");  // keyboards add a space to what they complete
  press("Submit Button");
  EXPECT_TRUE(player.sees("Check_Your_Email"));
  press("OK");
  leave();
  const std::string letter = server.lastLetter();
  // The new password is the ten characters after the last space of the letter. The space after the
  // name must not matter, as with the address above.
  logIn("Samira ", letter.substr(letter.find_last_of(' ') + 1, 10));
  seeMainScreen();
  EXPECT_EQ(me().id, id);
  // Step 21 is passed on a phone that has never shown it: whoever logs in to an existing account
  // is spared the steps.
  EXPECT_TRUE(TutorialProgressFile::Passed("21"));
}

TEST_F(Start, WithoutAServerItCanBeTriedAgain) {
  server.loseRequest("/player/register/fast");
  open();
  player.see("Play_As_Guest");
  player.settle();
  press("Play_As_Guest");
  EXPECT_TRUE(player.sees("network error"));
  press("OK");
  player.tap("Play_As_Guest");
  seeMainScreen();

  close();
  server.loseRequest("/player/load");
  open();
  player.see("Retry");
  player.settle();
  // The retry fails as well, and the popup has to come back rather than leave the player with
  // nothing to press.
  server.loseRequest("/player/load");
  player.tap("Retry");
  player.see("Retry");
  player.settle();
  player.back();  // dismissing it tries again as well
  seeMainScreen();

  close();
  server.loseRequest("/player/load");
  open();
  player.step();
  // A popup that is already open must not swallow the offer to retry, which has to follow once
  // this one is closed.
  tell("Error", "Another failure, from before");
  player.settle();
  press("OK");
  player.see("Retry");
  player.settle();
  SceneNavigator::BackTo("MainScene");  // as a late reply may want it
  player.see("Retry");
  player.settle();
  press("Retry");
  seeMainScreen();
}

TEST_F(Start, ARefusedSignInLeadsToTheRegistration) {
  signUp();
  const int64_t id = me().id;
  server.endTokens();
  restart();  // renewed on the way
  EXPECT_EQ(me().id, id);

  // Another device changes the password. The player reads of it while the game runs, and again before the
  // registration: nobody gets a new account unawares.
  chooseName();
  TutorialProgressFile::SetAll(true);
  comeBack();
  PlayerClient tablet(server.settings());
  tablet.accessToken =
      tablet.data("/player/login", {{"username", "Samira"}, {"password", "secret7"}})["access_token"]
          .toText();
  tablet.data(
      "/player/profile/edit",
      {{"current_password", "secret7"}, {"new_password", "secret8"}, {"confirm_new_password", "secret8"}});
  // The phone's access token has ended and, after the change of password, it can't be renewed
  // either, so the next request signs the player out.
  server.endTokens();
  press("Party");
  press("Refresh");
  // The message comes twice: first over the main scene, then before the registration. It is
  // dismissed by the button the first time and by the back key the second, and both ways must lead
  // on.
  for (bool running : {true, false}) {
    player.see("سجل الدخول مرة أخرى.");
    player.settle();
    EXPECT_EQ(Stage::get().sceneName() == SceneNavigator::MainSceneName, running);
    EXPECT_FALSE(atRegistration());
    picture(running ? "start/signed_out" : "start/signed_out_before");
    running ? press("OK") : player.back();
  }
  player.see("Play_As_Guest");
  player.settle();
  player.tap("Play_As_Guest");
  seeMainScreen();
  EXPECT_NE(me().id, id);
}

TEST_F(Start, ANameWhoseReplyWasLostCanBeChosenAgain) {
  signUp();
  openFastRegistration();
  player.settle();
  fillInAccount("نیم‌روز", "راز‌من۷۷");  // with half-spaces
  // The server has saved the name, so the second attempt asks for one that is taken by the
  // player's own account. That must count as success.
  server.loseReply("/player/profile/edit");
  press("Save");
  press("OK");
  press("Save");
  EXPECT_TRUE(player.sees("Edit_User_Profile_Success"));
  press("OK");
  EXPECT_EQ(me().username, "نیم‌روز");
  const int64_t id = me().id;
  openOnAnotherPhone();
  openLogin();
  // The name is typed without its half-space and with a space at the end, and still finds the
  // account. The password is typed exactly as it was chosen.
  logIn("نیمروز ", "راز‌من۷۷");
  seeMainScreen();
  EXPECT_EQ(me().id, id);
}

TEST_F(Start, AnUpdateIsOfferedOrDemanded) {
  std::vector<std::string> opened;
  // Keeps the previous opener to put it back at the end, since the replacement refers to a local
  // list.
  auto opener = std::exchange(Links::opener, [&](const std::string& address) {
    opened.push_back(address);
    return true;
  });
  server.offerUpdate(false);
  open();
  player.see("Play_As_Guest");
  player.settle();
  player.tap("Play_As_Guest");
  player.see("Not_Now");
  player.settle();
  press("Not_Now");
  seeMainScreen();
  EXPECT_TRUE(opened.empty());

  chooseName();
  openOnAnotherPhone();
  openLogin();
  // From here the update is compulsory: there is no way past it, and the main scene is not
  // reached.
  server.offerUpdate(true);
  logIn("Samira", "secret7");
  player.see("Download");
  EXPECT_TRUE(TutorialProgressFile::Passed("0"));  // for the time after the update

  close();
  open();
  // Each press has to open the store once more, so the list holds one address after the first
  // visit and two after the second.
  for (size_t visits = 1; visits <= 2; ++visits) {  // who comes back without it finds the way there again
    player.see("Download");
    player.settle();
    press("Download");
    player.step(2);
    EXPECT_EQ(opened.size(), visits);
  }
  EXPECT_NE(Stage::get().sceneName(), SceneNavigator::MainSceneName);
  Links::opener = opener;
}

TEST_F(Start, ACodeOpensTheAccountOfAPhone) {
  const std::string phone = "05512345678";
  PlayerClient owner(server.settings());
  owner.signUp();
  const std::string path = "/users/" + std::to_string(owner.id) + "/phone_number";
  // The code is the four characters after the last space of the latest letter, so it has to be
  // read anew after another one is sent.
  auto code = [&] { return server.lastLetter().substr(server.lastLetter().find_last_of(' ') + 1, 4); };
  owner.data(path, {{"phone_number", phone}});
  owner.data(path + "/verify", {{"phone_number", phone}, {"otp", code()}});

  open();
  openLogin();
  auto& page = *Stage::get().find<LoginSceneController>();
  page.OnLoginByPhoneClick();  // its button is hidden in this edition
  player.settle();
  // Leaves out the first digit: 10 digits where 11 are needed, which is refused before any code is
  // sent.
  player.type("Phone_Number", phone.substr(1));
  press("Submit Button");
  EXPECT_TRUE(player.sees("يجب أن يتكون رقم الهاتف من 11 رقما."));
  press("OK");
  player.type("Phone Field", phone);
  press("Submit Button");

  // Nobody leaves while the code is on its way.
  leave();
  ASSERT_TRUE(player.sees("Code"));
  // A second more than a minute, after which the code can be asked for again.
  player.step(61);
  press("Send_Again");
  EXPECT_FALSE(player.sees("Change_Number"));

  const std::string right = code();
  // The short code is refused for its form, the other for its value. If the right code happens to
  // be 0000, the wrong one becomes 1111.
  for (const std::string& wrong : {std::string("123"), std::string(right == "0000" ? "1111" : "0000")}) {
    player.type("Code Field", wrong);
    press("Submit Button");
    EXPECT_TRUE(
        player.sees(wrong.size() == 3 ? "OTP_Allowed_Characters" : "الرمز غير صحيح أو انتهت صلاحيته."));
    press("OK");
  }
  player.type("Code Field", right);
  // The server has already accepted the code when the reply gets lost, so the same code has to
  // work for the second press.
  server.loseReply("/player/login");
  press("Submit Button");
  press("OK");
  player.tap("Submit Button");
  seeMainScreen();
  EXPECT_EQ(me().id, owner.id);
  // Going back was blocked while the code was on its way; the block must not outlast the login.
  EXPECT_FALSE(SceneNavigator::IsBackLocked());
}

TEST_F(Start, AGuestConfirmsAPhoneNumber) {
  signUp();
  openFastRegistration();
  auto& popup = *Stage::get().find<FastRegisterController>();
  popup.phoneNumberInput->node().setActive(true);  // this edition doesn't offer it
  popup.submitPhoneNumberBtn->node().setActive(true);
  player.settle();
  press("Phone Button");
  EXPECT_TRUE(player.sees("أدخل رقم هاتفك.\nعدد الأرقام المطلوب: 11"));
  press("OK");
  player.type("Phone_Number", "05512345678");
  press("Phone Button");

  player.step(30);
  EXPECT_FALSE(player.sees("Send_Again"));
  // With the 30 seconds above this makes 61. The button to send again is missing at 30 and there
  // after the minute.
  player.step(31);
  press("Send_Again");
  player.type("رمز من 4 أرقام", "12");
  press("Confirm");
  EXPECT_TRUE(player.sees("عدد الأرقام المطلوب: 4"));
  press("OK");
  // Read after the code was sent again, so this is the latest one.
  player.type("Code Field", server.lastLetter().substr(server.lastLetter().find_last_of(' ') + 1, 4));
  press("Confirm");
  EXPECT_EQ(me().phoneNumber, "05512345678");
  EXPECT_TRUE(player.sees("05512345678"));
}

TEST_F(Start, AnotherEditionOnTheSamePhoneStopsTheStart) {
  // Both are set before the game opens, because the check for another edition is part of the
  // start.
  AppConstants::market = StoreMarket::Bazaar;
  Device::isInstalled = [](const std::string& package) { return package == "co.dorvik.Velmoras"; };
  open();
  player.see("Another_App_Error");
  press("OK");
  // Five more seconds show that the start has really stopped and doesn't go on once the message is
  // closed.
  player.step(5);
  EXPECT_FALSE(atRegistration());
}

TEST_F(Start, TheBackKeyAsksBeforeItLeavesTheGame) {
  signUp();
  player.see("Tutorial0_Text");
  leave();
  EXPECT_FALSE(player.sees("Do_U_Wanna_Exit"));  // the first step comes first

  TutorialProgressFile::SetAll(true);
  restart();
  leave();
  EXPECT_TRUE(player.sees("Do_U_Wanna_Exit"));
  leave();
  EXPECT_FALSE(player.sees("Do_U_Wanna_Exit"));

  int taken = 0;
  // With the default masked, the back key goes to this callback alone: it is called once and the
  // exit question stays away.
  appLink.OnBackCallback = [&taken] { ++taken; };
  appLink.isBackDefaultMasked = true;
  leave();
  EXPECT_EQ(taken, 1);
  EXPECT_FALSE(player.sees("Do_U_Wanna_Exit"));
}

TEST_F(Start, ALongPauseStartsTheGameAnew) {
  signUp();
  const int64_t id = me().id;
  // Returns whether the game has started anew, judged by the main scene no longer being there
  // right after the pause.
  auto pause = [&](double seconds) {
    leaveFor(seconds);
    return Stage::get().sceneName() != SceneNavigator::MainSceneName;
  };
  // The limit lies between 89 and 91 seconds: the shorter pause keeps the scene, the longer one
  // restarts the game.
  EXPECT_FALSE(pause(89));
  // While this count is above zero even 1000 seconds don't restart the game. It has to be taken
  // back by the same amount, or the next pause would not restart it either.
  ++appLink.outlastingScreens;
  EXPECT_FALSE(pause(1000));
  --appLink.outlastingScreens;
  EXPECT_TRUE(pause(91));
  seeMainScreen();
  EXPECT_EQ(me().id, id);

  LinkActivation::begin();
  // The link is handed over before the restart, and must survive it to open the shop once the
  // player is back in.
  EXPECT_TRUE(LinkActivation::handOver("xeldp://go?ui!shop"));
  EXPECT_TRUE(pause(91));
  player.see("ShopController");
  player.settle();
  EXPECT_EQ(TabBar::Find()->GetCurrentType(), MainTab::Shop);
}
