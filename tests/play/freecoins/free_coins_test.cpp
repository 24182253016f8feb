/*
 * Earns coins on the page made for it, by watched videos, a friend's code and the ways to other
 * pages, and then meets the greeting that offers a new guest the same code. A second client plays
 * the friend, whose coins show that both sides are paid. Much of it is about payment when a
 * request or its reply is lost: the game must ask again without paying twice or demanding another
 * video. Everything runs in three languages.
 */
#include "config/app_constants.h"
#include "engine/preferences.h"
#include "features/freecoins/ads/ads_manager.h"
#include "platform/links.h"
#include "support/customer.h"
#include "ui/deep_link_manager.h"
#include "ui/guide_view.h"

using namespace velmora;

namespace {

struct FreeCoins : Customer, testing::WithParamInterface<const char*> {
  PlayerClient friend_{server.settings(), GetParam()};
  std::string code;

  // The friend signs up while the fixture is built, so the code is known before the game itself is
  // set up.
  FreeCoins() : Customer(GetParam()) {
    friend_.signUp();
    code = friend_.load()["player"]["invitation_code"].toText();
  }
  void TearDown() override { AdNetwork::script = {}; }

  // Leads back to the page for free coins, since the tests go on from there after each restart.
  void restart() override {
    Customer::restart();
    press("Free Coins");
  }
  // Waits for the prize, or only until the advert is there when it is to be closed early. The two
  // minutes away pass with the advert still open, and it has to survive them.
  void watch(bool toTheEnd = true) {
    player.tap("Watch Video");
    player.see(toTheEnd ? "Advert_Prize_Earned" : "AdCard");
    leaveFor(120);  // where the advert's link leads
    press("Close");
  }
  void enter(const std::string& text) {
    player.type("Code", text);
    press("Submit Code");
  }
  void reads(std::string_view message) {
    EXPECT_TRUE(player.sees(message)) << message;
    press("OK");
  }
  // The step after moving the clock gives the page a chance to notice that the waiting is over.
  void letPass(double seconds) {
    pass(seconds);
    player.step(1);
  }
  void look(const std::string& name) { picture(std::string("free_coins/") + GetParam() + "_" + name); }
  int friendsCoins() { return friend_.load()["player"]["coin"].toInt(); }
};

}  // namespace

TEST_P(FreeCoins, AWatchedVideoPaysOnceWhateverGoesWrong) {
  const int before = coins();
  player.step(1);
  look("page");
  watch(false);
  reads("Video_Ad_Skipped");
  server.refuse("/advertise/coin", "ليس الآن");
  watch();
  reads("ليس الآن");
  server.refuse("");
  EXPECT_EQ(coins(), before);
  // The refused prize is still owed, so this press collects it without another advert. That makes
  // the first 30 coins.
  press("Watch Video");  // and no other video
  look("paid");
  press("OK");
  EXPECT_EQ(coins(), before + 30);
  look("waiting");
  press("Next Video");
  reads("Cant_Watch_Ad_Immediately");
  leave();
  EXPECT_TRUE(player.sees(std::to_string(before + 30))) << "the main screen";
  press("Free Coins");
  EXPECT_TRUE(player.sees("Next Video"));

  // The server never hears of the next one, and then the game is closed.
  letPass(600);
  EXPECT_FALSE(player.sees("Next Video"));
  // Here the server never learns of the watched video. The claim has to outlast the restart, after
  // which one press collects it, for 60 coins in all.
  server.loseRequest("/advertise/coin");
  watch();
  reads("network error");
  restart();
  EXPECT_EQ(coins(), before + 30);
  press("Watch Video");
  press("OK");
  EXPECT_EQ(coins(), before + 60);

  // The next two are paid for, but nobody has told the game, which opens again at once, or later.
  for (const int pause : {0, 600}) {
    // The server pays in both rounds though the game sees an error, so 60 + 2 * 30 = 120. After
    // the restart the waiting still runs with a pause of 0 and is over with 600.
    letPass(600);
    server.loseReply("/advertise/coin");
    watch();
    reads("network error");
    pass(pause);
    restart();
    EXPECT_EQ(player.sees("Next Video"), !pause);
    letPass(600);
    // An advert must really appear here. If the game still held the old claim, the press would ask
    // for that prize again instead.
    watch(false);
    reads("Video_Ad_Skipped");
  }
  EXPECT_EQ(coins(), before + 120);
}

TEST_P(FreeCoins, AFriendsCodePaysBothOnce) {
  const int mine = coins(), theirs = friendsCoins();
  press("Friend's Code");
  look("code");
  press("Submit Code");
  reads("Fill_Invite_Code");
  // The player's own code is no friend's, and the second text has signs that would upset a
  // careless request. Both have to be answered with a message.
  for (const std::string& wrong : {me().invitationCode, std::string("دوستم (Sara‌&Ali) [2026]")}) {
    enter(wrong);
    look("refused");
    press("OK");
  }
  server.loseReply("/player/invitation/accept");
  // The space in front, as copying easily leaves it, must not matter. The server accepts the code
  // but its reply is lost, so the second press has to end well and still bring 100 coins, not 200.
  enter(" " + code);
  reads("network error");
  press("Submit Code");
  EXPECT_EQ(coins(), mine + 100) << "before anything is tapped";
  look("accepted");
  leave();
  EXPECT_TRUE(player.sees("Watch Video"));
  EXPECT_FALSE(player.sees("Friend's Code"));
  leave();
  EXPECT_TRUE(player.sees(std::to_string(mine + 100)));
  EXPECT_EQ(friendsCoins(), theirs + 100);
  restart();
  EXPECT_FALSE(player.sees("Friend's Code"));
}

TEST_P(FreeCoins, AFriendsCodeLeavesThePageOpenToWhichALinkHasLedMeanwhile) {
  press("Friend's Code");
  // Holds the reply back, so that the link opens the settings while the code is still being
  // checked. Closing the message that comes late must not close the settings too.
  askSlowly("/player/invitation/accept", [this] {
    player.type("Code", code);
    player.tap("Submit Code");
  });
  DeepLinkManager::onDeepLinkActivated("xeldp://go?ui!settings");
  player.settle();
  press("OK");
  EXPECT_TRUE(player.sees("Settings Page"));
}

TEST_P(FreeCoins, InvitationsCarryTheCodeWhole) {
  // "&" and "#" would cut the message short if they stood bare in an address. They have to arrive
  // as %26 and %23.
  me().username = "Sara&Ali#1";
  press("Invite Friends");
  look("invite");
  EXPECT_TRUE(player.sees(me().invitationCode));
  std::string opened;
  // What the opener reports. With false, as on a device without mail or messages, the game has to
  // offer the share sheet instead.
  bool written = true;
  const auto opener = std::exchange(Links::opener, [&](const std::string& address) {
    opened = address;
    return written;
  });
  for (const auto& [button, begin] :
       {std::pair("Invite by Email", "mailto:?subject="), {"Invite by Sms", "sms:?body="}}) {
    press(button);
    EXPECT_TRUE(opened.starts_with(begin)) << opened;
    EXPECT_NE(opened.find("Sara%26Ali%231"), std::string::npos) << opened;
    EXPECT_NE(opened.find(me().invitationCode), std::string::npos) << opened;
    EXPECT_FALSE(player.sees("ShareSheet"));
    written = false;  // without a program for it
    press(button);
    look("invite_without_program");
    EXPECT_TRUE(player.sees("ShareSheet"));
    leave();
    written = true;
  }
  // Put back before the function ends, since the replacement refers to the two local variables
  // above.
  Links::opener = opener;
  press("Share Invitation");
  EXPECT_TRUE(player.sees("ShareSheet"));
  leave();
  leave();
  EXPECT_TRUE(player.sees("Watch Video"));
}

TEST_P(FreeCoins, LeadToEveryOtherWay) {
  Preferences::setInt("QFAgreement", 1);  // the rules for questions have been read
  for (const char* entry : {"Submit Question", "Review Questions"}) {
    press(entry);
    EXPECT_TRUE(player.sees("Question Categories")) << entry;
    leave();
    EXPECT_TRUE(player.sees("Watch Video")) << entry;
  }
  // A guest without a full account is first asked to complete it. Once it is saved, both entries
  // lead straight to the account, which shows the new name.
  press("Confirm Email");
  EXPECT_TRUE(player.sees("You_Should_Complete_You_Sign_Up"));
  press("Later");
  press("Confirm Phone");
  press("OK");
  fillInAccount("Samira");
  press("Save");
  press("OK");
  for (const char* entry : {"Confirm Email", "Confirm Phone"}) {
    press(entry);
    EXPECT_TRUE(player.sees("Samira")) << entry;
    leave();
    EXPECT_TRUE(player.sees("Watch Video")) << entry;
  }
}

INSTANTIATE_TEST_SUITE_P(Languages, FreeCoins, testing::Values("ar", "fa", "en"),
                         [](const auto& language) { return language.param; });

namespace {

// Starts from the very first screen, unlike the tests above, because the greeting belongs to a
// guest who has just come in.
struct Greeting : Game, testing::WithParamInterface<const char*> {
  Greeting() : Game(GetParam()) {}
  void SetUp() override {
    open();
    player.see("Play_As_Guest");
    player.settle();
    player.tap("Play_As_Guest");
    player.see("Referral Popup");
    player.settle();
  }
  // The first steps are explained by this view, which must stay away as long as the greeting is
  // open.
  bool explains() const { return Stage::get().find<GuideView>(); }
};

}  // namespace

TEST_P(Greeting, ANewGuestCanNameAFriendBeforeTheFirstSteps) {
  PlayerClient friend_(server.settings(), GetParam());
  friend_.signUp();
  // Read before the code is sent, so the upper bar can be compared with exactly 100 more.
  const int before = me().coin->amount;
  picture(std::string("free_coins/") + GetParam() + "_greeting");
  EXPECT_TRUE(player.sees("100"));
  EXPECT_FALSE(explains());
  player.type("Code", friend_.load()["player"]["invitation_code"].toText());
  press("Submit Code");
  player.back();  // closes what says so, and the greeting with it
  player.settle();
  EXPECT_FALSE(player.sees("Referral Popup"));
  EXPECT_TRUE(player.sees(std::to_string(before + 100))) << "the upper bar";
  EXPECT_TRUE(explains());
}

TEST_P(Greeting, ComesOnce) {
  // The greeting has to be there still after ten minutes, or the press that closes it would find
  // nothing.
  leaveFor(600);  // for a friend's message with the code
  player.settle();
  press("Close");
  EXPECT_TRUE(explains());
  // The second start finds a known player, so it leads to the main screen without the greeting.
  close();
  open();
  player.see("New Game");
  player.settle();
  EXPECT_FALSE(player.sees("Referral Popup"));
}

INSTANTIATE_TEST_SUITE_P(Languages, Greeting, testing::Values("ar", "fa", "en"),
                         [](const auto& language) { return language.param; });
