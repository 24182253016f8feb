/*
 * Tests the main screen: its list of games, the news that reaches it and the ways that lead on
 * from it. Home starts past the first steps, while the last two tests use the plain Game fixture
 * to compare a new player with one who has finished them. Many tests change something on the
 * server behind the screen's back and then check that pulling the list, or an event, brings it in.
 * Where events matter, hear() first makes sure that the channel is open.
 */
#include "app/match_player.h"
#include "config/app_constants.h"
#include "net/mqtt.h"
#include "support/game_fixture.h"
#include "ui/pages.h"
#include "ui/tutorial_progress_file.h"

namespace velmora {
namespace {

struct Home : Game {
  // The first steps are marked as done before the second opening, so that the main screen comes up
  // without them.
  Home() {
    signUp();
    TutorialProgressFile::SetAll(true);
    close();
    open();
    seeMainScreen();
    AppConstants::rateUsShouldShow = false;
  }
  void startGame() {
    // Shared with the callback, so that the flag still exists if the reply comes after this method
    // has been left.
    auto started = std::make_shared<bool>(false);
    me().StartRandomGame([started](const Json&) { *started = true; }, {}, false);
    player.stepUntil([started] { return *started; }, "a game");
  }
  // Of a game that nobody has joined yet.
  void playFirstRound() {
    server.opponents(false);
    startGame();
    // The game was started past the screen, so the list must be pulled before it can offer the
    // turn.
    refresh();
    player.tap("My Turn");
    player.see("Board");
    MatchPlayer(player).playRound(2);
    player.back();
    player.settle();
    // A failure here ends this helper but not the test that called it.
    ASSERT_TRUE(player.sees("Opponents' Turn"));
  }
  // A match that the player has left to its own.
  int64_t lostGame() {
    startGame();
    refresh();
    const int64_t game = me().games.back()->id;
    // Happens on the server alone. The player's copy stays as it was until news or a refresh
    // arrives.
    server.expireGame(game);
    return game;
  }
  // Until all that has been sent to the player has arrived.
  void hear() {
    // Sends a marker event after the others and waits for it. When the marker has arrived, so have
    // the events sent before it, provided that they come in order.
    struct Ear : Component {
      bool heard = false;
    };
    Ear& ear = Stage::get().root().add("Ear").add<Ear>();
    MessagePipe::StartListening(PushEventType::NEW_MESSAGE, {&ear, [](Ear& self) { self.heard = true; }});
    // An event sent before the channel is open could be missed, and the wait below would then
    // fail.
    player.waitFor([] { return Stage::get().find<Mqtt>()->IsTunedIn(); }, "the real-time channel");
    server.send(me().id, static_cast<int>(PushEventType::NEW_MESSAGE), Json::object({{"sender", 0}}));
    player.waitFor([&] { return ear.heard; }, "a message");
    // The pipe must let go of the ear before its node is destroyed.
    MessagePipe::StopListening(&ear);
    ear.node().destroy();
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
  // A refused load must not keep the next pull from working, which is why the coins change once
  // more.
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
  press("Clear Finished");
  EXPECT_TRUE(player.sees("No_Games"));
  // Pulled again to show that the server has cleared them too, and not just the screen.
  refresh();
  EXPECT_TRUE(player.sees("No_Games"));
}

TEST_F(Home, WhatAnOpponentDoesShowsAtOnce) {
  playFirstRound();
  player.step(1);  // it listens
  hear();
  PlayerClient other(server.settings());
  other.signUp();
  const int64_t game =
      other.data("/game/random", {{"extra_game", "0"}, {"view_ad", "0"}})["game"]["id"].toInt64();
  player.waitFor([&] { return player.sees(other.name); }, "the opponent's name");
  // The first round answers what the player opened. The second one opens the next round, and with
  // it the turn passes to the player.
  other.playRound(game, 1);
  EXPECT_FALSE(player.sees("My Turn"));  // who played second opens the next round
  other.playRound(game, 1);
  player.waitFor([&] { return player.sees("My Turn"); }, "the own turn");
  EXPECT_FALSE(player.sees("Opponents' Turn"));
}

// The event brings coins and points, but not the place among the players of the week.
TEST_F(Home, AMatchThatEndsMeanwhileBringsAllThatItIsWorth) {
  // Both endings run in the same session, so the points are read anew at each turn and have to
  // grow twice.
  for (bool givenUp : {true, false}) {
    const int before = me().weeklyScore;
    playFirstRound();
    player.step(1);  // it listens
    hear();
    PlayerClient other(server.settings());
    other.signUp();
    const Json game = other.data("/game/random", {{"extra_game", "0"}, {"view_ad", "0"}})["game"];
    if (givenUp)
      other.data("/game/giveup", {{"game_id", game["id"].toText()}});
    else
      server.expireGame(game["id"].toInt64());
    // News of giving up comes in a popup that must be closed before the next pass can use the
    // list.
    if (givenUp) {
      player.waitFor([&] { return player.sees("Opponent_Give_Up"); }, "the news");
      player.settle();
      press("Close");
    }
    player.waitFor([&] { return me().weeklyScore > before; }, "the week's points");
    player.settle();
  }
}

TEST_F(Home, WhatAnOpponentDidMeanwhileShowsOnTheWayBack) {
  playFirstRound();
  press("Party");
  hear();
  PlayerClient other(server.settings());
  other.signUp();
  const int64_t game =
      other.data("/game/random", {{"extra_game", "0"}, {"view_ad", "0"}})["game"]["id"].toInt64();
  other.playRound(game, 1);
  other.playRound(game, 1);
  // Waits on the other tab until both moves have arrived, so that the way back is tested and not a
  // late event.
  hear();
  press("Home");
  EXPECT_TRUE(player.sees("My Turn"));
}

TEST_F(Home, AGameThatCannotBeFetchedStaysListed) {
  lostGame();
  refresh();
  refuse("/game/fetch", [&] { press("Finished Game"); });
  // The refusal must leave the game in the list, or there would be nothing to press here.
  press("Finished Game");
  EXPECT_TRUE(player.sees("Board"));
}

TEST_F(Home, AGuestWhoSignsUpIsCalledByName) {
  press("Sign_Up");
  player.type("Username", "Samira");
  player.type("Password", "secret7");
  player.type("Repeat_Password", "secret7");
  press("Save");
  press("OK");
  EXPECT_TRUE(player.sees("Samira"));
  EXPECT_FALSE(player.sees("Sign_Up"));
  player.back();
  player.settle();
  // Being asked about leaving the game proves that the sign-up pages are gone.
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
  // A refused start must leave the button usable for a second try.
  refuse("/game/random", [&] { press("New Game"); });
  press("New Game");
  EXPECT_EQ(SceneNavigator::GetCurrentStateName(), "GameSceneController");
  player.back();
  player.settle();
  picture("main/first-game");
  EXPECT_TRUE(player.sees("Your_Turn_Games"));
  EXPECT_FALSE(player.sees("No_Games"));
}

TEST_F(Game, AfterTheFirstStepsAnOpponentIsChosen) {
  signUp();
  TutorialProgressFile::SetAll(true);
  close();
  open();
  seeMainScreen();
  press("New Game");
  EXPECT_TRUE(player.sees("Search Player"));
  // Pressing the button opens the choice but must not have started a game yet.
  EXPECT_TRUE(me().games.empty());
  player.tap("Random Opponent");
  player.see("Board");
  player.back();
  player.settle();
  EXPECT_TRUE(player.sees("Your_Turn_Games"));
}

}  // namespace velmora
