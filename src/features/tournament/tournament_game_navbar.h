#pragma once
#include "engine/label.h"
#include "engine/node.h"

namespace velmora {

// The head of a tournament's game: the best result so far, the player's own, and which question it is. The
// template "tournament_game_bar" holds it.
class TournamentGameNavbar : public Component {
 public:
  Ref<Label> highestScore, playerScore, questionNumber;

  void Setup(int totalQuestions, int best);
  void SetPlayerScore(int score);
  void SetCurrentQuestion(int number);  // from 1
  void SetActive(bool active) { node().setActive(active); }

  static void describe(Describe& t);

 private:
  std::string totalText_;
  int best_ = 0;  // of the others
};

}  // namespace velmora
