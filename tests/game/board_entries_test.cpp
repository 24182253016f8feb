/*
 * Checks the ways into a game through the league's entry and through shaking the phone. The entry
 * has three outcomes: an explanation below the required level, the tournament page from that level
 * on, and a refusal while too many games wait for the player. The page is only a popup with a
 * title here, registered by the fixture and removed with it.
 */
#include "app/application_manager.h"
#include "app/main_screen.h"
#include "config/app_constants.h"
#include "config/server_flags.h"
#include "engine/input.h"
#include "engine/preferences.h"
#include "main_fixture.h"
#include "ui/pages.h"
#include "ui/popup_view.h"
#include "ui/theme_colors.h"

namespace velmora {
namespace {

// Other ways into a game than the green button.
struct Entries : MainScreen {
  Entries() {
    ApplicationManager::Instance();  // takes the back key
    // The question for a rating could otherwise lie over the screen when a test comes back to it.
    AppConstants::rateUsLastShown = now;
    AppConstants::rateUsDataPending = false;
    Pages::Registered<PopupView>(Page::Tournament, "popup", [](PopupView& popup) {
      popup.Setup({.title = "Ready?", .buttons = {"OK"}});
    });
  }
  ~Entries() override { Pages::remove(Page::Tournament); }

  void tapAndSee(const char* what) {
    player.tap("Star League");
    player.settle();
    EXPECT_TRUE(player.sees(what)) << what;
    player.back();
    player.settle();
  }
};

TEST_F(Entries, TournamentsOpenAtTheirLevel) {
  // One level short, so the entry has its locked colour and the single step up further down is
  // enough to open it.
  me.level = ServerFlags::tournamentRequiredLevel - 1;
  MainScene& scene = open();
  const auto& ground = player.find("Star League").need<Image>();
  EXPECT_EQ(ground.color(), ThemeColors::GetGreen(5));
  picture("league-locked");
  player.tap("Star League");
  player.settle();
  picture("league-explained");
  EXPECT_TRUE(player.sees("Many_awards"));
  player.tap("OK");
  player.settle();

  ++me.level;
  scene.mainScreenState->OpenSearchAndNewGame();  // the look follows when the player is back
  player.settle();
  player.back();
  player.settle();
  EXPECT_EQ(ground.color(), ThemeColors::GetGreen(1));
  tapAndSee("Ready?");

  // Six games in which it is the player's turn close the entry again, though the level is reached;
  // the message names their number.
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

  Preferences::setText("shakeStatus", "off");
  // Leaves the main screen and comes back to it after the setting was changed, before the phone is
  // shaken again.
  player.tap("New Game");
  player.settle();
  player.back();
  player.settle();
  EXPECT_FALSE(shake());
}

}  // namespace
}  // namespace velmora
