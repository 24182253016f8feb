#pragma once
#include "model/clan/abstract_clan_game.h"
#include "ui/widgets/timer_controller.h"

namespace velmora {

// Both clans of a game with their scores, and how long it still runs.
class ClanGameSceneHeader : public Component {
 public:
  Ref<Label> myClanName, myClanScore, opponentClanName, opponentClanScore;
  Ref<TimerController> timer;
  Ref<Node> finishedGameText;  // in its place

  void Setup(const AbstractClanGame& game);
  static void describe(Describe& t);
};

}  // namespace velmora
