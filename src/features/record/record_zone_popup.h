#pragma once
#include "engine/controls/button.h"
#include "engine/label.h"
#include "features/record/record_game_state.h"

namespace velmora {

// Stands before the first question of each zone and says what it takes and brings.
class RecordZonePopup : public Component {
 public:
  Ref<Node> backgroundRect, cardBackground;
  Ref<Label> title, zoneReward, answerTime, recordNeededForZone;
  Ref<Button> continueButton;

  void Setup(const RecordZone& zone, Action onClose);  // which runs once the card has left
  void Continue();
  static void describe(Describe& t);

 private:
  void CallBack();

  Action onClose_;
};

}  // namespace velmora
