/*
 * Walks to the profiles of other players and of the player's own from the places that lead there,
 * and back again. A visit usually ends with a check that the page it began on is still there,
 * since profiles lie over other pages. Layla is a second client whose invitations, messages and
 * surrender reach the player through the server; replies and requests are lost on the way to see
 * that a page can be opened at the next try.
 */
#include "app/main_scene.h"
#include "app/match_player.h"
#include "features/ranking/friends_stats.h"
#include "support/friends_fixture.h"

using namespace velmora;

namespace {

// Who is who: the profiles of the player and of Layla, and the ways to them.
struct Profiles : Friends {
  static constexpr const char* kPage = "Profile Page";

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
  server.opponents(true);
  me().StartRandomGame({}, {}, false);
  player.settle();
  Stage::get().find<MainScene>()->Refresh();
  player.settle();
  // The game begins without an opponent, who is found by the server. The name can be read from the
  // model only once this wait is over.
  player.waitFor([this] { return !me().games.at(0)->opponent.IsUnset(); }, "an opponent");
  player.settle();
  const std::string name = me().games[0]->opponent.username;
  press(name);
  // Without the statistics the profile doesn't open. After the message is closed, the same button
  // asks again.
  server.loseReply("/player/statistics");
  press("Opponent's Profile");
  EXPECT_FALSE(open());
  press("OK");
  press("Opponent's Profile");
  ASSERT_TRUE(open());
  EXPECT_TRUE(player.sees(name));
  EXPECT_FALSE(player.sees("Edit Avatar"));
  EXPECT_FALSE(player.sees("Against_Friends"));
  picture("profile/opponent");
  player.scrollTo("Awards");
  picture("profile/opponent-awards");
  player.scrollTo("Categories");
  picture("profile/opponent-below");

  press("Report Name");
  picture("profile/report");
  leave();  // better not
  // A tap on the name opens the same question as "Report Name", as "Reporting" can be pressed
  // right after it. This first report is refused, the next one goes through.
  press(name);
  refuse("/users/report", [&] { press("Reporting"); });
  press("Report Name");
  press("Reporting");
  picture("profile/reported");
  press("OK");
  ASSERT_TRUE(open());
  leave();
  EXPECT_TRUE(player.sees("Board"));
}

// One story for each place where players are met.
TEST_F(Profiles, AreOneTapAwayFromEverybodysFace) {
  // Expects the popup over Layla to be open already, and returns to the page beneath it. The
  // caller then checks that this page has survived.
  const auto visit = [this](const char* from) {
    press("See_Profile");
    EXPECT_TRUE(open() && player.sees("Average_Score")) << from;
    EXPECT_TRUE(player.sees("Layla")) << from;
    leave();
  };
  befriend(layla);
  press("Party");
  press("Refresh");
  press("Friend");
  visit("friends");
  EXPECT_TRUE(player.sees("Search Player"));

  press("Search Player");
  player.type("Player's Name", "Layla");
  player.enter();
  player.settle();
  press("Player");
  visit("search");
  EXPECT_TRUE(player.sees("Player's Name"));
  leave();
  press("Home");

  startMatch();
  press("Chat");
  writes(layla, "مرحبا");
  hear("مرحبا");
  player.settle();
  press("مرحبا");
  visit("chat");
  EXPECT_TRUE(player.sees("Write Message"));
}

TEST_F(Profiles, TellThePlayerWhomTheyBeatMost) {
  press("Profile");
  press("Against_Friends");
  EXPECT_TRUE(player.sees("No_Friends"));
  EXPECT_FALSE(player.sees("Friend's Name"));
  picture("profile/no-friends");
  leave();
  befriend(layla);
  startMatch();
  MatchPlayer(player).playRound(2);
  // Layla gives up through her own client, which makes the player the winner. This one game is the
  // "1" in the list of friends below.
  layla.data("/game/giveup", {{"game_id", text(me().games[0]->id)}});
  hear("You_Win");
  player.settle();
  press("OK");
  leave();

  press("Profile");
  ASSERT_TRUE(open());
  picture("profile/own");
  // Lost twice, once on opening and once on "Retry", so that the message stands there a second
  // time and can be left without an answer.
  server.loseRequest("/friends/stats");
  press("Against_Friends");
  server.loseRequest("/friends/stats");
  press("Retry");
  leave();  // closes the message only
  press("Against_Friends");
  picture("profile/friends");
  EXPECT_TRUE(player.sees("Layla"));
  EXPECT_EQ(Stage::get().find<FriendsStats::FriendsStatsCell>()->winTxt->text(), "1");

  press("Friend");
  press("See_Profile");
  EXPECT_TRUE(player.sees("Report Name"));  // hers lies over the player's own
  EXPECT_FALSE(player.sees("Edit Avatar"));
  leave();
  EXPECT_TRUE(player.sees("Edit Avatar"));
  EXPECT_TRUE(player.sees("Layla"));  // among the friends
  // No friend's name contains this, so the filter has to empty the list.
  player.type("Friend's Name", "xyz");
  player.settle();
  EXPECT_FALSE(player.sees("Layla"));

  press("Edit Avatar");
  picture("profile/avatar");
  leave();
  ASSERT_TRUE(open());
}
