/*
 * Signs up a guest, reopens the game and expects the same player's id.
 */
#include "support/game_fixture.h"

using namespace velmora;

TEST_F(Game, ANewPlayerIsInAfterOneTapAndStaysSignedIn) {
  signUp();
  const int64_t id = me().id;
  EXPECT_GT(id, 0);
  EXPECT_TRUE(me().guest);

  close();
  open();
  seeMainScreen();
  EXPECT_EQ(me().id, id);
}
