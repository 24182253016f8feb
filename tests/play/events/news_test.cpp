/*
 * Plays through the news inbox: a card, an event of a night and one of a week, from their
 * announcement until they are over. The fixture catches addresses meant for the system's browser
 * in one shared list, which a test empties as it checks them, so that one tap can be told from the
 * next. Time is moved by hand, and the server's log shows which reports have arrived. The first
 * test runs once for each of three languages.
 */
#include <utility>

#include "platform/links.h"
#include "support/customer.h"

using namespace velmora;

namespace {

constexpr int64_t kHour = 3600, kDay = 24 * kHour;

std::vector<std::string> opened;  // in the system's browser, since tests have no web view

struct News : Customer {
  // Puts the catching function in place and keeps the former one for the destructor. The comma
  // expression returns true, so the game takes the address as opened.
  std::function<bool(const std::string&)> opener = std::exchange(
      Links::opener, [](const std::string& address) { return opened.push_back(address), true; });

  explicit News(const std::string& language = "ar") : Customer(language) { opened.clear(); }
  ~News() override { Links::opener = opener; }

  void SetUp() override {
    waitForNews();
    Customer::SetUp();
  }
  // Counts the places in the log where the path is followed by ": ok". Moving on by one character
  // after a match keeps the search from finding the same place again.
  int told(const std::string& path) const {  // to the server
    int times = 0;
    const std::string log = server.log();
    for (size_t at = 0; (at = log.find(path + ": ok", at)) != log.npos; ++at) ++times;
    return times;
  }
  std::string night() const { return me().specialEvent->title; }
  std::string week() const { return me().voriPass->title; }
  void pressHidden(const std::string& what) {
    player.scrollTo(what);
    press(what);
  }
};

struct NewsIn3 : News, testing::WithParamInterface<const char*> {
  NewsIn3() : News(GetParam()) {}
  void look(const std::string& name) { picture("news/" + name + "-" + GetParam()); }
  // A tap leads to that page of the local server, in the player's language and back into the game.
  void leadsToPage(const std::string& button, const std::string& file) {
    pressHidden(button);
    ASSERT_EQ(opened.size(), 1u) << button;
    // Taking the address out leaves the list empty, so the next call can again expect exactly one
    // entry, and a tap that opens nothing shows up as an empty list.
    const std::string address = std::exchange(opened, {}).back(), language = GetParam();
    EXPECT_NE(address.find("/pages/" + language + "/" + file + ".html?player_id=" + std::to_string(me().id)),
              std::string::npos)
        << address;
    // Fetches the address with a client of its own, to prove that the page exists in this language
    // and holds a link back into the game.
    PlayerClient browser(server.settings());
    const std::string page = browser.get(address);
    EXPECT_NE(page.find("<section lang=\"" + language), std::string::npos) << address;
    EXPECT_NE(page.find("href=\"xeldp://go?ui!"), std::string::npos) << address;
    press("OK");
  }
};

}  // namespace

TEST_P(NewsIn3, ComesRoundAndGoesByItself) {
  look("card");
  ASSERT_TRUE(player.sees("Card Title"));  // the inbox has opened by itself
  look("card");
  leadsToPage("Follow Card", "news");
  leave();

  look("announced");
  for (const std::string& title : {night(), week()}) {
    pressHidden(title);
    EXPECT_TRUE(player.sees("Attention")) << title;
    look(title == night() ? "wait" : "wait-pass");
    press("OK");
  }
  EXPECT_TRUE(opened.empty());

  // After 26 hours both events run and lead to pages. The next 4 hours, 30 in all, end the night's
  // event but not the week's, and 7 more days end that too.
  pass(26 * kHour);
  player.step(2);
  look("running");
  leadsToPage(night(), "riddle_night");
  leadsToPage(week(), "quiz_week");

  // The title has to be copied now: night() reads it through specialEvent, which is empty once the
  // event is over.
  const std::string over = night();
  pass(4 * kHour);
  player.step(2);
  EXPECT_FALSE(me().specialEvent || player.sees(over));
  press("Inbox");  // the card's link has nothing to lead to
  EXPECT_TRUE(player.sees("there_is_no_event"));
  press("OK");

  pass(7 * kDay);
  player.step(2);
  EXPECT_FALSE(me().voriPass);
  look("over");
}

INSTANTIATE_TEST_SUITE_P(Languages, NewsIn3, testing::Values("ar", "fa", "en"),
                         [](const auto& language) { return language.param; });

TEST_F(News, CanBeClosedWhenItIsOver) {
  ASSERT_TRUE(player.sees("Card Title"));
  pass(2 * kDay);
  player.settle();
  EXPECT_TRUE(player.sees("No_Events"));
  press("Close");
  EXPECT_FALSE(player.sees("No_Events"));
}

TEST_F(News, IsReportedSeenOnceAndEachTap) {
  EXPECT_EQ(told("/news/seen"), 1);
  for (int tap = 0; tap < 2; ++tap) {
    press("Follow Card");
    press("OK");
  }
  EXPECT_EQ(told("/news/click"), 2);
  restart();
  EXPECT_FALSE(player.sees("Card Title"));
  press("Inbox");
  EXPECT_TRUE(player.sees("Card Title"));
  player.step(10);
  player.settle();
  EXPECT_EQ(told("/news/seen"), 1);

  // In another language.
  settings = home / "persian.json";
  // The server's settings are saved under the new path with only the language changed, so the
  // restarted game is the same player's on the same server.
  Settings::save(settings, Json::parse(Files::read(server.settings()).value())->set("language", "fa"));
  restart();
  press("Inbox");
  EXPECT_TRUE(player.sees("امشب شب معماست!"));

  // Somebody else. The server doesn't hear of it at first.
  close();
  server.refuse("/news/seen");
  const TemporaryFolder otherDevice;
  Files::setHome(otherDevice.path());
  Customer::SetUp();
  EXPECT_TRUE(player.sees("Card Title"));
  server.refuse("");
  // The refused report must be sent again by itself once time has passed. The count of 2 is the
  // first player's report and this one's.
  Clock::advance(600);
  player.waitFor([this] { return told("/news/seen") == 2; }, "the second report");
  // The folder of the other device is removed at the end of this body, so the game that uses it is
  // closed first.
  close();
}
