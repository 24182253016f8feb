#pragma once
#include <vector>

#include "engine/controls/input_field.h"
#include "features/new_game/player_cell.h"
#include "model/opponent.h"
#include "ui/tutorial_manager.h"

namespace velmora {

// Finds players by their names, to challenge or befriend them.
class FindOpponentScript : public Component {
 public:
  Ref<InputField> usernameField;
  Ref<Node> contentPanel;  // the rows
  Ref<Node> noPlayers;     // in place of the rows
  Ref<Node> cell;          // template of a PlayerCellScript
  Ref<TutorialManager> tutorialManager;
  Ref<UserPopup> userPopup;

  void Setup();
  void FindOpponent();

  void created() override;
  static void describe(Describe& t);

 private:
  void SearchFieldOnValueChange(const std::string& text);
  void OnPlayersFound(const std::vector<Opponent>& players);
  void LogSearchEvent();
};

}  // namespace velmora
