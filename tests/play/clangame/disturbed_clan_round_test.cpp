/*
 * Plays clan rounds at random while calls get lost and the app is disturbed, until nothing is left
 * to play or send. What the player was seen to answer is then compared with what the server has
 * stored. The log of random moves is attached to the checks, so a failure tells how it came about.
 */
#include <map>

#include "support/clan_round_fixture.h"
#include "support/disturbed.h"

using namespace velmora;

namespace {

struct DisturbedClanRound : Disturbed<ClanRoundPlayer> {
  std::map<int64_t, int> given;  // what the player was seen to answer, by question

  void restart() override { Customer::restart(); }  // something may keep the player from the game
  // Nothing is left to be played or sent.
  bool over() const {
    // While loading, or away from the game page, there are no buttons to find, which would look
    // like the end.
    if (Loading::IsActive() || !Stage::get().find<ClanGamePageController>()) return false;
    for (const auto* round : Stage::get().root().allInChildren<ClanGameRoundController>())
      if (round->playButton->node().active()) return false;
    return true;
  }
  void rememberAnswers() {
    const auto* shown = Stage::get().find<ClanGamePlayController>();
    if (!shown || !shown->round) return;
    for (const auto& answer : shown->round->myResults) {
      if (answer.choice <= 0) continue;
      // emplace keeps the first choice for a question. If 3 was seen once and 1 turns up later,
      // the comparison fails.
      EXPECT_EQ(given.emplace(answer.questionId, answer.choice).first->second, answer.choice) << log;
    }
  }
};

}  // namespace

TEST_F(DisturbedClanRound, EndsWithEveryAnswerCountedOnce) {
  for (int moves = 0; !over() && moves < 3000; ++moves) {
    disturbQuestions({"/clan/game/submit", "/clan/game/submit", "/clan/game/play", "/clan/game/fetch"});
    player.step(any(6) * 0.1);
    actOnQuestions({"Clan Game", "Clan"});
    rememberAnswers();
  }
  ASSERT_TRUE(over()) << log;
  // From here on calls must get through, or the comparison itself would be disturbed.
  loseNothingMore();
  const std::string shown = score();
  player.settle();
  for (int steps = 0; !SceneNavigator::IsAtMainScreen(); ++steps) {
    ASSERT_LT(steps, 20) << "no way back\n" << log;
    leave();
  }
  const int coinsLeft = coins();
  restart();
  openGame();
  EXPECT_EQ(coins(), coinsLeft) << log;
  std::map<int64_t, int> counted;
  int right = 0;
  // The second client takes over the app's present token to read the game as the same player.
  self.accessToken = Network::accessToken();
  const Json game = self.clanGame(CurrentGameHolder::CurrentClan->currentGame->gameId);
  for (const auto& round : game["rounds"].items())
    for (const auto& answer : round["my_results"].items()) {
      if (answer["answer"].toInt() > 0) counted[answer["question_id"].toInt64()] = answer["answer"].toInt();
      right += answer["status"].toInt() == 1;
    }
  // Equal maps rule out both a lost answer and one that the player never gave.
  EXPECT_EQ(counted, given) << log;
  EXPECT_EQ(shown, std::to_string(right)) << log;
  EXPECT_EQ(score(), shown) << log;
}
