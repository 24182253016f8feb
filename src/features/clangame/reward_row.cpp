/*
 * Shows one reward as a signed number on a coloured ribbon, with a shine behind it that turns
 * while it is active.
 */
#include "features/clangame/reward_row.h"

#include "engine/describe.h"
#include "ui/ui_animations.h"

namespace velmora {

static const Registered<RewardView> type("RewardView");

void RewardView::Setup(Color ribbonColor, const ClanRewardItem& reward) {
  ribbon->setColor(ribbonColor);
  // A negative number brings its own sign: 5 becomes "+5", 0 becomes "+0" and -3 stays "-3".
  value->setText((reward.value < 0 ? "" : "+") + std::to_string(reward.value));
}

void RewardView::SetActiveShine(bool active) {
  // The rotation is a loop, so hiding the shine also has to end its tweens.
  shineImage->setActive(active);
  if (active)
    RotateShine();
  else
    UiAnimations::KillAllTweens(*shineImage);
}

void RewardView::RotateShine() { PopupAnimations::RotateLoop(*shineImage, 180, -1, 3); }

void RewardView::describe(Describe& t) {
  t.members<&RewardView::shineImage, &RewardView::value, &RewardView::ribbon>();
}

}  // namespace velmora
