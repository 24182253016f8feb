#include "app/match_player.h"
#include "model/games/current_game_holder.h"
#include "support/friends_fixture.h"
#include "support/second_phone.h"

using namespace velmora;

namespace {

struct Story : Friends {
  MatchPlayer match{player};

  PvpGame& game() const { return *CurrentGameHolder::Game; }
  static void says(SecondPhone& other, const std::string& written) {
    other.type("Write Message", written);
    other.press("Send");
  }
};

}  // namespace

// Two strangers become friends, play each other and talk, though one of them is away in the middle.
TEST_F(Story, OfTwoFriends) {
  SecondPhone noor(server.settings());
  const std::string myName = me().username;
  press("Party");
  press("Search Player");
  player.type("Player's Name", noor.name);
  player.enter();
  player.settle();
  press("Player");
  picture("story/player");
  press("+Friend");
  noor.see("Do_You_Want_Accept_Friend_Request");
  noor.press("Accept");
  noor.press("Close");

  leave();
  press("Refresh");
  press("Friend");
  press("Game_Request");
  picture("story/asked");
  noor.see("Do_You_Want_To_Accept_Challenge");
  noor.press("Accept");
  noor.press("Close");
  noor.press(myName);
  noor.playRound(2);
  player.waitFor([&] { return me().games[0]->state == GameState::CAN_PLAY_SECOND; }, "her answers");
  press(noor.name);
  match.playRound(1);
  EXPECT_EQ(game().opponent.score, 2);
  match.playRound(3);  // the next one, which the player opens

  match.tap("Chat");
  player.settle();
  player.type("Write Message", "دورك!");
  press("Send");
  noor.see("Unseen Messages");
  noor.press("Chat");
  noor.see("دورك!");
  says(noor, "نعم");
  hear("نعم");

  // Somebody else's request waits until the player has time for it.
  invites(layla);
  says(noor, "لحظة");
  hear("لحظة");
  EXPECT_FALSE(player.sees("Do_You_Want_To_Accept_Challenge"));
  leave();
  leave();
  hear("Do_You_Want_To_Accept_Challenge");
  picture("story/request");

  close();  // on the way to somewhere without a network
  says(noor, "سألعب الآن");
  noor.back();
  noor.playRound(0);
  noor.playRound(1);
  noor.press("Chat");
  says(noor, "أين أنت؟");

  comeBack();
  player.settle();
  press("Inbox");
  player.step(0.5);  // what has just come up takes no touches yet
  press("Requests");
  press("Accept");
  EXPECT_TRUE(player.sees("No_Requests"));
  press("Close");
  EXPECT_EQ(me().CountActiveGames(), 2);
  layla.event(1);
  picture("story/games");
  press(noor.name);
  EXPECT_EQ(game().myScore, 4);
  player.step(0.6);
  match.tap("Chat");
  player.settle();
  picture("story/chat");
  EXPECT_TRUE(player.sees("دورك!") && player.sees("سألعب الآن") && player.sees("أين أنت؟"));
  leave();

  noor.back();
  while (game().state != GameState::FINISHED) {  // each ends a round and opens the next one
    match.playRound(3);
    match.playRound(3);
    noor.playRound(1);
    if (game().rounds.size() < 6) noor.playRound(1);
    match.waitForTurn();
  }
  EXPECT_EQ(game().state, GameState::FINISHED);
  picture("story/end");
  noor.picture(BUILD_DIR "/pictures/story/end_noor.png");
}

// Somebody who means no good, and events that are damaged on the way.
TEST_F(Story, OfATroublemaker) {
  const std::string name = "<b>$$username%s";
  PlayerClient mallory(server.settings());
  join(mallory, name);
  invites(mallory);
  hear(name);
  EXPECT_TRUE(player.sees("وصلتك دعوة إلى مباراة من " + name + ".") || player.sees(name));
  player.settle();
  picture("story/markup");
  press("Reject");
  press("Close");

  const std::string huge(100'000, 'x');
  const Json broken[] = {Json(),
                         Json::array(),
                         Json(7),
                         Json(huge),
                         Json::object({{"game", 7}, {"player", huge}, {"message", Json::array()}}),
                         Json::object({{"game", Json::object({{"id", "x"}})}, {"game_id", Json::array()}}),
                         Json::object({{"player", Json::object({{"id", -1}, {"name", 5}})}}),
                         Json::object({{"player", Json::object({{"id", 987}, {"name", huge}})}})};
  for (int type : {0, 5, 6, 8, 101, 9999})
    for (const Json& data : broken) server.send(myId, type, data);
  mallory.publish(topicOf(myId), message(mallory.id, myId, huge));
  layla.data("/player/newfriend", toMe());
  hear("Layla");
  player.settle();
  picture("story/damaged");
  press("Reject");  // the one from somebody with a very long name
  press("Accept");
  EXPECT_TRUE(me().IsFriend(layla.id));
  EXPECT_TRUE(me().games.empty());
  player.errors();  // the log tells of each
}
