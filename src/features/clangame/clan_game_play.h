#pragma once
#include "engine/component.h"
#include "model/clan_game.h"

namespace velmora {

// Plays the signed-in player's round in a game between clans. The template "clan_game_play" holds it.
//
//   if (auto* screen = SceneNavigator::OpenFrozenState(gamePlay, {.bars = NoBars}))
//     screen->Setup(round, clanGame, {this, &ClanGamePageController::RefreshPage});
//
// When the round is sent, or couldn't be, it goes back to the navigator's entry "ClanGamePage".
class ClanGamePlayController : public Component {
 public:
  void Setup(std::shared_ptr<ClanRoundModel> round, std::shared_ptr<ClanGame> game, Action onDone);

 private:
  std::shared_ptr<ClanRoundModel> round_;
  std::shared_ptr<ClanGame> game_;
  Action onDone_;
};

}  // namespace velmora
