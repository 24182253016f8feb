/*
 * Plays matches through the screen in three languages and checks which tutorial steps are on the
 * stage at each point. The tests act through the player and the match helper, while the server or
 * a second client makes the opponent's moves. Each expectation compares the texts of the guides
 * with those of the numbered steps. Progress is kept from one point to the next, so an expectation
 * depends on what was shown, done or dismissed earlier in the same test.
 */
#include "app/main_scene.h"
#include "app/match_player.h"
#include "core/localization.h"
#include "support/game_fixture.h"
#include "ui/deep_link_manager.h"
#include "ui/guide_view.h"
#include "ui/tutorial_manager.h"
#include "ui/tutorial_progress_file.h"

namespace velmora {
namespace {

using Steps = std::vector<int>;

// What the game explains to a new player, and when.
struct FirstSteps : Game, testing::WithParamInterface<const char*> {
  MatchPlayer match{player};

  FirstSteps() : Game(GetParam()) { server.opponentsAnswer(0, 1); }

  // Recognises steps by what is written on the stage, not by the stored progress: the message of
  // each guide is compared with the texts of steps 0 to 21. No guide gives an empty list, and two
  // guides give two numbers. A picture is taken only if there is something to see, named after the
  // first step and the language.
  Steps seen() {
    player.settle();
    Steps steps;
    for (auto* guide : Stage::get().root().allInChildren<GuideView>(false))
      for (int id = 0; id <= 21; ++id)
        if (guide->guideMessage->text() == Localization::GetText("Tutorial" + std::to_string(id) + "_Text"))
          steps.push_back(id);
    if (!steps.empty()) picture("first_steps/" + std::to_string(steps[0]) + "-" + GetParam());
    return steps;
  }
  // A tap anywhere, once it has been read.
  void goOn() {
    player.step(0.5);
    // A point at the edge of the screen, so that the tap dismisses the step rather than pressing
    // what it points at.
    player.tapAt({540, 6});
    player.settle();
  }
};

// The numbers don't follow the order of play. Here they come as 0, 2, 7, 3, 19, then 8, 9, 10, 4,
// 17 and 1.
TEST_P(FirstSteps, LeadThroughTheFirstMatch) {
  signUp();
  EXPECT_EQ(seen(), Steps{0});
  player.tap("New Game");
  player.see("Board");
  EXPECT_EQ(seen(), Steps{2});
  player.tap("Play");
  match.tap("Category 1");
  player.see("Tap_To_See_Question");
  EXPECT_EQ(seen(), Steps{7});
  match.turnCard();
  // Three answers end the player's part of the round, and the board comes back after the third.
  for (int i = 0; i < 3; ++i) {
    match.answer(true);
    match.goOn();
  }
  player.see("Board");
  EXPECT_EQ(seen(), Steps{3});
  match.waitForTurn();
  match.playRound(3);
  EXPECT_EQ(seen(), Steps{19});

  match.openRound();
  match.turnCard();
  for (int hint : {8, 9, 10}) {  // one with each question
    EXPECT_EQ(seen(), Steps{hint});
    match.answer(true);
    match.goOn();
  }
  player.see("Board");
  EXPECT_EQ(seen(), Steps{4});
  match.waitForTurn();
  match.playRound(3);
  EXPECT_EQ(seen(), Steps{});  // the next round is still to be played
  // Until now the opponent has answered at once. With a delay of 60'000 the player is left waiting
  // on the board, which is when step 17 leads back to the list.
  server.opponentsAnswer(60'000, 1);
  match.playRound(3);
  EXPECT_EQ(seen(), Steps{17});
  goOn();          // that way leads back
  player.step(1);  // the list listens
  server.opponentsAnswer(0, 1);
  // Sixty seconds make up the 60'000 milliseconds set above, so the move that is under way falls
  // due without a real wait.
  server.letPass(60);
  player.waitFor([&] { return player.sees("My Turn"); }, "the opponent's move");
  EXPECT_EQ(seen(), Steps{1});
  player.tap("My Turn");
  player.see("Board");
  EXPECT_EQ(seen(), Steps{});
}

TEST_P(FirstSteps, WaitForTheTurnOfWhoeverJoinsAnother) {
  server.opponents(false);
  PlayerClient other(server.settings(), GetParam());
  other.signUp();
  // The other client opens this game and has the first move. The player who joins it has to wait,
  // so step 5 comes before step 2.
  const int64_t game = other.startGame();
  signUp();
  player.tap("New Game");
  player.see("Board");
  EXPECT_EQ(seen(), Steps{5});
  goOn();
  // The other's move is announced over the channel, so the player has to be tuned in before it is
  // made.
  match.waitForChannel();
  other.playRound(game, 1);
  match.waitForTurn();
  EXPECT_EQ(seen(), Steps{2});
}

// Nor do they speak of a round when none has been played, or of another match.
TEST_P(FirstSteps, StayWithTheirMatch) {
  signUp();
  player.tap("New Game");
  player.see("Board");
  match.playRound(2);
  EXPECT_EQ(seen(), Steps{3});
  player.back();
  player.step(1);
  player.waitFor([&] { return player.sees("My Turn"); }, "the opponent's move");
  EXPECT_EQ(seen(), Steps{1});
  goOn();
  player.tap("New Game");
  EXPECT_EQ(seen(), Steps{13});
  goOn();
  player.tap("Random Opponent");
  player.see("Board");
  // This is the board of a new match: what was said about the round played in the first one
  // doesn't apply here.
  EXPECT_EQ(seen(), Steps{});
}

// No match waits for the player, so the list can't be explained yet.
TEST_P(FirstSteps, HoldUpNothingWhileTheyWait) {
  waitForNews();  // which may not cover the first one
  server.opponents(false);
  signUp();
  player.tap("New Game");
  player.see("Board");
  match.playRound(2);
  leave();
  EXPECT_EQ(seen(), Steps{});
  press("Close");  // the news
  // Otherwise a request for a rating could cover the list and take the next press.
  AppConstants::rateUsShouldShow = false;
  // The same waiting match is opened twice. Step 3 explains the played round on the first visit;
  // once dismissed it stays away on the second.
  for (const auto& steps : {Steps{3}, Steps{}}) {  // nor do they speak of the player's turn
    press("Opponent's Turn");
    EXPECT_EQ(seen(), steps);
    goOn();
    leave();
  }
  PlayerClient other(server.settings(), GetParam());
  other.signUp();
  other.data("/player/newfriend", {{"player_id", std::to_string(me().id)}});
  hear("Do_You_Want_Accept_Friend_Request");
  picture(std::string("first_steps/inbox-") + GetParam());
  press("Accept");
  press("Close");
  press("New Game");
  EXPECT_TRUE(player.sees("Search Player"));
}

TEST_P(FirstSteps, LetThoseGoOnWhoHaveComeByALink) {
  signUp();
  EXPECT_EQ(seen(), Steps{0});
  // The link reaches the new game page without the tap that step 0 asks for, so that step must
  // give way to step 13.
  DeepLinkManager::onDeepLinkActivated("xeldp://go?ui!newgame");
  player.see("Random Opponent");
  EXPECT_EQ(seen(), Steps{13});
  goOn();
  player.tap("Random Opponent");
  player.see("Board");
  EXPECT_EQ(seen(), Steps{2});
  player.back();
  EXPECT_EQ(seen(), Steps{1});
  press("My Turn");  // what it says is done with it
  leave();
  EXPECT_EQ(seen(), Steps{});
}

// Also when the step was there for another game and nobody has done it.
TEST_P(FirstSteps, PointAtNoButtonWhileTheOpponentPlays) {
  PlayerClient other(server.settings(), GetParam());
  other.signUp();
  signUp();
  player.tap("New Game");
  player.see("Board");
  EXPECT_EQ(seen(), Steps{2});
  player.back();
  EXPECT_EQ(seen(), Steps{1});
  goOn();
  // The player invites, so the other has the first move. Step 2 was shown above but not carried
  // out, and it must not appear on this board.
  me().GameInvite(other.id, {}, {}, false);
  player.settle();
  // The invitation was sent past the screen, so the list has to be told to show the new match.
  Stage::get().find<MainScene>()->UpdateGameList();
  player.scrollTo("Opponent's Turn");
  player.tap("Opponent's Turn");
  player.see("Board");
  EXPECT_EQ(seen(), Steps{});
}

TEST_P(FirstSteps, LeadBackOnlyWhileTheOpponentPlays) {
  server.opponents(false);
  PlayerClient other(server.settings(), GetParam());
  other.signUp();
  const int64_t game =
      other.data("/game/random", {{"extra_game", "0"}, {"view_ad", "0"}})["game"]["id"].toInt64();
  signUp();
  // With every other step passed, whatever seen() returns below is about step 17 alone.
  TutorialProgressFile::SetAll(true);
  TutorialProgressFile::Set("17", false);
  player.tap("New Game");
  player.see("Board");
  EXPECT_EQ(seen(), Steps{17});
  match.waitForChannel();
  other.playRound(game, 1);
  match.waitForTurn();
  EXPECT_EQ(seen(), Steps{});
  // The first call answers the round that the other has opened, the second opens the next one.
  // That hands the move back, and step 17 returns because nobody has dismissed it.
  match.playRound(2);
  match.playRound(2);
  EXPECT_EQ(seen(), Steps{17});
  other.data("/game/giveup", {{"game_id", std::to_string(game)}});
  hear("Code_110");
  press("OK");
  EXPECT_EQ(seen(), Steps{}) << "over the result";
  picture(std::string("first_steps/result-") + GetParam());
  leave();
  press("Finished Game");
  EXPECT_EQ(seen(), Steps{});
}

TEST_P(FirstSteps, ExplainWhatAPlayerLooksAt) {
  signUp();
  player.tap("New Game");
  player.see("Board");
  EXPECT_EQ(seen(), Steps{2});
  goOn();
  press("Info Button");
  player.tap("Close");
  EXPECT_EQ(seen(), Steps{5});
  goOn();
  player.tap("Chat");
  EXPECT_EQ(seen(), Steps{6});
  goOn();
  leave();
  player.back();
  EXPECT_EQ(seen(), Steps{1});
  goOn();
  player.tap("New Game");
  EXPECT_EQ(seen(), Steps{13});
  goOn();
  player.scrollTo("Search Player");
  player.tap("Search Player");
  EXPECT_EQ(seen(), Steps{11});
  player.type("Player's Name", "liam");
  EXPECT_EQ(seen(), Steps{});
  // Step 12 counts as passed although seen() has found nothing: typing a name has already done
  // what it would explain.
  EXPECT_TRUE(TutorialManager::PassedTut("12"));
}

TEST_P(FirstSteps, ShowThatAnswersCanBeSeenAgain) {
  signUp();
  TutorialProgressFile::SetAll(true);
  TutorialProgressFile::Set("20", false);
  for (int i = 0; i < 3; ++i) {  // not before the third game
    // Shared with the callback, which may still be held when this pass of the loop is over.
    auto answered = std::make_shared<bool>(false);
    me().StartRandomGame([answered](const Json&) { *answered = true; }, {}, false);
    player.stepUntil([answered] { return *answered; }, "a game");
  }
  restart();
  player.tap("My Turn");
  player.see("Board");
  match.playRound(2);
  EXPECT_EQ(seen(), Steps{20});
}

// The language ends up in the name of the test, as in LeadThroughTheFirstMatch/fa, so a failure
// shows which edition it concerns.
INSTANTIATE_TEST_SUITE_P(Languages, FirstSteps, testing::Values("ar", "fa", "en"),
                         [](const auto& language) { return std::string(language.param); });

}  // namespace
}  // namespace velmora
