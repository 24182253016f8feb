/*
 * Checks how a player gets into tournaments, is offered a game by a shake, and is led to the shop
 * when coins are lacking. Level, coins and games are set in the model, and an open screen has to
 * be told to look again. Pages that the tests don't examine closely are replaced by simple ones: a
 * plain popup for the tournament, a counting page for the shop. The tests move by taps and the
 * back key, and let the game settle after each step.
 */
#include "app/application_manager.h"
#include "app/main_screen.h"
#include "config/app_constants.h"
#include "config/server_flags.h"
#include "engine/controls/input.h"
#include "engine/describe.h"
#include "engine/preferences.h"
#include "engine/resources.h"
#include "support/main_fixture.h"
#include "ui/bars/tab_bar.h"
#include "ui/pages.h"
#include "ui/popup_view.h"
#include "ui/shop_page.h"
#include "ui/theme_colors.h"

namespace velmora {
namespace {

// Other ways into a game than the green button.
struct Entries : MainScreen {
  Entries() {
    ApplicationManager::Instance();  // takes the back key
    // A rating that was just asked for and no data pending, so that no such request comes between
    // the popups here.
    AppConstants::rateUsLastShown = now;
    AppConstants::rateUsDataPending = false;
    Pages::Registered<PopupView>(Page::Tournament, "popup", [](PopupView& popup) {
      popup.Setup({.title = "Ready?", .buttons = {"OK"}});
    });
  }

  // Leaves again with the back key, so that it can be called several times from the main screen.
  void tapAndSee(const char* what) {
    player.tap("Star League");
    player.settle();
    EXPECT_TRUE(player.sees(what)) << what;
    player.back();
    player.settle();
  }
};

TEST_F(Entries, TournamentsOpenAtTheirLevel) {
  // One level short: the entry has another green, and a tap explains the awards instead of opening
  // the tournament.
  me.level = ServerFlags::tournamentRequiredLevel - 1;
  MainScene& scene = open();
  // Taken once and looked at again after the level has changed, so the same image must have
  // changed its colour.
  const auto& ground = player.find("Star League").need<Image>();
  EXPECT_EQ(ground.color(), ThemeColors::GetGreen(5));
  picture("league-locked");
  player.tap("Star League");
  player.settle();
  picture("league-explained");
  EXPECT_TRUE(player.sees("Many_awards"));
  player.tap("OK");
  player.settle();

  // Exactly the required level is enough.
  ++me.level;
  scene.mainScreenState->OpenSearchAndNewGame();  // the look follows when the player is back
  player.settle();
  player.back();
  player.settle();
  EXPECT_EQ(ground.color(), ThemeColors::GetGreen(1));
  tapAndSee("Ready?");

  // With six games waiting, the player is told in Arabic to play those first, and the tournament
  // does not open. The count in the text must be that of the games.
  for (int i = 0; i < 6; ++i) add(GameState::CAN_PLAY_FIRST, "أحمد");
  scene.UpdateGameList();
  tapAndSee("لديك 6 مباريات بانتظارك. العبها أولا.");
}

TEST_F(Entries, AShakeOffersAGame) {
  open();
  auto shake = [&] {
    Input::key(Key::Shake);
    player.settle();
    return player.sees("Game_Shaking");
  };
  EXPECT_TRUE(shake());
  picture("shake");
  EXPECT_TRUE(player.sees("Star_League"));
  player.tap("Random_Opponent");
  player.settle();
  EXPECT_TRUE(player.sees("Play_Friend"));
  player.back();
  player.settle();

  // After the change the test goes to the new game page and back, so the shake comes on a main
  // screen that the player has just returned to.
  Preferences::setText("shakeStatus", "off");
  player.tap("New Game");
  player.settle();
  player.back();
  player.settle();
  EXPECT_FALSE(shake());
}

TEST_F(Entries, SomePagesTakeNoShake) {
  Node& pages = *open().mainScreenState->parent;
  struct Case {
    const char* page;
    bool isTab, takesShake;
  };
  // It depends on the page and on how it was opened: the statistics take a shake as a sub-page but
  // not as a tab, while the shop takes one as a tab.
  const Case cases[] = {{"statistics", false, true},
                        {"statistics", true, false},
                        {"shop", true, true},
                        {"lucky_wheel", false, false},
                        {"question_form", false, false}};
  for (const auto& [name, isTab, takesShake] : cases) {
    // The first component of the template is taken as the page that the navigator opens.
    Component& page = *instantiate(name, pages).components().front();
    isTab ? SceneNavigator::OpenJumpedState(page) : SceneNavigator::OpenSubState(page);
    player.step(0.5);
    EXPECT_EQ(SceneNavigator::IsShakeAllowed(), takesShake) << name;
    page.node().destroy();
  }
}

struct Shop : ShopPage {
  // Static because the instance is created from the template; the test never holds it. It is reset
  // before use.
  static inline int visits = 0;
  // Replaces the real setup and purchase, so that opening the shop only counts the visit.
  void Setup(bool) override { ++visits; }
  void Purchase(const ShopPackageRow&, RoundedCardScript*) override {}
};
const Registered<Shop> shopType("ShopStandIn");

TEST_F(Entries, WhoeverLacksCoinsIsLedToTheShop) {
  Files::write(home / "templates/shop_stand_in.xml",
               "<node name='Shop Page' anchor='stretch' size='0 0'><Image "
               "picture='ui/background'/><ShopStandIn/></node>");
  Resources::setFolders({SOURCE_DIR "/assets", BUILD_DIR "/assets", home.path()});
  Pages::Registered<Shop>(Page::Shop, "shop_stand_in", [](Shop& shop) { shop.Setup(false); });
  Shop::visits = 0;
  me.coin->amount = 10;
  // The limit of active games is reached, so a further game has to be bought, and ten coins are
  // too few for that as well as for unlimited games.
  for (int i = 0; i < AppConstants::activeGameLimit; ++i) add(GameState::WAITING_FOR_OPPONENT_PLAYER, "أحمد");
  open();
  // Expects the question about the missing coins to be open. Agreeing must show the shop and make
  // it the current tab.
  auto goToShop = [&] {
    EXPECT_TRUE(player.sees("You_Dont_Have_Enough_Coin"));
    player.tap("Yes");
    player.settle();
    EXPECT_TRUE(player.sees("Shop Page") && player.sees("NavBarShop"));
    EXPECT_EQ(Stage::get().find<TabBar>()->GetCurrentType(), MainTab::Shop);
  };
  player.scrollTo("Unlimited Games");
  player.tap("Unlimited Games");
  player.settle();
  goToShop();
  player.tap("Home");
  player.settle();

  player.tap("New Game");
  player.settle();
  player.tap("Random Opponent");
  player.settle();
  player.tap("One More Game");
  player.settle();
  goToShop();
  picture("shop-from-limit");
  EXPECT_EQ(Shop::visits, 2);
  // The shop was entered from the new game page, so the first step back leads there and only the
  // second to the main screen.
  player.back();
  player.settle();
  EXPECT_TRUE(player.sees("Play_Friend"));
  player.back();
  player.settle();
  EXPECT_TRUE(SceneNavigator::IsAtMainScreen());
  EXPECT_TRUE(player.sees("NavBar"));
  // The folders are global and the temporary one does not outlast this test.
  Resources::setFolders({SOURCE_DIR "/assets", BUILD_DIR "/assets"});
}

}  // namespace
}  // namespace velmora
