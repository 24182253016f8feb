#pragma once
#include "engine/image.h"
#include "engine/label.h"
#include "features/freecoins/lucky_wheel_service.h"

namespace velmora {

void ShowPicture(const LuckySpinPrize& prize, Image& image);

// What the wheel has brought, before rays and fireworks. Its parts come one after the other.
class LuckyWheelPrizePopup : public Component {
 public:
  Ref<Node> firstRewardGroup, rewardPanelConfetti, rewardPanelGlow, fireWorksParticle;
  Ref<Image> luckySpinPrizeImage;
  Ref<Label> luckySpinPrizeAmount, prizeKind;

  // The message, an object with title and text, is shown once the player has seen the prize.
  static void Open(const LuckySpinPrize& prize, const Json& message);

  void ClosePrizePopup();
  void update() override;
  static void describe(Describe& t);

 private:
  void Setup(const LuckySpinPrize& prize);
  Routine ShowParts();
};

}  // namespace velmora
