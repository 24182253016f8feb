#pragma once
#include <string>

#include "engine/player.h"

namespace velmora {

// Somebody before a game that asks one question after the other.
struct QuestionPlay {
  Player& player;

  // From the page of the game to its first question.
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
  void choose(int right, bool correctly) {
    player.tap("Choice " + std::to_string(correctly ? right : right % 4 + 1));
  }
  void goOn() {
    player.see("Time Over");
    player.step(0.5);
    player.tap("Continue");
  }
  void help(const char* hint) {
    player.tap(hint);
    player.step(0.7);
  }
};

}  // namespace velmora
