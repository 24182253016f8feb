#pragma once
#include "support/game_fixture.h"

namespace velmora {

// A player past the first steps, who knows the way to the shop.
struct Customer : Game {
  using Game::Game;
  void SetUp() override {
    signUp();
    knowTheGame();
    restart();
  }
  void openShop() { press("Coins"); }
};

}  // namespace velmora
