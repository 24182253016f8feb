#pragma once
#include <array>
#include <string>
#include <vector>

#include "engine/controls/button.h"
#include "engine/image.h"
#include "engine/label.h"
#include "features/freecoins/lucky_wheel_service.h"

namespace velmora {

// A wheel of prizes that players turn, for free now and then and otherwise for watching a video. The server
// chooses the prize; the wheel stops there.
class LuckyWheelPage : public Component {
 public:
  Ref<Node> luckyWheelBody;
  Ref<Node> pointer;  // each border between two prizes bends it on its way
  std::vector<Ref<Image>> luckyWheelRewardImages;
  std::vector<Ref<Label>> luckyWheelRewardTexts;
  Ref<Graphic> firstBlinkingLights, secondBlinkingLights;
  Ref<Button> spinBtn, backButton;
  Ref<Label> spinBtnText;
  Ref<Node> spinBtnAdIcon;
  std::array<Ref<Label>, 6> timerDigits;  // until the next free turn: the tens of hours first

  static void Open(Ref<Node> parent);

  void LoadWheel();
  void SpinLuckyWheel();

  void enabled() override;
  static void describe(Describe& t);

 private:
  void OnWheelDataLoaded();
  void FillWheel();
  void ShowNextSpin();
  void StartCountdown();
  Routine RunCountdown();
  void ShowCountdown(int64_t seconds);
  void UpdateSpinState();

  void WatchVideo();
  void OnAdWatched();
  void AskForPrize();
  void AskOnceVerified();
  void OnPrizeFailed(const Json& reply);
  void LuckyWheelPrizeSuccess(const LuckySpinPrize& prize, const Json& message);
  Routine BlinkLights();
  void Tick();
  void ViewPrize(const LuckySpinPrize& prize, const Json& message);
  void ResetWheel();

  bool spinsByAd_ = false;  // the next press shows a video first
  bool isSpinning_ = false;
  float passed_ = 0;  // borders, since the turn began
  Routine countdown_;
};

}  // namespace velmora
