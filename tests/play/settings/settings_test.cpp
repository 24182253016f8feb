/*
 * Plays the settings pages as a player would, once per language, and then checks what the switches
 * there do to sound, chat and the inbox. SettingsPages replaces the function that opens links, so
 * that each address lands in a list which the tests read back and, for pages, fetch from the local
 * server. SettingsEffects flips one switch through the menus and walks back, after which the tests
 * look at the sound sources or at the screen.
 */
#include <utility>

#include "app/main_scene.h"
#include "core/text/text.h"
#include "platform/links.h"
#include "support/customer.h"
#include "support/friends_fixture.h"
#include "ui/deep_link_manager.h"
#include "ui/sound_manager.h"
#include "ui/tutorial_manager.h"

using namespace velmora;

namespace {

std::vector<std::string> opened;  // outside the game, which in tests has no web view

struct SettingsPages : Customer, testing::WithParamInterface<const char*> {
  // Swaps the recorder in and keeps the previous opener, which the destructor puts back. The
  // recorder returns true, as if the address had been opened; a test that needs a failure swaps in
  // an opener that returns false.
  std::function<bool(const std::string&)> opener = std::exchange(
      Links::opener, [](const std::string& address) { return opened.push_back(address), true; });

  // The list outlives each test, so it is emptied before the next one begins.
  SettingsPages() : Customer(GetParam()) { opened.clear(); }
  ~SettingsPages() override { Links::opener = opener; }

  void look(const std::string& name) { picture("settings/" + name + "-" + GetParam()); }
  // A tap leads to a page of the local server in the player's language.
  void leadsToPage(const std::string& entry, const std::string& file) {
    press(entry);
    ASSERT_FALSE(opened.empty()) << entry;
    // Takes the newest address and empties the list in one go, so an old address can't satisfy the
    // check of the next call. For the file faq in Arabic the address has to contain
    // /pages/faq.html?lang=ar.
    const std::string address = std::exchange(opened, {}).back();
    EXPECT_NE(address.find("/pages/" + file + ".html?lang=" + GetParam()), std::string::npos) << address;
    // Fetching the page proves that it exists and has a section in this language, which the
    // address alone doesn't.
    PlayerClient browser(server.settings());
    EXPECT_NE(browser.get(address).find(std::string("<section lang=\"") + GetParam()), std::string::npos);
    press("OK");
  }
};

struct SettingsEffects : Friends {
  void change(const std::string& option) {
    press("Settings");
    press("Game Settings");
    press(option);
    // Game Settings lies one level below Settings, so two steps lead back to where the change
    // began, and the next one can start there.
    for (int page = 0; page < 2; ++page) {
      leave();
    }
  }
  static SoundManager& sounds() { return SoundManager::Instance(); }
};

}  // namespace

TEST_P(SettingsPages, LeadAGuestToSignUpAndEverybodyToAllPages) {
  TutorialManager::ResetTutorial("14");
  press("Settings");
  EXPECT_TRUE(player.sees("Tutorial14_Text"));
  look("guest");
  press("Account");
  EXPECT_FALSE(player.sees("Tutorial14_Text"));
  press("Later");
  // Putting the sign-up off with Later or leaving it must keep this entry in place; only a saved
  // account removes it.
  press("Finish Signing Up");
  look("sign-up");
  press("Later");
  press("Finish Signing Up");
  leave();
  press("Finish Signing Up");
  press("OK");
  fillInAccount("Samira");
  press("Save");
  press("OK");
  EXPECT_FALSE(player.sees("Finish Signing Up"));
  look("member");
  press("Account");
  EXPECT_TRUE(player.sees("Change_Password"));
  leave();

  press("Game Settings");
  look("options");
  EXPECT_FALSE(player.sees("Shake_To_Play"));
  for (const char* option : {"Music", "Sounds", "Messages", "Inbox Events"}) press(option);
  look("options-changed");
  leave();

  press("Gift Code");
  EXPECT_TRUE(player.sees("Use Code"));
  leave();

  press("Report Problem");
  look("problem");
  press("Problem_Purchase");
  // Nothing before this step may have opened a link, so the mail address is the only one in the
  // list.
  ASSERT_EQ(opened.size(), 1u);
  EXPECT_TRUE(opened[0].starts_with("mailto:"));
  EXPECT_NE(opened[0].find("Samira"), std::string::npos) << "the name since a minute ago";
  // Returning false plays a phone without a mail program, on which the address has to be shown in
  // a message. The recorder must be back before the links to pages are tested, since leadsToPage
  // reads its list.
  const auto mail = std::exchange(Links::opener, [](const std::string&) { return false; });
  press("Problem_Other");
  look("no_mail_program");
  std::string told = Localization::GetText("Write_To_Support", {{"$$address", "support@velmora.example"}});
  // The text holds its line breaks as a backslash and an n, while the screen has real ones.
  replaceAll(told, "\\n", "\n");
  EXPECT_TRUE(player.sees(told));
  press("OK");
  Links::opener = mail;
  leave();

  press("Social Media");
  look("channels");
  leadsToPage("Telegram", "telegram");
  leadsToPage("Instagram", "instagram");
  leadsToPage("Facebook", "facebook");
  leadsToPage("Twitter", "twitter");
  DeepLinkManager::onDeepLinkActivated("xeldp://go?voucherscene!WELCOME");  // as on such a page
  player.settle();
  EXPECT_TRUE(player.sees("WELCOME"));
  leave();
  // The gift code page opened on top of the channels, so one step back must show them again.
  EXPECT_TRUE(player.sees("Telegram"));
  leave();

  leadsToPage("FAQ", "faq");
  leadsToPage("Privacy", "privacy");
  press("Social Media");
  DeepLinkManager::onDeepLinkActivated("xeldp://go?ui!friends");
  player.settle();
  EXPECT_TRUE(player.sees("Search Player"));
  press("Home");
  EXPECT_TRUE(player.sees("Samira") && player.sees("New Game"));
}

INSTANTIATE_TEST_SUITE_P(Languages, SettingsPages, testing::Values("ar", "fa", "en"),
                         [](const auto& language) { return language.param; });

TEST_F(SettingsEffects, MusicAndSoundsAreHeardAsThePlayerWants) {
  EXPECT_TRUE(sounds().musicSrc.playing());
  // Each change flips the switch, so the second one for Music, near the end, turns it on again.
  change("Music");
  EXPECT_FALSE(sounds().musicSrc.playing());
  comeBack();
  EXPECT_FALSE(sounds().musicSrc.playing());
  // A click is heard although the music is off: the two switches don't affect each other.
  sounds().AddAudio("click");
  EXPECT_TRUE(sounds().audioSrc.playing());
  change("Sounds");
  comeBack();
  sounds().AddAudio("click");
  EXPECT_FALSE(sounds().audioSrc.playing());
  change("Sounds");
  change("Music");
  sounds().AddAudio("click");
  EXPECT_TRUE(sounds().audioSrc.playing() && sounds().musicSrc.playing());
}

TEST_F(SettingsEffects, OthersThanFriendsAreHeardAsThePlayerWants) {
  // Layla accepts from a client of her own. That makes her an opponent to chat with who isn't a
  // friend, and such players are the ones the option Messages is about.
  me().GameInvite(layla.id, {}, {}, false);
  player.settle();
  layla.data("/game/accept", {{"game_id", text(me().games[0]->id)}});
  auto openChat = [this] {
    Stage::get().find<MainScene>()->UpdateGameList();
    player.settle();
    press("Layla");
    player.step(0.6);  // from then on it listens
    press("Chat");
  };
  auto leaveGame = [this] {
    // One step out of the chat and one out of the game, so that openChat can begin again from the
    // list.
    leave();
    leave();
  };
  constexpr auto kAsks = "User_Sent_Message_Isnt_Your_Friend_You_Want_To_See_Message";
  change("Messages");
  openChat();
  EXPECT_TRUE(player.sees(kAsks));
  leaveGame();
  comeBack();
  openChat();
  EXPECT_TRUE(player.sees(kAsks));
  leaveGame();
  change("Messages");
  openChat();
  EXPECT_TRUE(player.sees("Start_Chatting"));
}

TEST_F(SettingsEffects, TheInboxOpensOrLightsItsBadgeAsThePlayerWants) {
  constexpr const char *kWantsAGame = "Do_You_Want_To_Accept_Challenge",
                       *kWantsFriendship = "Do_You_Want_Accept_Friend_Request";
  change("Inbox Events");
  comeBack();
  invites(layla);
  // With the option off, the invitation may only light the badge; the question about the challenge
  // must not come up.
  hear("Unread");
  player.settle();
  EXPECT_FALSE(player.sees(kWantsAGame));
  change("Inbox Events");
  EXPECT_FALSE(player.sees("Unread"));
  player.step(0.2);  // it listens again
  // With the option on again, a request opens its question by itself, without a tap on the inbox.
  layla.data("/player/newfriend", toMe());
  hear(kWantsFriendship);
}
