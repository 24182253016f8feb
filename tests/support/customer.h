#pragma once
#include "support/game_fixture.h"
#include "ui/tutorial_progress_file.h"

namespace velmora {

// A player past the first steps, who knows the way to the shop.
struct Customer : Game {
  using Game::Game;
  void SetUp() override {
    signUp();
    TutorialProgressFile::SetAll(true);
    restart();
  }
  virtual void restart() {
    close();
    open();
    seeMainScreen();
    leaveRating();
  }
  void leaveRating() {
    player.step(1);
    if (player.sees("RateUp_ItsGood")) player.back();
    player.settle();
  }
  void openShop() {
    player.tap("Coins");
    player.settle();
  }
  void leave() {
    player.back();
    player.settle();
  }
  int coins() const { return me().coin->amount; }
};

}  // namespace velmora
