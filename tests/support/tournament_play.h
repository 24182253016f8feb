#pragma once
#include "engine/stage.h"
#include "features/tournament/tournament_controller.h"
#include "support/question_play.h"

namespace velmora {

// Plays the player's game in the tournament on screen, as a person would who knows the answers.
struct TournamentPlay : QuestionPlay {
  static TournamentController& page() { return *Stage::get().find<TournamentController>(); }
  static TournamentGameModel& game() { return *page().gameSession->gameModel; }

  void choose(bool correctly) { QuestionPlay::choose(game().CurrQuestion().answer, correctly); }
  // What is left of it, until the tournament's page is back.
  void playOn(int correct) {
    while (true) {
      const bool last = game().CurrQuestionIndex() + 1 == game().TotalQuestionsCount();
      choose(correct-- > 0);
      goOn();
      if (last) break;
      seeQuestion();
    }
    player.see("TournamentRanking");
    player.settle();
  }
};

}  // namespace velmora
