#pragma once
#include "engine/player.h"

namespace velmora {

// Plays the match on screen as a person would, through its own pages.
class MatchPlayer {
 public:
  explicit MatchPlayer(Player& player) : player_(player) {}

  // One round from its first tap until the game's page is back, with so many right answers.
  void playRound(int correct);
  // The same in steps. Opening ends before the first question's card.
  void openRound();
  void turnCard();
  void answer(bool correctly);
  void goOn();

  void waitForChannel();            // the opponent may move at once, and nobody hears of it before that
  void waitForTurn();               // or for the end of the game
  void tap(std::string_view what);  // puts first steps that lie over it out of the way

 private:
  void closeTips();

  Player& player_;
};

}  // namespace velmora
