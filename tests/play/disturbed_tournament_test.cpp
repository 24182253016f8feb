/*
 * Plays a tournament with random taps while the app is killed, sent away, led elsewhere by links
 * and cut off from replies. Each move disturbs, lets a little time pass, acts and then notes the
 * answers seen so far. When the player's turn counts as played, the review of the questions must
 * hold the same answers, and the score and the coins must agree with them after a restart.
 */
#include <map>

#include "features/settings/deep_link_manager.h"
#include "support/disturbed.h"
#include "support/tournament_fixture.h"
#include "ui/loading.h"

using namespace velmora;

namespace {

struct DisturbedTournament : Disturbed<TournamentPlayer> {
  std::map<std::string, int> given;  // what the player was seen to answer, by question

  static TournamentController* shown() { return Stage::get().find<TournamentController>(); }
  // Both the page and its session may be missing after a restart or a link, so each is checked
  // before the turn is read.
  static bool over() {
    return shown() && shown()->gameSession && shown()->gameSession->response.data.tournament.my_turn_played;
  }

  void disturb() {
    // any(n) gives 0 to n - 1. Eight of the 30 values disturb and the other 22 do nothing, so that
    // the game gets ahead between disturbances.
    switch (any(30)) {
      case 0:
        log += "away\n";
        return leaveFor(any(6) ? 4 : 300);
      case 1:
        log += "back\n";
        return player.back();
      case 2:
      case 3:
        log += "killed\n";
        return restart();
      case 4:
        return server.endTokens();
      case 5:
      case 6:
        return loseOneOf(
            {"/tournament/submit", "/tournament/submit", "/tournament/play", "/tournament/fetch"});
      case 7:
        return followLink(any(2) ? "settings" : "shop");
      default:
        return;
    }
  }
  void followLink(const std::string& page) {
    log += "a link to " + page + "\n";
    DeepLinkManager::onDeepLinkActivated("xeldp://go?ui!" + page);
    player.step(0.5 + any(3));
    player.stepUntil([] { return !Loading::IsActive(); }, "the page");
    // Leaves the page by Home or by going back, and also goes back where there is no Home to tap.
    if (any(2) || !tap("Home")) player.back();
  }
  void act() {
    static const char* const extras[] = {"Remove Two Hint", "Popular Answers Hint", "Answer Twice Hint",
                                         "Like", "Question Card"};
    if (Loading::IsActive()) return player.stepUntil([] { return !Loading::IsActive(); }, "a reply");
    if (any(4) == 0 && tap(extras[any(5)])) return;
    // The order matters, as the first thing that can be tapped ends the move: a message is closed
    // and an unsent round sent before anything new is begun.
    for (const auto& what :
         {std::string("OK"), std::string("Synchronize"), "Choice " + std::to_string(any(4) + 1),
          std::string("Continue"), std::string("Play"), std::string("Question Card"),
          std::string("Tournament Game")})
      if (tap(what)) return;
  }
  void rememberAnswers() {
    if (!shown() || !shown()->gameSession || !shown()->gameSession->gameModel) return;
    auto& game = play.game();
    // Stops before the current question, whose answer may not be settled yet.
    for (int i = 0; i < game.CurrQuestionIndex(); ++i)
      if (const auto& question = game.GetQuestion(i);
          question.status != tournament::TournamentQuestionStatus::NOT_CHOOSED) {
        // The index counts from 0 during play but from 1 in the review, where 0 means no answer.
        // So index 2 is kept as 3 to match.
        EXPECT_EQ(given.emplace(question.id_enc, question.userAnswerIndex + 1).first->second,
                  question.userAnswerIndex + 1)
            << log;
      }
  }
};

}  // namespace

TEST_F(DisturbedTournament, EndsWithEveryAnswerCountedOnce) {
  joinFull();
  for (int moves = 0; !over() && moves < 3000; ++moves) {
    disturb();
    player.step(any(6) * 0.1);
    act();
    rememberAnswers();
  }
  ASSERT_TRUE(over()) << log;
  for (player.settle(); !SceneNavigator::IsAtMainScreen(); player.settle()) player.back();
  const int coinsLeft = coins();
  restart();
  // What was shown before the restart must be what the server gives afterwards.
  EXPECT_EQ(coins(), coinsLeft) << log;
  press("Tournament Game");
  listen();
  std::map<std::string, int> counted;
  int right = 0;
  page().gameSession->GetQuestionsForReview(
      [&](const std::vector<tournament::Question>& all) {
        for (const auto& question : all) {
          if (question.userAnswerIndex > 0) counted[question.id_enc] = question.userAnswerIndex;
          right += question.userAnswerIndex == question.answer;
        }
      },
      {});
  // The review may arrive later and fills counted and right by reference, so the app has to settle
  // before they are compared.
  player.settle();
  EXPECT_EQ(counted, given) << log;
  EXPECT_EQ(page().gameSession->GetPlayerData(me().id)->score, right) << log;
}
