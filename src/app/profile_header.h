#pragma once
#include "engine/label.h"

namespace velmora {

class MainScreenState;

// The player's card at the head of the main screen. Games with record mode call its buttons otherwise, and
// the ranking button opens all statistics there instead of the week's ranks.
class ProfileBkgController : public Component {
 public:
  Ref<MainScreenState> mainScreenState;
  Ref<Label> scoreBtnTitleText, weeklyBtnTitleText;
  Ref<Node> weeklyBtnScoreView, weeklyBtnIcon;  // one of them
  Ref<Node> luckyWheelBtn;
  Ref<Node> luckyWheelBtnDisabledOverlay;  // until the next free turn; the wheel opens all the same
  Ref<Label> luckyWheelNextSpinTimerText;
  Ref<Node> settingNotifBadge;  // while the players' community has news

  void OnRankingBtnClick();

  void enabled() override;
  static void describe(Describe& t);

 private:
  Routine NextSpinCountdown();
};

}  // namespace velmora
