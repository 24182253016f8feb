#include "support/game_fixture.h"
#include "ui/tutorial_progress_file.h"

namespace velmora {
namespace {

struct Home : Game {
  Home() {
    signUp();
    TutorialProgressFile::SetAll(true);
    close();
    open();
    seeMainScreen();
  }
  // A match that the player has left to its own.
  int64_t lostGame() {
    auto played = std::make_shared<bool>(false);
    me().StartRandomGame([played](const Json&) { *played = true; }, {}, false);
    player.stepUntil([played] { return *played; }, "a game");
    refresh();
    const int64_t game = me().games.back()->id;
    server.expireGame(game);
    return game;
  }
  void refresh() {
    player.drag({540, 500}, {540, 1100});
    player.settle();
  }
};

TEST_F(Home, PullingTheListAsksTheServer) {
  server.setPlayer(me().id, "coins", 4321);
  refresh();
  EXPECT_TRUE(player.sees("4321"));
  server.refuse("/player/load", "Come back later.");
  refresh();
  EXPECT_TRUE(player.sees("Come back later."));
  player.tap("OK");
  server.refuse("");
  server.setPlayer(me().id, "coins", 5);
  player.settle();
  refresh();
  EXPECT_TRUE(player.sees("5"));
}

TEST_F(Home, FinishedGamesCanBeCleared) {
  lostGame();
  refresh();
  picture("main/lost");
  ASSERT_TRUE(player.sees("Finished_Games"));
  player.tap("Clear Finished");
  player.settle();
  EXPECT_TRUE(player.sees("No_Games"));
  refresh();
  EXPECT_TRUE(player.sees("No_Games"));
}

}  // namespace

TEST_F(Game, TheFirstGameIsOneTapAway) {
  signUp();
  picture("main/first-step");
  player.tap("New Game");
  player.settle();
  EXPECT_EQ(SceneNavigator::GetCurrentStateName(), "GameSceneController");
  player.back();
  player.settle();
  picture("main/first-game");
  EXPECT_TRUE(player.sees("Your_Turn_Games"));
  EXPECT_FALSE(player.sees("No_Games"));
}

}  // namespace velmora
