#pragma once
#include "config/clan_reward_item.h"
#include "engine/image.h"
#include "engine/label.h"

namespace velmora {

// One reward in the popup that closes a clan game.
class RewardView : public Component {
 public:
  Ref<Node> shineImage;  // behind the reward
  Ref<Label> value;
  Ref<Image> ribbon;

  void Setup(Color ribbonColor, const ClanRewardItem& reward);
  void SetActiveShine(bool active);
  void RotateShine();

  static void describe(Describe& t);
};

}  // namespace velmora
