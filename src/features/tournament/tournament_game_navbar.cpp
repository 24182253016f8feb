#include "features/tournament/tournament_game_navbar.h"

#include "engine/describe.h"

namespace velmora {

static const Registered<TournamentGameNavbar> type("TournamentGameNavbar");

void TournamentGameNavbar::Setup(int totalQuestions, int best) {
  totalText_ = std::to_string(totalQuestions);
  highestScore->setText(std::to_string(best));
  SetActive(true);
}

void TournamentGameNavbar::SetCurrentQuestion(int number) {
  questionNumber->setText(std::to_string(number) + "/" + totalText_);
}

void TournamentGameNavbar::describe(Describe& t) {
  using N = TournamentGameNavbar;
  t.members<&N::highestScore, &N::playerScore, &N::questionNumber>();
}

}  // namespace velmora
