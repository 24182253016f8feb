#pragma once
#include "engine/player.h"
#include "engine/stage.h"
#include "features/tournament/tournament_controller.h"

namespace velmora {

// Plays the player's game in the tournament on screen, as a person would who knows the answers.
struct TournamentPlay {
  Player& player;

  static TournamentController& page() { return *Stage::get().find<TournamentController>(); }
  static TournamentGameModel& game() { return *page().gameSession->gameModel; }

  void start(const char* button = "Play") {
    player.tap(button);
    player.see("Tap_To_See_Question");
    player.settle();
    player.tap("Question Card");
    seeQuestion();
  }
  void seeQuestion() {
    player.see("Choice 1");
    player.step(0.6);
  }
  void choose(bool correctly) {
    const int right = game().CurrQuestion().answer;
    player.tap("Choice " + std::to_string(correctly ? right : right % 4 + 1));
  }
  void goOn() {
    player.see("Time Over");
    player.step(0.5);
    player.tap("Continue");
  }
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
