#pragma once
#include "app/match_player.h"
#include "core/clock.h"
#include "engine/preferences.h"
#include "features/match/round_screen.h"
#include "model/games/current_game_holder.h"
#include "support/game_fixture.h"
#include "ui/loading.h"
#include "ui/theme_colors.h"
#include "ui/tutorial_progress_file.h"

namespace velmora {

// A new player on the page of a new game, whose first round is theirs to open.
struct RoundTest : Game {
  MatchPlayer match{player};

  RoundTest() {
    signUp();
    TutorialProgressFile::SetAll(true);
    player.step(0.1);
    match.tap("New Game");
    player.see("Board");
    player.settle();
  }

  PvpGame& game() const { return *CurrentGameHolder::Game; }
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
    player.see("Board");
    player.settle();
  }

  void minimise(double seconds) {
    Stage::get().pause(true);
    Clock::advance(seconds);
    Stage::get().pause(false);
    player.step();
  }
  // The program ends, and the player opens it and the game again.
  void restart(bool crash = false) {
    const int64_t id = game().id;
    const std::string opponent = game().opponent.username;
    close();
    if (crash) Preferences::remove("isRoundSuspended" + std::to_string(id));  // only a proper end writes it
    open();
    seeMainScreen();
    player.step(1);
    if (player.sees("Shade")) player.back();  // the game asks to be rated
    player.settle();
    match.tap(opponent);
    player.see("Board");
    player.settle();
  }
};

}  // namespace velmora
