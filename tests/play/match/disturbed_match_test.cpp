/*
 * Plays a whole match with random taps while the player leaves, the game crashes, sessions end and
 * requests get lost. Each move may disturb, waits a moment, does the next sensible thing on
 * whatever screen is open and then notes the answers that can be seen. At the end those notes are
 * the measure: the score must match them before and after a restart, and the coins must not change
 * either. The log names what was done, so that a failure can be followed.
 */
#include <map>

#include "engine/preferences.h"
#include "model/games/current_game_holder.h"
#include "support/disturbed.h"
#include "support/game_fixture.h"
#include "ui/loading.h"

using namespace velmora;
using enum GameState;

namespace {

struct DisturbedMatch : Disturbed<Game> {
  int64_t id = 0;
  std::map<int64_t, int> given;  // what the player was seen to answer, by question

  // Null as long as no match has been opened since the start.
  static PvpGame* shown() { return CurrentGameHolder::Game.get(); }
  // And nothing starts anew.
  bool over() const { return shown() && shown()->state == FINISHED && !me().IsUnset(); }

  // Hides the method of Game in order to log the absence first.
  void leaveFor(double seconds) {
    log += "away for " + std::to_string(seconds) + "\n";
    Game::leaveFor(seconds);
  }
  void crash() {
    log += "crash\n";
    close();
    Preferences::remove("isRoundSuspended" + std::to_string(id));  // only a proper end writes it
    open();
    seeMainScreen();
  }
  void disturb() {
    // Eleven of the 30 numbers disturb and the other 19 do nothing, so the match still gets on.
    switch (any(30)) {
      case 0:
        return leaveFor(5);
      case 1:
        return leaveFor(95);
      case 2:
        return player.back();
      case 3:
        log += "restart\n";
        return restart();
      case 4:
        return crash();
      case 5:
        return server.endTokens();
      case 6:
      case 7:
      case 8:
        return loseOneOf({"/question/submit", "/game/setcategory", "/game/fetch"});
      case 9:
      case 10:
        return followLink(any(2) ? "settings" : "shop");
      default:
        return;
    }
  }

  bool tapOneOf(std::initializer_list<std::string_view> all) {
    // Stops at the first one that could be tapped, so the order of the names is their order of
    // importance.
    return std::ranges::any_of(all, [&](auto one) { return tap(one); });
  }
  void act() {
    // Seven entries, which any(7) in act() relies on.
    static const char* const extras[] = {"Freeze Hint",          "Remove Two Hint",   "Answer Twice Hint",
                                         "Popular Answers Hint", "Change Categories", "Like",
                                         "Question Card"};
    // Three times out of four it waits for the reply. Otherwise it goes on tapping while the game
    // is still loading.
    if (Loading::IsActive() && any(4))
      return player.stepUntil([] { return !Loading::IsActive(); }, "a reply");
    // Open questions come first, as they cover the rest. After that, one time in three, a random
    // extra is tried.
    if (tapOneOf({"No", "OK"}) || (any(3) == 0 && tap(extras[any(7)]))) return;
    if (player.sees("Board") && shown()->state == WAITING_FOR_OPPONENT_PLAYER) return waitForOpponent();
    // any(4) + 1 gives "Choice 1" to "Choice 4". The joined string lives until the whole condition
    // has been evaluated, so the view of it stays valid.
    if (tapOneOf({"Synchronize", "Play", "Continue", "Choice " + std::to_string(any(4) + 1), "Category 2"}))
      return;
    if (tapOneOf({"Question Card", "My Turn", "Finished Game"})) return;
    // On the list of games the row is found by the opponent's name.
    if (const auto game = me().GetGameById(id)) tap(game->opponent.username);
  }
  void waitForOpponent() {
    player.step(1);
    try {
      // Gives up after a short wait and pulls the page instead, so a lost event does not hold up
      // the match.
      player.waitFor([] { return shown()->state != WAITING_FOR_OPPONENT_PLAYER; }, "the opponent's move", 1);
    } catch (const std::runtime_error&) {  // the event came while nobody listened
      player.drag({540, 700}, {540, 1300});
      player.settle();
    }
  }
  void rememberAnswers() {
    if (!shown()) return;
    for (const auto& round : shown()->rounds)
      for (const auto& question : round->questions)
        if (const int choice = question.myAnswer.choice; question.myAnswer.isPlayed()) {
          // emplace keeps the first choice. If a question was seen with choice 2 and later shows
          // 3, the stored 2 is compared with 3 and the test fails.
          EXPECT_EQ(given.emplace(question.id, choice).first->second, choice) << log;
        }
  }
};

}  // namespace

TEST_F(DisturbedMatch, EndsWithEveryAnswerCountedOnce) {
  server.opponentsAnswer(0, 1);
  signUp();
  server.setPlayer(me().id, "coins", 5000);
  player.tap("New Game");
  player.see("Board");
  // Needed before the first disturbance, since crash() and act() both use it.
  id = shown()->id;
  knowTheGame();
  restart();
  server.answerAfter(0.02);
  // The limit ends a match that has got stuck, and the check after the loop then prints the log.
  for (int moves = 0; !over() && moves < 2000; ++moves) {
    disturb();
    // Between 0 and 0.7 seconds, so that taps also fall into animations and open requests.
    player.step(any(8) * 0.1);
    act();
    if (any(12) == 0) leaveFor(95);  // while the answer is on its way
    rememberAnswers();
  }
  ASSERT_TRUE(over()) << log;

  // A handle of its own keeps the finished match readable after its page has closed.
  const auto last = CurrentGameHolder::Game;
  for (player.settle(); !player.sees("Home"); player.settle()) player.back();
  // Taken before the restart, to see that the reward is not paid a second time.
  const int coins = me().coin->amount;
  int right = 0;
  for (const auto& round : last->rounds)
    for (const auto& question : round->questions) right += question.IsCorrectAnswer(given[question.id]);
  // Six rounds of three questions.
  EXPECT_EQ(given.size(), 18u);
  EXPECT_EQ(last->myScore, right) << log;
  restart();
  // After the restart the score comes from the server, which must have counted the same answers.
  EXPECT_EQ(me().GetGameById(id)->myScore, right) << log;
  EXPECT_EQ(me().coin->amount, coins) << log;
}
