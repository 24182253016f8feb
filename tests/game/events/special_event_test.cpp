/*
 * Checks how announced events count down on the main screen, open their web page and vanish, where
 * links of cards lead, and how long saved cards are kept. The fixture replaces the global
 * `Links::opener` with one that records addresses, and restores it at the end. Events are put into
 * the player's model first; then the screen is opened, or refreshed with `UpdateView`, and `pass`
 * moves the time on.
 */
#include "features/events/deep_link.h"
#include "features/events/marketing_event_model.h"
#include "platform/links.h"
#include "support/main_fixture.h"
#include "ui/deep_link_manager.h"

namespace velmora {
namespace {

constexpr int64_t kHour = 3600;

struct Announced : MainScreen {
  // Initialised before the constructor's body replaces the global opener, so it holds the one that
  // the destructor must put back. Otherwise the global would keep a lambda pointing to a destroyed
  // fixture.
  const decltype(Links::opener) opener = Links::opener;
  std::vector<std::string> opened;  // in the system's browser

  Announced() {
    Links::opener = [this](const std::string& address) {
      // What follows "&cachebust" is cut off so that addresses can be compared as a whole. If it
      // is absent, `find` gives npos and the address stays complete.
      opened.push_back(address.substr(0, address.find("&cachebust")));
      return true;
    };
  }
  ~Announced() override { Links::opener = opener; }

  // From a server whose pictures never come.
  static Json announcement(const char* title, int64_t start, int64_t end) {
    // Start and end are given in seconds from now, so a start of 0 means an event that is already
    // running.
    Json event = Json::object({{"id", 1},
                               {"title", title},
                               {"starting_time", now + start},
                               {"ending_time", now + end},
                               {"web_url", "https://localhost:1/event.html?player_id=7&a=b"}});
    for (const char* picture : {"bkg_url", "frg_url", "icon_url", "icon_bkg_url"})
      event.set(picture, std::string("https://localhost:1/") + picture + ".png");
    return event;
  }
  void announceBoth(int64_t start, int64_t end) {
    me.specialEvent.emplace(announcement("Riddles", start, end));
    me.voriPass.emplace(announcement("Week", start, end)
                            .set("min_level", 1)
                            .set("created_at", now)
                            .set("updated_at", now)
                            .set("no_cache", false));
  }
  // The clock jumps first; the 1.1 seconds after it leave time for anything on the screen that is
  // updated once a second.
  void pass(double seconds) {
    Clock::advance(seconds);
    player.step(1.1);
  }
  void press(const char* what) {
    player.tap(what);
    player.step(0.5);
  }
};

TEST_F(Announced, CountsDownToStartAndEndWithoutItsPictures) {
  announceBoth(2 * kHour, 5 * kHour);
  open();
  for (const char* title : {"Riddles", "Week"}) {
    player.scrollTo(title);
    press(title);
    EXPECT_TRUE(player.sees("Attention")) << title;
    press("OK");
  }
  // Before the start, a tap explains itself in a popup and must not have opened an address.
  EXPECT_EQ(opened, std::vector<std::string>());
  EXPECT_FALSE(Stage::get().find<MainScene>()->unlimitedGameButton->live());
  EXPECT_TRUE(Stage::get().find<MainScene>()->miniUnlimitedGameButton->live());
  // Nine hours outlast the events, which end after five, so the large button is checked at the end
  // while unlimited games still run.
  me.unlimitedGames.expiresAt = now + 9 * kHour;
  Stage::get().find<MainScene>()->UpdateView();
  player.step();
  picture("announced-without-pictures");

  pass(2 * kHour);
  for (const char* title : {"Riddles", "Week"}) {
    player.scrollTo(title);
    press(title);
    press("OK");  // after the browser
  }
  // One address for each of the two events: the taps before the start have added nothing.
  EXPECT_EQ(opened, std::vector<std::string>(2, "https://localhost:1/event.html?player_id=7&a=b"));

  // Two hours and three make five, the very end of both events. They must leave the model as well
  // as the screen, and the large button returns in place of the small one.
  pass(3 * kHour);
  EXPECT_FALSE(me.specialEvent || me.voriPass);
  EXPECT_FALSE(player.sees("Riddles") || player.sees("Week"));
  EXPECT_TRUE(Stage::get().find<MainScene>()->unlimitedGameButton->live());
}

TEST_F(Announced, IsGoneWhenItEndedWhileThePlayerWasElsewhere) {
  announceBoth(0, kHour);
  Node& main = open().node();
  // The event ends while the main screen is inactive. Its removal has to show within the tenth of
  // a second after the screen is back.
  main.setActive(false);
  pass(kHour);
  main.setActive(true);
  player.step(0.1);
  EXPECT_FALSE(me.specialEvent || me.voriPass);
  EXPECT_FALSE(player.sees("Riddles"));
  EXPECT_TRUE(Stage::get().find<MainScene>()->unlimitedGameButton->live());
}

// A small button takes the place of the one that counted down, and it ends there.
TEST_F(Announced, OffersUnlimitedGamesAgainWhenTheyEndedDuringAPass) {
  me.unlimitedGames.expiresAt = now + kHour / 2;
  MainScene& main = open();
  const Label& title = *main.unlimitedGameButton->mainTitle;
  const std::string offer = Localization::GetText("Unlimited_Game");
  EXPECT_NE(title.text(), offer);
  announceBoth(0, kHour);
  main.UpdateView();
  // The first half hour ends the unlimited games while the event still runs, the second ends the
  // event. The large button then comes back and must show the offer, not the text left from its
  // countdown.
  pass(kHour / 2);
  pass(kHour / 2);
  EXPECT_TRUE(main.unlimitedGameButton->live());
  EXPECT_EQ(title.text(), offer);
}

TEST_F(Announced, SaysHowLongUnlimitedGamesAreOfferedWhileSomebodyWaits) {
  const Label& time = *open().unlimitedGameButton->subTitle;
  const std::string before = time.text();
  pass(120);
  EXPECT_NE(time.text(), before);
}

TEST_F(Announced, LinksOfCardsLeadIntoTheGameOrToAWebPageOnly) {
  std::string reached;
  auto& page = Stage::get().root().add("page").add<Image>();
  DeepLinkManager::AddUI("shop", {&page, [&reached](Image&) { reached = "shop"; }});
  DeepLinkManager::AddOrder(
      "voucherscene", {&page, [&reached](Image&, const std::string& code) { reached = "gift " + code; }});
  Links::opener = [&reached](const std::string& address) {
    reached = address.substr(0, address.find("&app_version"));
    return true;
  };
  struct Case {
    const char *link, *reached;
  };
  const auto follow = [&](std::initializer_list<Case> cases) {
    for (const auto& [link, expected] : cases) {
      reached.clear();
      DeepLink::StartLinking(link);
      EXPECT_EQ(reached, expected) << link;
    }
  };
  // The name of a scene may follow "scene_name" after a dot or an equals sign. The cases below
  // also show that capitals and a prefix don't matter: "a.ShopScene" leads where "shopscene" does.
  const char* special = "goto?scene_name.specialeventscene&special_url=https://localhost:1/a.html";
  follow({{special, ""}});  // there is no special event
  announceBoth(0, kHour);
  // The special address is opened only while there is a special event, and gets the player's id
  // added: "a.html" becomes "a.html?player_id=7", the rest being cut off by the opener above. An
  // empty expectation means that neither a target nor the opener was called, as for addresses that
  // are not web addresses and for scenes nobody has registered.
  follow({{special, "https://localhost:1/a.html?player_id=7"},
          {"goto?scene_name.specialeventscene&special_url=file:///etc/passwd", ""},
          {"goto?scene_name.specialeventscene", ""},
          {"goto?scene_name.shopscene", "shop"},
          {"app://goto?x=1&scene_name=a.ShopScene", "shop"},
          {"goto?scene_name.voucherscene&code=ABC", "gift ABC"},
          {"goto?scene_name.voucherscene", "gift "},
          {"goto?scene_name.shopscene&code", ""},
          {"goto?scene_name.mainscene", ""},
          {"goto", ""},
          {"https://other.example/shopscene", "https://other.example/shopscene"},
          {"file:///etc/passwd", ""},
          {"-e /bin/sh", ""},
          {"/bin/sh", ""}});
}

TEST_F(Announced, CardsAreKeptForTheirPlayerUntilTheyExpire) {
  // Returns the card so that a test can change it and save it once more. A negative `lasts` makes
  // a card that has expired already.
  const auto store = [](int id, int64_t lasts) {
    auto card = std::make_shared<MarketingEventModel>();
    card->ParseEvent(Json::object({{"id", id}, {"title", std::to_string(id)}, {"expired_at", now + lasts}}));
    card->SaveEvent();
    return card;
  };
  const auto stored = [] {
    std::string titles;
    for (const auto& card : MarketingEventModel::LoadSavedEvents())
      titles += card->title + (card->isEventSeen ? "seen " : " ");
    return titles;
  };
  store(1, kHour);
  const auto second = store(2, 2 * kHour);
  store(3, -1);
  store(1, kHour);
  // Saving card 1 again replaces it and moves it to the end instead of adding a second one. Card 3
  // expired a second ago and is left out.
  EXPECT_EQ(stored(), "2 1 ");
  second->isEventSeen = true;
  second->SaveEvent();
  EXPECT_EQ(stored(), "1 2seen ");
  // The limit itself still counts: a card is kept in the second in which it expires and is gone
  // one second later.
  Clock::advance(kHour);
  EXPECT_EQ(stored(), "1 2seen ");
  Clock::advance(1);
  EXPECT_EQ(stored(), "2seen ");
  // Cards are stored by player, so another id finds none of them.
  me.id = 8;
  EXPECT_EQ(stored(), "");
  EXPECT_THROW(MarketingEventModel().ParseEvent(Json::object({{"id", 1}})), JsonError);
}

}  // namespace
}  // namespace velmora
