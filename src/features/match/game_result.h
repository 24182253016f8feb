#pragma once
#include "engine/label.h"
#include "engine/particles.h"
#include "model/games/pvp_game.h"

namespace velmora {

// How a game has ended, and what it has brought when the player saw it end.
class GameResult : public Component {
 public:
  Ref<Label> title;
  Ref<Node> gains;  // holds the two
  Ref<Label> coins, xp;
  Ref<Particles> confetti;

  // To be told of every state that the page shows.
  void Show(const PvpGame& game);

  static void describe(Describe& t);

 private:
  // The last game that was shown while it ran, with the player's experience then, and the last one that was
  // seen to end.
  int64_t runningGame_ = 0, seenEnding_ = 0;
  int level_ = 0, xp_ = 0, maxXp_ = 0;
};

}  // namespace velmora
