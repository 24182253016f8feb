/*
 * Plays whole matches through the pages until the state is FINISHED. The one test runs once for
 * each Ending, whose numbers decide how well both sides answer and what title, scores and coins
 * must come out.
 */
#include "app/match_player.h"
#include "model/current_game_holder.h"
#include "support/game_fixture.h"

using namespace velmora;
using enum GameState;

namespace {

// A new player's games against the server's own opponents, through the real pages.
struct Match : Game {
  MatchPlayer match{player};

  PvpGame& game() const { return *CurrentGameHolder::Game; }
  void start(int opponentCorrect) {
    server.opponentsAnswer(0, opponentCorrect);
    signUp();
    player.tap("New Game");
    player.see("Board");
  }
  void playOn(int correct) {
    while (!over()) {
      match.playRound(correct);
      // Asked again because no further turn comes after the last round, and waiting for one would
      // fail.
      if (!over()) match.waitForTurn();
    }
  }
  bool over() const { return game().state == FINISHED; }
};

struct Ending {
  const char* title;
  // Right answers in a round, not in the match: 2 and 1 end at 12 to 6 after six rounds.
  int mine, theirs;
  int coins;
};
void PrintTo(const Ending& end, std::ostream* out) { *out << end.title; }

struct WholeMatch : Match, testing::WithParamInterface<Ending> {};

TEST_P(WholeMatch, OfSixRounds) {
  const Ending& end = GetParam();
  start(end.theirs);
  // Read before the first round, since the prize is checked as a difference.
  const int coins = me().coin->amount;
  playOn(end.mine);
  picture(std::string("match/") + end.title);
  EXPECT_TRUE(player.sees(end.title));
  EXPECT_EQ(game().rounds.size(), 6u);
  EXPECT_EQ(game().myScore, 6 * end.mine);
  EXPECT_EQ(game().opponent.score, 6 * end.theirs);
  EXPECT_EQ(me().coin->amount, coins + end.coins);

  // The server has seen the same game.
  player.back();
  seeMainScreen();
  EXPECT_TRUE(player.sees(end.title));
}

INSTANTIATE_TEST_SUITE_P(Endings, WholeMatch,
                         testing::Values(Ending{"You_Win", 2, 1, 20}, Ending{"You_Lose", 0, 2, 5},
                                         Ending{"We_You_Tie", 1, 1, 10}),
                         [](const auto& info) { return std::string(info.param.title); });

}  // namespace
