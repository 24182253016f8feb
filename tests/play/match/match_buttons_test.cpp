/*
 * Tests the buttons of a match page and how the page copes with an opponent who acts at an awkward
 * moment. SetUp lets another account start a game, which the player then joins, and that account
 * plays the first round. The tests take turns between match, which taps on the player's screen,
 * and other, which goes straight to the server. Turning the broker off keeps events away, so that
 * the page has to find out by asking. As rounds alternate, whoever answers a round opens the next
 * one.
 */
#include "engine/preferences.h"
#include "features/match/game_page.h"
#include "features/new_game/invite_popup.h"
#include "support/match_fixture.h"
#include "ui/guide_view.h"
#include "ui/pages.h"

using namespace velmora;
using enum GameState;

namespace {

// A game's page, against somebody else before another screen.
struct MatchButtons : MatchTest {
  PlayerClient other{server.settings()};

  void SetUp() override {
    server.opponents(false);
    signUp();
    other.signUp();
    other.load();
    // Comes before the player's tap, so that New Game finds this open game and both play the same
    // one.
    other.startGame();
    player.tap("New Game");
    seeBoard();
    knowTheGame();
    // The other's first round is announced by an event, so the channel must be open before it is
    // played.
    match.waitForChannel();
    other.playRound(game().id, 1);
  }
  // Goes the full way through the question, so that a test can repeat it after a refusal.
  void confirm(const char* button, const std::string& question) {
    match.tap(button);
    player.settle();
    EXPECT_TRUE(player.sees(question)) << button;
    press("Yes");
  }
};

}  // namespace

TEST_F(MatchButtons, GivingUpIsAskedAndRefusalsAreTold) {
  refuse("/game/giveup", [&] { confirm("Give Up", "Do_You_Want_To_GiveUp"); });
  confirm("Give Up", "Do_You_Want_To_GiveUp");
  EXPECT_EQ(game().state, GIVE_UP);
  EXPECT_TRUE(player.sees("You_Give_Up"));
  other.event(5);
}

TEST_F(MatchButtons, NobodyPlaysOnInAMatchThatWasGivenUpThoughTheConnectionBreaks) {
  match.waitForTurn();
  // Giving up itself succeeds here, and the fetch is what fails. The page must still show the end
  // and offer no further round.
  refuse("/game/fetch", [&] { confirm("Give Up", "Do_You_Want_To_GiveUp"); });
  EXPECT_TRUE(player.sees("You_Give_Up"));
  EXPECT_FALSE(player.sees("Play"));
  leave();
  EXPECT_TRUE(player.sees("Finished"));
}

TEST_F(MatchButtons, AMatchThatWasGivenUpIsOverWhateverWasAskedBefore) {
  match.waitForTurn();
  match.playRound(2);
  match.playRound(2);
  player.step(1);
  // Starts a fetch whose reply is still on its way when the player gives up. Its older state must
  // not bring the match back to life.
  askSlowly("/game/fetch", [] { MessagePipe::CreateEvent(PushEventType::TUNED_IN, Json::object(), false); });
  player.tap("Give Up");
  player.step(0.5);
  player.tap("Yes");
  player.settle();
  EXPECT_TRUE(player.sees("You_Give_Up"));
}

TEST_F(MatchButtons, ARoundThatComesWhileThePageSlidesInIsTheNextOne) {
  match.waitForTurn();
  match.playRound(2);
  match.playRound(2);
  // Answers the second round, which the player opened. The third follows below, once the page has
  // begun to open.
  other.playRound(game().id, 1);
  player.back();
  player.step(1);  // the list listens
  match.tap(other.name);
  // Goes on as soon as the page exists, without waiting for it to settle, so that the next round
  // falls into its opening.
  player.stepUntil([] { return Stage::get().find<GameSceneController>() != nullptr; }, "the game's page");
  other.playRound(game().id, 1);
  getOnline();
  player.step(1);
  match.playRound(1);
  EXPECT_EQ(game().rounds.size(), 4u);
  // The player's rounds brought 2 + 2 + 1 points. The fourth round is the one that the player may
  // open next.
  EXPECT_EQ(game().myScore, 5);
}

TEST_F(MatchButtons, AnEventThatGotLostLeavesNoGapOnTheBoard) {
  match.waitForTurn();
  match.playRound(2);
  match.playRound(2);
  player.step(1);
  server.broker(false);
  player.waitFor([] { return !Stage::get().find<Mqtt>()->IsTunedIn(); }, "the end of the channel");
  // Ends the second round and then opens the third, both unheard by the player.
  other.playRound(game().id, 3);
  other.playRound(game().id, 1);
  // The first fetch after the channel returns is lost as well, so the page has to ask a second
  // time.
  server.loseRequest("/game/fetch");
  server.broker(true);
  player.waitFor([] { return Stage::get().find<Mqtt>()->IsTunedIn(); }, "the channel");
  player.settle();
  player.step(2);  // the page asks again
  match.waitForTurn();
  ASSERT_EQ(game().rounds.size(), 3u);
  // The second round lies in the middle. Adding just the newest round would leave it without the
  // opponent's answers.
  EXPECT_TRUE(game().rounds[1]->HasOpponentAnswered());
}

TEST_F(MatchButtons, AReplyMayComeAfterTheGameHasStartedAnew) {
  match.waitForTurn();
  // The lost answers are what makes the page offer to synchronize.
  server.loseRequest("/question/submit");
  match.playRound(3);
  server.answerAfter(0.1);
  player.tap("Synchronize");
  // Left for so long that the reply to the tap above meets a game that has started anew.
  leaveFor(95);
  seeMainScreen();
  EXPECT_TRUE(player.sees("New Game"));
}

TEST_F(MatchButtons, AnOpponentWhoLeavesIsSeenAtOnceWhateverIsOpen) {
  match.waitForTurn();
  // Leaves the question open while the opponent gives up, so that its Yes comes too late.
  match.tap("Give Up");
  player.settle();
  other.data("/game/giveup", {{"game_id", std::to_string(game().id)}});
  player.waitFor([&] { return game().hasEnded(); }, "the opponent's move");
  player.settle();
  EXPECT_TRUE(player.sees("You_Win"));
  EXPECT_FALSE(player.sees("Play"));
  press("Yes");  // too late
  EXPECT_TRUE(player.sees("Code_110"));
  leave();
  EXPECT_EQ(game().state, STATE_OPPONENT_GIVEUP);
  EXPECT_TRUE(player.sees("Again"));
}

TEST_F(MatchButtons, NobodyGivesUpAMatchThatHasEnded) {
  match.waitForTurn();
  server.broker(false);
  // With the broker off the page does not know of this and still lets the player ask to give up.
  other.data("/game/giveup", {{"game_id", std::to_string(game().id)}});
  confirm("Give Up", "Do_You_Want_To_GiveUp");
  EXPECT_EQ(game().state, STATE_OPPONENT_GIVEUP);
  EXPECT_TRUE(player.sees("You_Win"));
}

TEST_F(MatchButtons, AnOpponentWhoLeavesDuringARoundHasLost) {
  match.waitForTurn();
  match.openRound();
  match.turnCard();
  other.data("/game/giveup", {{"game_id", std::to_string(game().id)}});
  // Three right answers that are sent to a match which is already over. The server refuses them,
  // so the score stays 0.
  for (int i = 0; i < 3; ++i) {
    match.answer(true);
    match.goOn();
  }
  player.see("Board");
  player.step(1);
  player.settle();
  EXPECT_TRUE(player.sees("Code_110"));
  press("OK");
  EXPECT_EQ(game().state, STATE_OPPONENT_GIVEUP);
  EXPECT_TRUE(player.sees("You_Win"));
  EXPECT_TRUE(player.sees("Again"));
  EXPECT_EQ(game().myScore, 0);  // so it has no answers either
  EXPECT_FALSE(game().rounds.back()->isPlayed());
  picture("match/left_during_round");
}

TEST_F(MatchButtons, TheOpponentsFaceLeadsToTheirProfile) {
  refuse("/player/statistics", [&] {
    match.tap("Opponent's Profile");
    player.settle();
  });
  press("Opponent's Profile");
  EXPECT_EQ(SceneNavigator::GetCurrentStateName(), "Profile Page");
  EXPECT_TRUE(player.sees(game().opponent.username));
}

TEST_F(MatchButtons, FriendsCanBeInvitedAfterEveryTwentiethRound) {
  match.waitForTurn();
  // The next round is the twentieth and brings the popup. The one after it must not.
  Preferences::setInt("invitePopupCounter", 19);
  match.playRound(3);
  EXPECT_TRUE(player.sees("Invite"));
  picture("match/invite");
  player.tap("Invite");
  player.see("ShareSheet");
  leave();
  match.playRound(3);
  EXPECT_FALSE(player.sees("Invite"));

  // Other editions don't share the code at once.
  InvitePopup::Show(Stage::get().find<GameSceneController>()->node().parent(), false);
  player.settle();
  picture("match/invite_by_page");
  press("Share");
  EXPECT_TRUE(player.sees("Your_Invitation_Code"));
}

TEST_F(MatchButtons, TheOpponentCanBecomeAFriendAndPlayAgain) {
  confirm("Add Friend", "هل تريد إرسال طلب صداقة إلى " + other.name + "؟");
  other.event(8);
  EXPECT_FALSE(player.sees("Add Friend"));

  match.waitForTurn();
  match.playRound(2);
  // Without a word from the server, pulling the page brings the news, and the way back the reward.
  const int coins = me().coin->amount;
  server.broker(false);
  other.data("/game/giveup", {{"game_id", std::to_string(game().id)}});
  // Pulls the page down, which makes it ask the server.
  player.drag({540, 700}, {540, 1300});
  player.settle();
  EXPECT_TRUE(player.sees("You_Win"));
  server.broker(true);
  leave();
  // The win is worth 20 coins, and they show once the match has been left.
  EXPECT_EQ(me().coin->amount, coins + 20);

  press("Finished Game");
  confirm("Again", "Sure_You_Want_To_Start_New_Free_Game");
  EXPECT_TRUE(player.sees("New Game"));
  // Counts on the server numbering its games one after the other, with no other game started in
  // between.
  EXPECT_EQ(me().GetGameById(game().id + 1)->state, WAITING_FOR_ACCEPTION);
  press("Finished Game");
  // The first request is still waiting to be accepted, so a second one to the same opponent is
  // turned down.
  match.tap("Again");
  player.settle();
  EXPECT_TRUE(player.sees("you_have_duplicate_game"));
}
