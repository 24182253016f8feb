#pragma once
#include "model/abstract_player.h"

namespace velmora {

// The other side of a game, or somebody who was found by name.
class Opponent : public AbstractPlayer {
 public:
  int score = 0;  // in the game; it takes the place of the one that the player has overall
  bool isFriend = false;

  // Without an object nobody has been found yet: the opponent gets the name of a random one.
  void ParseOpponent(const Json& json);
  void AddScore(int more) { score += more; }
  void CheckIsFriend();  // asks the signed-in player's list
};

}  // namespace velmora
