#pragma once
#include "engine/tween.h"

namespace velmora {

// Movements for single popups and buttons. A duration of 0 or less means 0.1 s.
namespace AnimationLib {

void AnimatePopupOpening(Node& element, Action done, float duration = 0, Ease ease = Ease::OutQuad);
void AnimatePopupScalingDown(Node& element, Action done = {}, float duration = 0);
void AnimatePopupClosing(Node& element, Action done = {});  // drops off the screen
void AnimateYPosition(Node& element, float y, float duration, Action done = {}, bool hide = false);
void PulseAnimation(Node& element, float duration = 0);  // without end
// Shrinks a little, is itself again, and then does it. Of several at once the first to end ends all.
void TapAnimation(Node& element, float duration = 0, Action done = {});

}  // namespace AnimationLib

// For a scene file's buttons.
class AnimationController : public Component {
 public:
  Ref<Node> _buttonElement;

  void PlayTapAnimation() { AnimationLib::TapAnimation(*_buttonElement); }
  static void describe(Describe& t);
};

}  // namespace velmora
