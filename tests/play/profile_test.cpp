#include "friends_fixture.h"

using namespace velmora;

namespace {

// Who is who: the profiles of the player and of Layla, and the ways to them.
struct Profiles : Friends {
  static constexpr const char* kPage = "Profile Page";

  void back() {
    player.back();
    player.settle();
  }
  bool open() { return SceneNavigator::GetCurrentStateName() == kPage; }
  // Layla has begun a game, which the player accepts and opens.
  void startMatch() {
    invites(layla);
    hear("Do_You_Want_To_Accept_Challenge");
    player.settle();
    press("Accept");
    press("Close");
    press("Layla");
  }
};

}  // namespace

TEST_F(Profiles, TellWhoTheOpponentIs) {
  startMatch();
  server.loseReply("/player/statistics");
  press("Opponent's Profile");
  EXPECT_FALSE(open());
  press("OK");
  press("Opponent's Profile");
  ASSERT_TRUE(open());
  EXPECT_TRUE(player.sees("Layla"));
  EXPECT_FALSE(player.sees("Edit Avatar"));
  EXPECT_FALSE(player.sees("Against_Friends"));
  picture("profile/opponent");
  player.scrollTo("Awards");
  picture("profile/opponent-below");

  press("Report Name");
  picture("profile/report");
  back();  // better not
  press("Layla");
  refuse("/users/report", [&] { press("Reporting"); });
  press("Report Name");
  press("Reporting");
  ASSERT_TRUE(open());
  back();
  EXPECT_TRUE(player.sees("Board"));
}
