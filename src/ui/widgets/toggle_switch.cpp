/*
 * Keeps the chosen side of a two-sided switch and shows it through text colours and a sliding
 * indicator. Toggle stores the new side first, because the colours and the slide are worked out
 * from it, and reports it last.
 */
#include "ui/widgets/toggle_switch.h"

#include "engine/describe.h"
#include "ui/ui_animations.h"

namespace velmora {

static const Registered<ToggleSwitch> switchType("ToggleSwitch");

void ToggleSwitch::enabled() { MeasurePositions(); }

void ToggleSwitch::MeasurePositions() {
  // Measured once: after a slide, the indicator's position would no longer be the left end.
  if (leftX_ != -1) return;
  leftX_ = toggleIndicator->position().x;
  rightX_ = backgroundImage->node().width() - toggleIndicator->width();
}

void ToggleSwitch::Toggle(bool left) {
  // Choosing the current side again starts no slide and raises no event.
  if (left == isLeftSideSelected_) return;
  isLeftSideSelected_ = left;
  ApplyTextColors();
  SlideIndicator();
  valueChanged(left);
}

void ToggleSwitch::ApplyTextColors() {
  leftText->setColor(isLeftSideSelected_ ? onTextColor : offTextColor);
  rightText->setColor(isLeftSideSelected_ ? offTextColor : onTextColor);
}

void ToggleSwitch::SlideIndicator() {
  PopupAnimations::SlideAnchoredX(*toggleIndicator, isLeftSideSelected_ ? leftX_ : rightX_, {}, 0.25f);
}

void ToggleSwitch::describe(Describe& t) {
  using T = ToggleSwitch;
  t.members<&T::toggleIndicator, &T::backgroundImage, &T::leftText, &T::rightText, &T::onTextColor,
            &T::offTextColor>();
}

}  // namespace velmora
