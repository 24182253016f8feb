/*
 * Shows the score, the best score and the question number during a game. Setup() comes first, as
 * the other methods use the total and the best score it keeps.
 */
#include "features/tournament/tournament_game_navbar.h"

#include <algorithm>

#include "engine/describe.h"

namespace velmora {

static const Registered<TournamentGameNavbar> type("TournamentGameNavbar");

void TournamentGameNavbar::Setup(int totalQuestions, int best) {
  totalText_ = std::to_string(totalQuestions);
  best_ = best;
  SetActive(true);
}

void TournamentGameNavbar::SetPlayerScore(int score) {
  playerScore->setText(std::to_string(score));
  // With a best of 7, a score of 5 shows 7 and a score of 8 shows 8.
  highestScore->setText(std::to_string(std::max(best_, score)));
}

void TournamentGameNavbar::SetCurrentQuestion(int number) {
  questionNumber->setText(std::to_string(number) + "/" + totalText_);
}

void TournamentGameNavbar::describe(Describe& t) {
  using N = TournamentGameNavbar;
  t.members<&N::highestScore, &N::playerScore, &N::questionNumber>();
}

}  // namespace velmora
