/*
 * Follows one long story between two accounts, from the search for a stranger to a chat after an
 * absence, and then a second one with hostile input. The player acts through the screen, while
 * Layla and the others act by requests and published messages. Their event(n) calls check that the
 * player's taps have reached them. Each step builds on the one before, so scores, open pages and
 * waiting requests carry over through the whole test.
 */
#include "app/match_player.h"
#include "friends_fixture.h"
#include "model/current_game_holder.h"

using namespace velmora;

namespace {

struct Story : Friends {
  MatchPlayer match{player};

  void press(std::string_view what) {
    player.tap(what);
    player.settle();
  }
  // Needs a match that has been opened, since the holder is dereferenced unchecked.
  PvpGame& game() const { return *CurrentGameHolder::Game; }
};

}  // namespace

// Two strangers become friends, play each other and talk, though one of them is away in the middle.
TEST_F(Story, OfTwoFriends) {
  press("Party");
  press("Search Player");
  // Written in small letters on purpose: the search has to find "Layla" all the same.
  player.type("Player's Name", "layla");
  player.enter();
  player.settle();
  press("Player");
  picture("story/player");
  press("+Friend");
  EXPECT_EQ(layla.event(8)["player"]["id"].toInt64(), myId);
  // Layla accepts with the same kind of request, sent back to the one who asked.
  layla.data("/player/newfriend", toMe());
  player.back();
  player.settle();
  press("Refresh");
  press("Friend");
  press("Game_Request");

  const Json asked = layla.event(0)["game"];
  // Kept for the whole story, because Layla plays by this id even while the player's game is
  // closed.
  const int64_t id = asked["id"].toInt64();
  picture("story/asked");
  layla.data("/game/accept", {{"game_id", text(id)}});
  layla.playRound(id, 2);
  // The player has a single game so far, so index 0 is this one.
  player.waitFor([&] { return me().games[0]->state == GameState::CAN_PLAY_SECOND; }, "her answers");
  press("Layla");
  match.playRound(1);
  EXPECT_EQ(game().opponent.score, 2);
  // Together with the round before this makes 1 + 3 = 4 points, which are checked after the
  // player's return.
  match.playRound(3);  // the next one, which the player opens
  EXPECT_EQ(layla.event(3)["game_id"].toInt64(), id);
  match.tap("Chat");
  player.settle();
  player.type("Write Message", "دورك!");
  press("Send");
  EXPECT_EQ(layla.event(101)["message"]["text"].toText(), "دورك!");

  // Somebody else's request waits until the player has time for it.
  PlayerClient omar(server.settings());
  join(omar, "Omar");
  // Sent while the chat is open. The message from Layla that follows must show, but the request
  // must not.
  invites(omar);
  writes(layla, "نعم");
  hear("نعم");
  EXPECT_FALSE(player.sees("Do_You_Want_To_Accept_Challenge"));
  // Once out of the chat and once out of the match. After that the request may come up.
  player.back();
  player.settle();
  player.back();
  player.settle();
  picture("story/request");
  EXPECT_TRUE(player.sees("Do_You_Want_To_Accept_Challenge"));

  close();  // on the way to somewhere without a network
  // No right answer, so Layla's score is still 2 when the player returns.
  layla.playRound(id, 0);
  // Published with myId, as there is no me() to ask while the game is closed.
  layla.publish(topicOf(myId), message(layla.id, myId, "لعبت"));
  layla.publish(topicOf(myId), message(layla.id, myId, "أين أنت؟"));

  comeBack();
  player.settle();
  press("Inbox");
  // Omar's request has outlived the restart and is taken from the inbox. With Layla's match that
  // makes two active games.
  press("Accept");
  EXPECT_TRUE(player.sees("No_Requests"));
  press("Close");
  EXPECT_EQ(me().CountActiveGames(), 2);
  omar.event(1);
  picture("story/games");
  press("Layla");
  EXPECT_EQ(game().myScore, 4);
  EXPECT_EQ(game().opponent.score, 2);
  player.step(0.6);
  match.tap("Chat");
  player.settle();
  picture("story/chat");
  EXPECT_TRUE(player.sees("لعبت") && player.sees("أين أنت؟") && player.sees("دورك!"));
  // Shows that messages also arrive live again, not just those fetched at the start.
  writes(layla, "أهلا بعودتك");
  hear("أهلا بعودتك");
}

// Somebody who means no good, and events that are damaged on the way.
TEST_F(Story, OfATroublemaker) {
  // Holds a markup tag, a dollar-marked word and a format sign. Any of them would change the text
  // if the name were treated as more than plain letters.
  const std::string name = "<b>$$username%s";
  PlayerClient mallory(server.settings());
  join(mallory, name);
  invites(mallory);
  hear(name);
  EXPECT_TRUE(player.sees("يدعوك " + name + " إلى مباراة.") || player.sees(name));
  player.settle();
  picture("story/markup");
  press("Reject");
  press("Close");

  const std::string huge(100'000, 'x');
  const Json broken[] = {Json(), Json::array(), Json(7), Json(huge),
                         Json::object({{"game", 7}, {"player", huge}, {"message", Json::array()}}),
                         Json::object({{"game", Json::object({{"id", "x"}})}, {"game_id", Json::array()}}),
                         Json::object({{"player", Json::object({{"id", -1}, {"name", 5}})}}),
                         Json::object({{"player", Json::object({{"id", 987}, {"name", huge}})}})};
  // Six types times eight contents make 48 events, and none of them may stop the game.
  for (int type : {0, 5, 6, 8, 101, 9999})
    for (const Json& data : broken) server.send(myId, type, data);
  // Well formed this time, but with a text of 100,000 letters.
  mallory.publish(topicOf(myId), message(mallory.id, myId, huge));
  // A proper request after all the damage proves that events are still being handled.
  layla.data("/player/newfriend", toMe());
  hear("Layla");
  player.settle();
  picture("story/damaged");
  press("Reject");  // the one from somebody with a very long name
  press("Accept");
  EXPECT_TRUE(me().IsFriend(layla.id));
  // Neither the rejected invitation nor a damaged event may have left a game behind.
  EXPECT_TRUE(me().games.empty());
  player.errors();  // the log tells of each
}
