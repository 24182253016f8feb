#include "support/game_fixture.h"

namespace velmora {
namespace {

TEST_F(Game, TheFirstGameIsOneTapAway) {
  signUp();
  picture("main/first-step");
  player.tap("New Game");
  player.settle();
  picture("main/first-game");
  EXPECT_EQ(me().games.size(), 1u);
}

}  // namespace
}  // namespace velmora
