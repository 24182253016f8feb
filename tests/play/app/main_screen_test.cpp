/*
 * Checks that the main screen keeps up with the server: its list of matches, coins, points and
 * name must be right after lost, refused or late replies and after events that arrive while
 * another page or a popup is open. The fixture builds matches in a given state, partly through the
 * screen and partly by direct calls that the list learns of by a refresh. The tests then disturb
 * one request or let a second client move, and read the result from the screen or the model.
 * Before an event counts, the real-time channel has to be caught up with.
 */
#include "app/main_scene.h"
#include "app/match_player.h"
#include "core/push_event_type.h"
#include "features/record/record_main_page.h"
#include "model/games/current_game_holder.h"
#include "net/mqtt.h"
#include "storage/category_table.h"
#include "support/customer.h"
#include "ui/pages.h"

namespace velmora {
namespace {

struct Home : Customer {
  void startGame() {
    auto started = std::make_shared<bool>(false);
    me().StartRandomGame([started](const Json&) { *started = true; }, {}, false);
    player.stepUntil([started] { return *started; }, "a game");
  }
  // Of a game that nobody has joined yet.
  void playFirstRound() {
    // Stays off after this method, so the game remains open until a test lets a second client join
    // it.
    server.opponents(false);
    startGame();
    // The game was started past the screen, so the list doesn't show it before it is pulled.
    refresh();
    player.tap("My Turn");
    player.see("Board");
    MatchPlayer(player).playRound(2);
    leave();
    // A failure here ends this method only; the calling test goes on.
    ASSERT_TRUE(player.sees("Opponents' Turn"));
  }
  // A match against them, who have the next move. The player is on the main screen.
  int64_t begin(PlayerClient& other) {
    // The order matters. The player's open game has to exist first, so that the other's startGame
    // joins it instead of opening a new one. The channel has to be caught up with before that, or
    // the news of the joining could be missed.
    playFirstRound();
    player.step(1);  // it listens
    catchUp();
    other.signUp();
    const int64_t game = other.startGame();
    hear(other.name);
    return game;
  }
  // A match that the player has left to its own.
  int64_t lostGame() {
    startGame();
    refresh();
    const int64_t game = me().games.back()->id;
    // The game must be in the model before this, since its id is read from the end of the player's
    // list.
    server.expireGame(game);
    return game;
  }
  // Until all that has been sent to the player has arrived.
  void catchUp() {
    // Sends the player a marker and waits for it: once the marker is heard, what was sent earlier
    // over the same channel has come too. Listening begins before the marker is sent, and the
    // channel must be tuned in, or the marker itself could be lost.
    struct Ear : Component {
      bool heard = false;
    };
    Ear& ear = Stage::get().root().add("Ear").add<Ear>();
    MessagePipe::StartListening(PushEventType::NEW_MESSAGE, {&ear, [](Ear& self) { self.heard = true; }});
    player.waitFor([] { return Stage::get().find<Mqtt>()->IsTunedIn(); }, "the real-time channel");
    server.send(me().id, static_cast<int>(PushEventType::NEW_MESSAGE), Json::object({{"sender", 0}}));
    player.waitFor([&] { return ear.heard; }, "a message");
    // The listener refers to the component, so it is withdrawn before the node goes.
    MessagePipe::StopListening(&ear);
    ear.node().destroy();
  }
  void refresh() {
    // Pulls the list down by 600, from 500 to 1100, which makes it load again.
    player.drag({540, 500}, {540, 1100});
    player.settle();
  }
};

TEST_F(Home, ACategoryWhoseRequestWasLostIsKnownSoonAfterwards) {
  constexpr int history = 161;
  // With the row gone and the first request lost, the category can come only from a request that
  // is made again.
  SQLiteHelper("CategoryDB-ar").GetDbCommand("DELETE FROM categoriesAr WHERE Id = ?", history).run();
  server.loseRequest("/question/category/get-by-country");
  EXPECT_FALSE(CategoryTable().GetDataById(history));
  player.waitFor([] { return CategoryTable().GetDataById(history, true).has_value(); }, "the category");
}

TEST_F(Home, PullingTheListAsksTheServer) {
  server.setPlayer(me().id, "coins", 4321);
  refresh();
  EXPECT_TRUE(player.sees("4321"));
  refuse("/player/load", [&] { refresh(); });
  server.setPlayer(me().id, "coins", 5);
  refresh();
  EXPECT_TRUE(player.sees("5"));
}

TEST_F(Home, FinishedGamesCanBeCleared) {
  lostGame();
  refresh();
  picture("main/lost");
  ASSERT_TRUE(player.sees("Finished_Games"));
  // The request gets through and just the answer is lost, so the games are already cleared on the
  // server when the player sees the failure.
  server.loseReply("/game/completed");
  press("Clear Finished");
  press("OK");
  EXPECT_TRUE(player.sees("No_Games")) << "the server has done it";
  lostGame();
  refresh();
  press("Clear Finished");
  EXPECT_TRUE(player.sees("No_Games"));
  // Loads the list from the server, which shows that the games are gone there and not merely
  // hidden here.
  refresh();
  EXPECT_TRUE(player.sees("No_Games"));
}

TEST_F(Home, WhatAnOpponentDoesShowsAtOnce) {
  PlayerClient other(server.settings());
  const int64_t game = begin(other);
  other.playRound(game, 1);
  EXPECT_FALSE(player.sees("My Turn"));  // who played second opens the next round
  // The first call above answered the player's round; this one opens the next, and that gives the
  // player the move.
  other.playRound(game, 1);
  hear("My Turn");
  EXPECT_FALSE(player.sees("Opponents' Turn"));
}

TEST_F(Home, AMatchOpensAsTheOpponentHasLeftItMeanwhile) {
  PlayerClient other(server.settings());
  const int64_t game = begin(other);
  other.playRound(game, 1);
  catchUp();
  // The opponent moves while the reply to this fetch is held back. The board has to show the state
  // after that move, whichever of the two arrives first.
  askSlowly("/game/fetch", [&] { player.tap(other.name); });
  other.playRound(game, 1);
  player.see("Board");
  player.settle();
  EXPECT_EQ(CurrentGameHolder::Game->state, GameState::CAN_PLAY_SECOND);
}

// On a slow line, and with many matches.
TEST_F(Home, EventsAboutOtherMatchesLeadToNoMoreRequestsForANewOne) {
  struct Ear : Component {
    int heard = 0;
  };
  Ear& ear = Stage::get().root().add("Ear").add<Ear>();
  MessagePipe::StartListening(PushEventType::GAME_ACCEPTED, {&ear, [](Ear& self) { ++self.heard; }});
  catchUp();
  server.opponents(false);
  press("New Game");
  // The length of the log so far; the count below starts there and leaves out earlier fetches.
  const size_t before = server.log().size();
  server.answerAfter(0.05);
  player.tap("Random Opponent");
  // Game 77 is not the one being opened, so its events are no reason to fetch that one again.
  const Json other = Json::object({{"game_id", 77}, {"my_score", 0}, {"opponent_score", 1}});
  for (int sent = 1; sent <= 200; ++sent) {
    server.send(me().id, static_cast<int>(PushEventType::GAME_ACCEPTED), other);
    // Each event is heard before the next is sent, so they are spread over the time in which the
    // new match loads.
    player.waitFor([&] { return ear.heard == sent; }, "the event");
    player.step();
  }
  server.answerAfter(0);
  player.settle();
  EXPECT_TRUE(player.sees("Board"));
  int asked = 0;
  const std::string log = server.log();
  for (size_t at = before; (at = log.find("/game/fetch", at)) != log.npos; ++at) ++asked;
  EXPECT_LE(asked, 1);
}

TEST_F(Home, CoinsForAFriendsCodeStayWhateverWasAskedBefore) {
  PlayerClient friend_(server.settings());
  friend_.signUp();
  comeBack();
  const int before = coins();
  // This load is asked for before the coins are given, so its late reply may still carry the old
  // sum. It must not overwrite the 100 that the event brings.
  askSlowly("/player/load", [this] { player.drag({540, 500}, {540, 1100}); });
  friend_.data("/player/invitation/accept", {{"invitation_code", me().invitationCode}});
  player.waitFor([&] { return coins() == before + 100; }, "the coins");
  // The second look comes after the slow reply has had its turn; the first one could pass too
  // early.
  player.settle();
  EXPECT_EQ(coins(), before + 100);
}

// The event brings coins and points, but not the place among the players of the week.
TEST_F(Home, AMatchThatEndsMeanwhileBringsAllThatItIsWorth) {
  for (bool givenUp : {true, false}) {
    const int before = me().weeklyScore;
    playFirstRound();
    player.step(1);  // it listens
    catchUp();
    PlayerClient other(server.settings());
    other.signUp();
    const int64_t game = other.startGame();
    if (givenUp)
      other.data("/game/giveup", {{"game_id", std::to_string(game)}});
    else
      server.expireGame(game);
    // Only a surrender is announced by a popup here; an expired match ends without one.
    if (givenUp) {
      hear("Opponent_Give_Up");
      press("Close");
    }
    player.waitFor([&] { return me().weeklyScore > before; }, "the week's points");
    player.settle();
  }
}

TEST_F(Home, WhatAnOpponentDidMeanwhileShowsOnTheWayBack) {
  playFirstRound();
  press("Party");
  catchUp();
  PlayerClient other(server.settings());
  other.signUp();
  const int64_t game = other.startGame();
  other.playRound(game, 1);
  other.playRound(game, 1);
  // Both moves have arrived while the party page is open, so going home has to show them without a
  // pull.
  catchUp();
  press("Home");
  EXPECT_TRUE(player.sees("My Turn"));
}

TEST_F(Home, WhatAPopupKeptAwayIsLoadedAfterIt) {
  server.setPlayer(me().id, "coins", 900);
  server.answerAfter(0.5);
  Stage::get().find<MainScene>()->CatchUp();
  player.step(0.1);
  // Opens the exit question before the answer, due after half a second, has come. The second call
  // closes it again, and the 900 coins have to be there then.
  leave();
  EXPECT_TRUE(player.sees("Do_U_Wanna_Exit"));
  server.answerAfter(0);
  leave();
  EXPECT_EQ(coins(), 900);
}

TEST_F(Home, TheWayBackIsFreeWithoutAConnection) {
  press("Party");
  // Makes the way home ask the server. That request is lost, and yet no error may appear and the
  // buttons must work.
  me().isOutdated = true;
  server.loseRequest("/player/load");
  press("Home");
  EXPECT_FALSE(player.sees("network error"));
  press("Settings");
  EXPECT_FALSE(player.sees("New Game"));
}

TEST_F(Home, TodaysRecordEndsWithTheDay) {
  server.setPlayer(me().id, "level", 8);
  server.setPlayer(me().id, "record", 21);
  restart();
  press("Record");
  const auto& shown = Stage::get().find<RecordMainPage>()->dailyRecordText;
  EXPECT_EQ(shown->text(), "21");
  // The page stays open while the day changes, so the text has to change by itself from 21 to 0.
  waitUntil(1, 0.05);
  player.settle();
  EXPECT_EQ(shown->text(), "0");
}

TEST_F(Home, AGameThatCannotBeFetchedStaysListed) {
  lostGame();
  refresh();
  refuse("/game/fetch", [&] { press("Finished Game"); });
  press("Finished Game");
  EXPECT_TRUE(player.sees("Board"));
}

TEST_F(Home, AGuestWhoSignsUpIsCalledByName) {
  press("Sign_Up");
  fillInAccount("Samira");
  // The name is saved although the reply is lost. The main screen must learn of it all the same.
  server.loseReply("/player/profile/edit");
  press("Save");
  press("OK");
  leave();
  EXPECT_TRUE(player.sees("Samira"));
  EXPECT_FALSE(player.sees("Sign_Up"));
  leave();
  EXPECT_TRUE(player.sees("Do_U_Wanna_Exit"));  // nothing else is open
}

TEST_F(Home, TheOwnFaceLeadsToTheProfile) {
  refuse("/player/statistics", [&] { press("Profile"); });
  press("Profile");
  EXPECT_EQ(SceneNavigator::GetCurrentStateName(), "Profile Page");
  EXPECT_TRUE(player.sees("Edit Avatar"));
}

}  // namespace

TEST_F(Game, TheFirstGameIsOneTapAway) {
  signUp();
  picture("main/first-step");
  refuse("/game/random", [&] { press("New Game"); });
  press("New Game");
  EXPECT_EQ(SceneNavigator::GetCurrentStateName(), "GameSceneController");
  leave();
  picture("main/first-game");
  EXPECT_TRUE(player.sees("Your_Turn_Games"));
  EXPECT_FALSE(player.sees("No_Games"));
}

TEST_F(Customer, AnOpponentIsChosen) {
  press("New Game");
  EXPECT_TRUE(player.sees("Search Player"));
  // Opening the page has not started a match yet; in the test above the first tap did.
  EXPECT_TRUE(me().games.empty());
  player.tap("Random Opponent");
  player.see("Board");
  leave();
  EXPECT_TRUE(player.sees("Your_Turn_Games"));
}

}  // namespace velmora
