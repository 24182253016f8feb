/*
 * Tests the upper bar with coins, experience and hearts, the lower bar with its tabs, and how both
 * follow the pages. The tests change the local player, the flags or the shown page, let time pass
 * with player.step and read texts, places and badges. The clock is held at a fixed moment, so
 * countdowns can be compared to the second. The last fixture opens pages through SceneNavigator,
 * which decides what the bars show on the way there and back.
 */
#include "config/server_flags.h"
#include "core/clock.h"
#include "core/utils.h"
#include "engine/player.h"
#include "engine/scene_file.h"
#include "engine/stage_fixture.h"
#include "model/clan/clan_badges.h"
#include "model/local_player.h"
#include "ui/bars/navbar.h"
#include "ui/bars/navbar_events.h"
#include "ui/bars/tab_bar.h"
#include "ui/popup_view.h"
#include "ui/scene_navigator.h"

namespace velmora {
namespace {

// The shop as far as the bars know it.
struct ShopStandIn : ShopPage {
  // Tells a shop that was opened again from one that was open already.
  int visits = 0;
  void Setup(bool) override { ++visits; }
  void Purchase(const ShopPackageRow&, RoundedCardScript*) override {}
};

struct BarsTest : StageTest {
  Player player{0.25f};
  LocalPlayer& me = LocalPlayer::GetInstance();
  Node& screen = root;

  BarsTest() {
    screen.setAnchors({0, 0}, {1, 1});
    screen.setSizeDelta({0, 0});
    // The same moment twice, in milliseconds for the clock and in seconds for the server, so the
    // two do not differ.
    Clock::hold(1'700'000'000'000, "Asia/Dubai");
    Utils::SetServerTime(1'700'000'000);
    // Hearts are then counted here without asking a server. The flag is shared, so the destructor
    // turns it on again.
    ServerFlags::sendReloadHeartRequests = false;
    me.level = 12;
    me.currentXp = 120;
    me.maxXp = 300;
    me.coin->amount = 1250;
    me.hearts.amount = 5;
  }
  ~BarsTest() override {
    // Runs after every test of the fixtures below, so an error met on the way fails a test whose
    // own checks all passed.
    EXPECT_EQ(player.errors(), std::vector<std::string>());
    ServerFlags::sendReloadHeartRequests = true;
    SceneNavigator::ClearStack();
    LocalPlayer::ResetInstance();
  }
};

struct NavbarTest : BarsTest {
  // Made after the base class has filled in the player, so the bar has his values from the start.
  Navbar& bar = instantiate("navbar", screen).need<Navbar>();
  ShopStandIn& shop = screen.add("ShopController").add<ShopStandIn>();

  NavbarTest() {
    shop.node().setActive(false);
    bar.shopController = &shop;
    player.step();
  }
  std::string heartTimer() { return bar.heartsTimerStatusText->text(); }
};

TEST_F(NavbarTest, ShowsWhatThePlayerHasOnBothFaces) {
  EXPECT_EQ(bar.coin->text(), "1250");
  EXPECT_EQ(bar.childXp->text(), "120/300");
  // 120 of 300 points fill 0.4 of the bar.
  EXPECT_FLOAT_EQ(bar.progressBar->fill(), 0.4f);
  me.coin->Add(50);
  EXPECT_EQ(bar.coin->text(), "1300");
  // A hidden bar does not follow changes: the text stays at 1300 until the bar is shown again and
  // catches up with the 7 coins.
  bar.Show(UpperBar::None);
  me.coin->SetAmount(7);
  // No maximum must give an empty progress bar, not a division by zero.
  me.maxXp = 0;
  EXPECT_EQ(bar.coin->text(), "1300");
  bar.Show(UpperBar::Main);
  EXPECT_EQ(bar.childCoin->text(), "7");
  EXPECT_EQ(bar.progressBar->fill(), 0);
}

TEST_F(NavbarTest, HeartsGrowBackOneAfterTheOther) {
  const std::string full = Localization::GetText("Heart_Complete");
  EXPECT_EQ(heartTimer(), full);
  // Places the last heart so far back that the next is due in 60 seconds.
  me.hearts.lastHeartRevivedAt = Utils::Now() - ServerFlags::heartReviveDuration + 60;
  me.hearts.SetAmount(3);
  EXPECT_EQ(heartTimer(), "00:00:59");
  me.hearts.SetAmount(3);  // one countdown is enough
  player.step(10.5);
  EXPECT_EQ(heartTimer(), "00:00:49");
  player.step(51);
  EXPECT_EQ(bar.heartsText->text(), "4");
  // 61.5 seconds have passed since the start, 1.5 of them after the heart came back. They count
  // towards the next one, which is why it is not a full hour and a half.
  EXPECT_EQ(heartTimer(), "01:29:58");
  me.hearts.SetAmount(1200);
  EXPECT_EQ(bar.heartsText->text(), "+999");
  EXPECT_EQ(heartTimer(), full);
  // At level 1 the hearts are not shown at all.
  me.level = 1;
  bar.UpdateNavBar();
  EXPECT_FALSE(bar.hearts->active());
}

// Away for a day with one heart missing, whether the client counts by itself or asks the server.
TEST_F(NavbarTest, ALongAbsenceFillsTheHeartsWithoutASpin) {
  // A day is enough for many hearts, but one is missing and the count has to stop at 5.
  me.hearts.lastHeartRevivedAt = Utils::Now() - 86400;
  me.hearts.SetAmount(4);
  player.step(3);
  EXPECT_EQ(bar.heartsText->text(), "5");
}

TEST_F(NavbarTest, CoinsOpenTheShopAndABoosterExplainsItself) {
  player.tap("Xp");
  player.step(0.5);
  EXPECT_EQ(shop.visits, 1);
  EXPECT_TRUE(bar.node().child("NavBarShop")->active());
  player.tap("Coins");  // it is open
  player.step(0.5);
  EXPECT_EQ(shop.visits, 1);
  bar.Show(UpperBar::Main);
  // With a booster running, the same tap that opened the shop opens the guide instead, so the
  // number of visits stays 1.
  me.booster.ID = 2;
  me.booster.UpdateStatus(Utils::UtcNowSeconds() + 3);
  player.tap("Xp");
  player.step(0.5);
  EXPECT_EQ(shop.visits, 1);
  EXPECT_TRUE(bar.boosterGuide->shown());
  EXPECT_EQ(bar.boosterGuideTimer->text(), "00:00:03");
  // Hiding the bar closes the guide, and showing the bar again does not bring it back, though the
  // booster may still run.
  bar.Show(UpperBar::None);
  bar.Show(UpperBar::Main);
  EXPECT_FALSE(bar.boosterGuide->shown());
  player.tap("Xp");
  // Long enough for the booster to end while its guide is open: the id is cleared, the guide
  // closes by itself and the usual icon returns.
  player.step(4);
  EXPECT_FALSE(me.booster.IsActive);
  EXPECT_EQ(me.booster.ID, 0);
  EXPECT_FALSE(bar.boosterGuide->shown());
  EXPECT_TRUE(bar.xpIcon->active());
}

struct TabBarTest : BarsTest {
  TabBar& bar = instantiate("tab_bar", screen).need<TabBar>();
  TabBarTest() {
    screen.add<Canvas>();  // scenes have one of their own
    player.step(0.2);
  }
  // A tab counts as raised when it stands above the line and its label is fully visible. Names are
  // joined, so two raised tabs would show up as one long name.
  std::string raised() {
    std::string all;
    for (auto& button : bar.tabBarButtons)
      if (button->position().y > 0 && button->child(0)->need<Label>().alpha() == 1) all += button->name;
    return all;
  }
};

TEST_F(TabBarTest, RaisesOneTab) {
  EXPECT_EQ(raised(), "Home");
  bar.Show(MainTab::Record);
  EXPECT_THROW(player.tap("Home"), std::runtime_error);  // not while it moves
  // Given while the bar is still on its way to Record; the later call wins and no second tab stays
  // up.
  bar.Show(MainTab::Shop);
  player.step(0.2);
  EXPECT_EQ(raised(), "Shop");
  EXPECT_EQ(bar.GetCurrentType(), MainTab::Shop);
  EXPECT_NO_THROW(player.tap("Home"));
}

// Pages come from these sides.
TEST_F(TabBarTest, HasItsTabsInOneOrderInEveryLanguage) {
  for (const auto language : {Language::Ar, Language::Eng}) {
    Localization::currentLanguage = language;
    const TabBar& shown = instantiate("tab_bar", screen).need<TabBar>();
    // The places must grow strictly from left to right, whichever way the language is read.
    float before = 0;
    for (const auto tab : {MainTab::Party, MainTab::Record, MainTab::Home, MainTab::Clan, MainTab::Shop}) {
      const float place = shown.GetTabButton(tab).screenRect().x;
      EXPECT_GT(place, before);
      before = place;
    }
  }
  // The language is shared by the program and outlives this test.
  Localization::currentLanguage = Language::Ar;
}

TEST_F(TabBarTest, TheClanTabClearsItsMessages) {
  ClanBadges::ClanMessageCount = 3;
  bar.SetClanPlayBadge(true);
  bar.SetClanMessagesBadge(120);
  EXPECT_TRUE(player.sees("+99"));
  // Opening the clan clears the count and its badge, but an invitation to play keeps its own badge
  // until HideClanBadge.
  bar.Clan_OnClick();
  player.step(0.2);
  EXPECT_EQ(*ClanBadges::ClanMessageCount, 0);
  EXPECT_FALSE(bar.clanMessagesBadge->node().active());
  EXPECT_TRUE(bar.clanPlayBadge->node().active());
  bar.SetClanMessagesBadge(1);
  bar.HideClanBadge();
  EXPECT_FALSE(bar.clanMessagesBadge->node().active() || bar.clanPlayBadge->node().active());
}

TEST_F(TabBarTest, TellsOfOffersForAsLongAsTheyLast) {
  const auto signs = [this] {
    player.step();
    return std::pair(bar.saleTag->active(), bar.shopSpecialOfferStateImage->active());
  };
  EXPECT_EQ(signs(), std::pair(false, false));
  me.isSale = true;
  me.specialOfferEnds = Utils::Now() + 60;
  EXPECT_EQ(signs(), std::pair(true, true));
  // At the very second of its end the special offer is over. The sale has no end here and keeps
  // its tag.
  Clock::advance(60);
  EXPECT_EQ(signs(), std::pair(true, false));
}

TEST_F(TabBarTest, SlidesAwayAndBack) {
  // An empty value hides the bar. Showing it at once has to win over the hiding that has just
  // begun, and hiding twice further down must be the same as hiding once.
  bar.Show({});
  bar.Show(MainTab::Home);  // at once
  player.step(0.3);
  EXPECT_TRUE(player.sees("Home"));
  bar.Show({});
  bar.Show({});
  player.step(0.3);
  EXPECT_FALSE(player.sees("Home"));
  // A bar that has slid away can still be found, or nobody could bring it back.
  EXPECT_EQ(TabBar::Find(), &bar);
  bar.Show(MainTab::Home);
  player.step(0.3);
  EXPECT_TRUE(player.sees("Home"));
}

// Both bars over pages that want others, or say nothing.
struct PageBars : BarsTest {
  Node& pages = screen.add("Pages");
  Navbar& upper = instantiate("navbar", screen).need<Navbar>();
  TabBar& lower = instantiate("tab_bar", screen).need<TabBar>();

  PageBars() {
    screen.add<Canvas>();
    pages.setAnchors({0, 0}, {1, 1});
    pages.setSizeDelta({0, 0});
    // The main scene has to be on the stack before the first page is opened over it.
    SceneNavigator::navigationStack.push_front({.sceneName = SceneNavigator::MainSceneName});
    open("Main", Bars{UpperBar::Main, MainTab::Home});
  }
  // Leaving out the bars means that the page says nothing and keeps those of the page before;
  // NoBars asks for none.
  Image& open(const char* name, std::optional<Bars> bars = {}) {
    Node& page = pages.add(name);
    page.setAnchors({0, 0}, {1, 1});
    page.setSizeDelta({0, 0});
    auto& part = page.add<Image>();
    // The page has been added already, so a count of 1 marks the first one as the default view.
    SceneNavigator::OpenSubState(part, {.isDefaultView = pages.childCount() == 1, .bars = bars});
    return part;
  }
  // The faces of the upper bar and the raised tab.
  std::string seen() {
    player.step(0.3);
    std::string all;
    for (const char* face : {"NavBar", "NavBarShop"})
      if (player.sees(face)) all += std::string(face) + " ";
    // The label of Home stands for the whole lower bar: without it the bar is off the screen, and
    // the current tab is not named.
    if (player.sees("Home")) all += lower.GetTabButton(lower.GetCurrentType()).name;
    return all;
  }
};

TEST_F(PageBars, FollowTheWayThereAndBack) {
  EXPECT_EQ(seen(), "NavBar Home");
  open("Shop", ShopBars);
  EXPECT_EQ(seen(), "NavBarShop Shop");
  open("Clan", Bars{.tab = MainTab::Clan});
  EXPECT_EQ(seen(), "Clan");
  Image& chat = open("Chat");
  EXPECT_EQ(seen(), "Clan");
  // Changes an open page. The popup over it keeps the empty bars, and so does the first step back,
  // which closes only the popup; the next steps uncover Clan, Shop and Main in turn.
  SceneNavigator::ChangeBars(chat, NoBars);
  EXPECT_EQ(seen(), "");
  SceneNavigator::OpenClonedPopup<PopupView>(SceneFile::shared("popup"), nullptr)->Setup({.title = "?"});
  EXPECT_EQ(seen(), "");
  for (const char* before : {"", "Clan", "NavBarShop Shop", "NavBar Home"}) {
    SceneNavigator::Back();
    EXPECT_EQ(seen(), before);
  }
}

TEST_F(PageBars, AreThoseOfThePageBelowOnceAPageOnItIsLeft) {
  Node& game = open("Game", NoBars).node();
  EXPECT_EQ(seen(), "");
  auto& shop = game.add("Shop").add<Image>();
  SceneNavigator::OpenSubState(shop, {.bars = ShopBars});
  EXPECT_EQ(seen(), "NavBarShop Shop");
  SceneNavigator::Back();
  // The shop has been left by now, so its wish must not reach the bars of the game below.
  SceneNavigator::ChangeBars(shop, ShopBars);
  EXPECT_EQ(seen(), "");
}

// It leaves with the page before, and never lies over the next one's head.
TEST_F(PageBars, TheUpperOneMovesWithItsPage) {
  const auto edges = [&] { return std::pair{upper.node().screenRect(), pages.child("Game")->screenRect()}; };
  open("Game", NoBars);
  player.step(0.1);
  auto [bar, page] = edges();
  EXPECT_GT(bar.right(), 0);
  // In the middle of the movement the bar's right edge touches the left edge of the incoming page,
  // so the two travel as one, with no gap and no overlap.
  EXPECT_NEAR(bar.right(), page.x, 1);
  // While it is leaving, the bar takes no taps.
  EXPECT_THROW(player.tap("Coins"), std::runtime_error);
  player.step(0.3);
  SceneNavigator::Back();
  player.step(0.1);
  std::tie(bar, page) = edges();
  // On the way back the sides are swapped: the bar follows behind the right edge of the page that
  // leaves.
  EXPECT_NEAR(bar.x, page.right(), 1);
  player.step(0.3);
  EXPECT_EQ(upper.node().screenRect().x, 0);
}

}  // namespace
}  // namespace velmora
