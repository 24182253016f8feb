/*
 * Plays a whole tournament game while its requests are disturbed, and notes each answer the player
 * was seen to give. In the end the server's account of the game must agree with these notes,
 * question by question, and with the score.
 */
#include <map>

#include "support/disturbed.h"
#include "support/tournament_fixture.h"

using namespace velmora;

namespace {

struct DisturbedTournament : Disturbed<TournamentPlayer> {
  std::map<std::string, int> given;  // what the player was seen to answer, by question

  static TournamentController* shown() { return Stage::get().find<TournamentController>(); }
  static bool over() {
    return shown() && shown()->gameSession && shown()->gameSession->response.data.tournament.my_turn_played;
  }

  void rememberAnswers() {
    // After a disturbance the page, its session or the game may be missing for a while; then there
    // is nothing to note.
    if (!shown() || !shown()->gameSession || !shown()->gameSession->gameModel) return;
    auto& game = play.game();
    for (int i = 0; i < game.CurrQuestionIndex(); ++i)
      if (const auto& question = game.GetQuestion(i);
          question.status != tournament::TournamentQuestionStatus::NOT_CHOOSED) {
        // emplace keeps an earlier entry, so an answer that changes afterwards fails here. The
        // first choice, index 0, is noted as 1, because the review below counts only numbers above
        // 0 as answers.
        EXPECT_EQ(given.emplace(question.id_enc, question.userAnswerIndex + 1).first->second,
                  question.userAnswerIndex + 1)
            << log;
      }
  }
};

}  // namespace

TEST_F(DisturbedTournament, EndsWithEveryAnswerCountedOnce) {
  joinFull();
  // The limit makes a game that is stuck fail at the assertion below instead of running on.
  for (int moves = 0; !over() && moves < 3000; ++moves) {
    disturbQuestions({"/tournament/submit", "/tournament/submit", "/tournament/play", "/tournament/fetch"});
    player.step(any(6) * 0.1);
    actOnQuestions({"Tournament Game"});
    rememberAnswers();
  }
  ASSERT_TRUE(over()) << log;
  loseNothingMore();
  for (player.settle(); !SceneNavigator::IsAtMainScreen(); player.settle()) player.back();
  const int coinsLeft = coins();
  restart();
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
  player.settle();
  EXPECT_EQ(counted, given) << log;
  EXPECT_EQ(page().gameSession->GetPlayerData(me().id)->score, right) << log;
}
