#include "support/match_fixture.h"

using namespace velmora;
using enum GameState;

namespace {

// A new player's games against the server's own opponents, through the real pages.
struct Match : MatchTest {
  void start(int opponentCorrect) {
    server.opponentsAnswer(0, opponentCorrect);
    signUp();
    player.tap("New Game");
    player.see("Board");
  }
  void playOn(int correct) {
    while (!over()) {
      match.playRound(correct);
      if (!over()) match.waitForTurn();
    }
  }
  bool over() const { return game().state == FINISHED; }
};

struct Ending {
  const char* title;
  int mine, theirs;
  int coins;
};
void PrintTo(const Ending& end, std::ostream* out) { *out << end.title; }

struct WholeMatch : Match, testing::WithParamInterface<Ending> {};

TEST_P(WholeMatch, OfSixRounds) {
  const Ending& end = GetParam();
  start(end.theirs);
  const int coins = me().coin->amount;
  playOn(end.mine);
  picture(std::string("match/") + end.title);
  EXPECT_TRUE(player.sees(end.title));
  EXPECT_EQ(game().rounds.size(), 6u);
  EXPECT_EQ(game().myScore, 6 * end.mine);
  EXPECT_EQ(game().opponent.score, 6 * end.theirs);
  EXPECT_EQ(me().coin->amount, coins + end.coins);
  EXPECT_TRUE(player.sees("+" + std::to_string(end.coins)));

  // The server has seen the same game.
  player.back();
  seeMainScreen();
  EXPECT_TRUE(player.sees(end.title));
  EXPECT_EQ(me().weeklyScore, me().score);
}

INSTANTIATE_TEST_SUITE_P(Endings, WholeMatch,
                         testing::Values(Ending{"You_Win", 2, 1, 20}, Ending{"You_Lose", 0, 2, 5},
                                         Ending{"We_You_Tie", 1, 1, 10}),
                         [](const auto& info) { return std::string(info.param.title); });

}  // namespace

namespace {

// A match in which nothing goes smoothly.
struct InterruptedMatch : Match {
  const RoundQuestion& question(size_t index) const { return game().CurrentRound()->questions[index]; }
  void answerAll(int from = 0) {
    for (int i = from; i < 3; ++i) {
      match.answer(true);
      match.goOn();
    }
    seeBoard();
  }
  void begin() {
    match.openRound();
    match.turnCard();
  }
};

}  // namespace

TEST_F(InterruptedMatch, LosesNoAnswerAndCountsNoneTwice) {
  start(1);
  knowTheGame();  // explanations stop the clock
  // Looks at another app, and tries to leave.
  begin();
  leaveFor(5);
  player.back();
  answerAll();
  EXPECT_EQ(game().myScore, 3);
  match.waitForTurn();

  // Stays away for too long.
  begin();
  leaveFor(100);
  match.goOn();
  answerAll(1);
  EXPECT_EQ(game().myScore, 5);

  // Closes the game in the middle of a question, which is lost, and between two questions.
  match.waitForTurn();
  begin();
  reopenMatch();
  EXPECT_EQ(question(0).myAnswer.choice, 0);
  begin();
  match.answer(true);
  player.see("Continue");
  reopenMatch();
  EXPECT_EQ(game().myScore, 6);
  begin();
  answerAll(2);
  EXPECT_EQ(game().myScore, 7);
  match.waitForTurn();

  // The connection breaks before the server has the round.
  server.loseRequest("/question/submit");
  match.playRound(3);
  EXPECT_EQ(game().state, SYNCHRONIZE);
  picture("match/not_sent");
  const std::string opponent = game().opponent.username;
  leave();
  restart();
  picture("match/not_sent_on_the_list");
  EXPECT_TRUE(player.sees("Synchronize"));
  EXPECT_EQ(me().games.at(0)->myScore, 10);
  match.tap(opponent);
  seeBoard();
  press("Synchronize");
  EXPECT_NE(game().state, SYNCHRONIZE);
  EXPECT_EQ(game().myScore, 10);
  match.waitForTurn();

  // And after that: then the opponent's next move says so.
  server.loseReply("/question/submit");
  match.playRound(3);
  player.step(1);
  player.waitFor([&] { return game().state == CAN_PLAY_SECOND; }, "the last round");
  EXPECT_EQ(game().myScore, 13);

  match.playRound(3);
  EXPECT_EQ(game().rounds.size(), 6u);
  EXPECT_EQ(game().myScore, 16);
  reopenMatch();  // the server has counted the same
  EXPECT_EQ(game().state, FINISHED);
  EXPECT_EQ(game().myScore, 16);
  EXPECT_EQ(game().opponent.score, 6);
}

// On a bad line the opponent's moves can be here before the reply that lets them happen.
TEST_F(InterruptedMatch, GoesOnWhenItsReplyComesLast) {
  start(1);
  knowTheGame();
  server.loseRequest("/question/submit");
  match.playRound(3);
  player.step(1);  // the page listens
  server.answerAfter(0.8);
  press("Synchronize");
  server.answerAfter(0);
  EXPECT_EQ(game().state, CAN_PLAY_SECOND);
  EXPECT_EQ(game().opponent.score, 1) << "what the opponent has in the open round stays hidden";
  match.playRound(2);
  EXPECT_EQ(game().state, CAN_PLAY_FIRST);
  EXPECT_EQ(game().myScore, 5);
  EXPECT_EQ(game().opponent.score, 2);
}

// The last question was open when the player closed the game, so coming back sends the round. The answer
// comes when the game has begun anew once more.
TEST_F(InterruptedMatch, ARoundMayBeTakenAfterALongAbsence) {
  start(1);
  knowTheGame();
  begin();
  for (int i = 0; i < 2; ++i) {
    match.answer(true);
    match.goOn();
  }
  player.see("Choice 1");
  player.step(1);
  const std::string opponent = game().opponent.username;
  close();
  open();
  seeMainScreen();
  const auto closed = CurrentGameHolder::Game;
  server.answerAfter(0.05);
  player.tap(opponent);
  player.waitFor([&] { return CurrentGameHolder::Game != closed; }, "the game");
  leaveFor(95);
  seeMainScreen();
  EXPECT_EQ(me().games.front()->myScore, 2);
}
