#pragma once
#include "app/match_player.h"
#include "model/games/current_game_holder.h"
#include "support/game_fixture.h"

namespace velmora {

// A player's matches, through their real pages.
struct MatchTest : Game {
  MatchPlayer match{player};

  PvpGame& game() const { return *CurrentGameHolder::Game; }
  void seeBoard() {
    player.see("Board");
    player.settle();
  }
  // The program ends, and the player opens it and the match again. After a crash only what has been written
  // by then is there.
  void reopenMatch(bool crash = false) {
    const std::string opponent = game().opponent.username;
    const std::string atItsEnd = "isRoundSuspended" + std::to_string(game().id);
    close();
    if (crash) Preferences::remove(atItsEnd);
    open();
    seeMainScreen();
    match.tap(opponent);
    seeBoard();
  }
};

}  // namespace velmora
