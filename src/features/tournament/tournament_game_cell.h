#pragma once
#include "ui/cells/game_cells.h"

namespace velmora {

// A tournament among the games of the main screen: who leads, the player's score, and how long it runs. A tap
// opens its page.
class TournamentGameCellScript : public TournamentRow {
 public:
  Ref<AvatarController> avatar;
  Ref<Label> topUsername, statusText;
  Ref<Label> userScore, userScoreTitle;  // or how many players have come, while some are missing
  Ref<Node> go;                          // seen when the player has something to do

  void Setup(const TournamentGameCellData& tournament, Node& parent) override;
  void HandleClick();

  void update() override;
  static void describe(Describe& t);

 private:
  void ShowStatus();

  TournamentGameCellData cellData_;
  Ref<Node> pageParent_;
};

}  // namespace velmora
