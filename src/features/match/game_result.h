#pragma once
#include "engine/label.h"
#include "engine/particles.h"
#include "model/games/pvp_game.h"

namespace velmora {

// How a game has ended, and what it has brought as long as that is known.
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
  int64_t runningGame_ = 0;  // the last one that was shown while it ran
};

}  // namespace velmora
