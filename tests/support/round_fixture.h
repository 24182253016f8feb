#pragma once
#include "features/match/round_screen.h"
#include "support/match_fixture.h"
#include "ui/loading.h"
#include "ui/theme_colors.h"

namespace velmora {

// A new player on the page of a new game, whose first round is theirs to open.
struct RoundTest : MatchTest {
  RoundTest() {
    signUp();
    knowTheGame();
    player.step(0.1);
    match.tap("New Game");
    seeBoard();
  }

  RoundModel& round() const { return *game().rounds.at(game().currentRoundIndex); }
  RoundQuestion& question(size_t index) const { return round().questions.at(index); }

  void openCategories() {
    match.tap("Play");
    player.see("Category 1");
    player.settle();
  }
  // To the first question that is still to be answered, with its clock running.
  void startRound() {
    match.openRound();
    match.turnCard();
  }
  // Coming back after a restart takes longer than a question, so its first one gets 100 seconds.
  void startLongRound() {
    match.openRound();
    question(0).time = 100;
    match.turnCard();
  }

  QuestionChoicesPanel& panel() const { return *Stage::get().find<QuestionChoicesPanel>(); }
  Choice& choice(int number) const { return *panel().choices.at(static_cast<size_t>(number - 1)); }
  float timeLeft(size_t index) const {
    return panel().timer->timerFill->fill() * static_cast<float>(question(index).time);
  }
  int right(size_t index) const { return question(index).correctAnswer; }
  int wrong(size_t index, int which = 1) const { return (right(index) - 1 + which) % 4 + 1; }
  void answer(int number) {
    player.see("Choice 1");
    player.tap("Choice " + std::to_string(number));
  }
  // The round's last question is answered; it is sent, or was to be.
  void finishRound() {
    match.goOn();
    seeBoard();
  }
};

}  // namespace velmora
