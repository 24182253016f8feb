#pragma once
#include "features/record/record_gameplay.h"
#include "support/customer.h"

namespace velmora {

// A player who may play record mode, and knows the right answers.
struct RecordPlayer : Customer {
  explicit RecordPlayer(const std::string& language = "ar") : Customer(language) {}
  void SetUp() override {
    Customer::SetUp();
    server.setPlayer(me().id, "level", 5);
    server.setPlayer(me().id, "coins", 2000);
    restart();
    press("Record");
  }

  RecordGameplay& game() const { return *Stage::get().find<RecordGameplay>(true); }
  int score() const { return std::stoi(game().CurrentRecord->text()); }
  float timeLeft() const { return game().choicePanel->timer->secondsLeft(); }
  int right() { return server.rightChoice(me().id); }
  int wrong(int which = 1) { return (right() - 1 + which) % 4 + 1; }

  void start() {
    player.tap("Start Record");
    seeQuestion();
  }
  // Past whatever stands before it, with its hints ready.
  void seeQuestion() {
    player.stepUntil([this] { return game().IsQuestionOpen() || player.sees("Enter Zone"); }, "a question");
    player.step(0.55);
    if (!player.sees("Enter Zone")) return;
    player.tap("Enter Zone");
    player.stepUntil([this] { return game().IsQuestionOpen(); }, "the zone's first question");
    player.step(0.55);
  }
  // And the clock runs again.
  void help(const char* hint) {
    player.tap(hint);
    player.stepUntil([this] { return game().choicePanel->timer->isTimerBegan(); }, "help");
    player.step(0.5);
  }
  void choose(int choice) { player.tap("Choice " + std::to_string(choice)); }
  void goOn() {
    player.see("Go On");
    player.step(0.15);  // the offer that it may follow has closed
    player.tap("Go On");
  }
  void answer(bool correctly) {
    seeQuestion();
    choose(correctly ? right() : wrong());
  }
  void answerRight(int times) {
    for (int i = 0; i < times; ++i) {
      answer(true);
      goOn();
    }
  }
  // Until the rockets are used up and a wrong answer ends the game.
  void fall() {
    for (int left = rockets(); left > 0; --left) {
      answer(false);
      goOn();
    }
    answer(false);
  }
  int rockets() const {
    int left = 0;
    for (const auto& rocket : game().rockets) left += rocket->picture().name == "Images/record/rocketOn";
    return left;
  }
};

}  // namespace velmora
