/*
 * Moves a row of pages sideways, where x is 0 at the first page and negative further on. While a
 * finger drags, each movement nudges the row a little; on release it slides on to a whole page.
 * Arrow buttons come in through Flip, which ends in the same slide. The arrows are set at the
 * start and after each slide.
 */
#include "ui/widgets/object_slider.h"

#include <algorithm>
#include <cmath>

#include "engine/describe.h"
#include "engine/tween.h"

namespace velmora {

static const Registered<ObjectSlider> sliderType("ObjectSlider");

namespace {

constexpr const char* kSliding = "slidingAnimation";

// The smallest multiple of the step that isn't below x.
double RoundXToNextObject(int x, double step) {
  return step == 0 ? 0 : std::floor((x + step - 1) / step) * step;
}

}  // namespace

void ObjectSlider::started() {
  const auto pages = std::ranges::count_if(sliderRect->children(), &Node::active);
  // Three pages of 300 with a spacing of 20 give a step of 320 and a last place of -640. Pages are
  // counted only here, and without any the last place is 0.
  lastObjectX_ = static_cast<float>(-step() * static_cast<double>(std::max<long>(pages - 1, 0)));
  UpdateArrows();
  BlinkArrows();
}

void ObjectSlider::BlinkArrows() {
  for (auto& arrow : {leftArrowBtn, rightArrowBtn}) Tween::fade(*arrow, 0.5f, 1).loop(-1, Loop::Yoyo);
}

void ObjectSlider::dragged(const Touch& touch) {
  if (std::abs(touch.moved.x) <= std::abs(touch.moved.y)) return;  // a finger's way is never quite straight
  dragDirection_ = touch.moved.x < 0 ? -1 : 1;
  const float x = sliderRect->position().x;
  // At either end the nudge may still carry the row too far, so a second tween brings it back to
  // the end page.
  if (x <= lastObjectX_)
    AnimateSliding({this, &ObjectSlider::SnapToLast});
  else if (x > 0)
    AnimateSliding({this, &ObjectSlider::SnapToFirst});
  else
    AnimateSliding({});
}

// The next page in the finger's direction, if there is one.
void ObjectSlider::dragEnded(const Touch&) {
  if (!dragDirection_) return;
  const float x = sliderRect->position().x;
  // Times the direction, rounding up always means onward. From x = -350 a finger to the left gives
  // 350, then 640, so -640; one to the right gives -350, then -320, so -320.
  const int way = static_cast<int>(std::nearbyint(x * static_cast<float>(dragDirection_)));
  const double next = std::nearbyint(RoundXToNextObject(way, step()) * dragDirection_);
  SlideTo(std::clamp<double>(next, lastObjectX_, 0));
}

void ObjectSlider::SlideTo(double x) {
  // A nudge still under way would pull the row elsewhere.
  Tweens::kill(kSliding);
  Tween::moveX(*sliderRect, static_cast<float>(x), 0.3f)
      .named(kSliding)
      .then({this, &ObjectSlider::UpdateArrows});
}

void ObjectSlider::ShowPage(int index) { sliderRect->setX(static_cast<float>(-step() * index)); }

void ObjectSlider::Flip(int pages) {
  // Counted from the page nearest at this moment, also in the middle of a slide. Flipping past an
  // end stops at that end.
  SlideTo(std::clamp<double>(-step() * (Page() + pages), lastObjectX_, 0));
}

int ObjectSlider::Page() const { return static_cast<int>(std::lround(-sliderRect->position().x / step())); }

void ObjectSlider::AnimateSliding(Action onCompelete) {
  const float x = sliderRect->position().x + static_cast<float>(dragDirection_ * nudgeStep);
  Tween::moveX(*sliderRect, x, 0.2f).named(kSliding).then(std::move(onCompelete));
}

void ObjectSlider::SnapTo(float x) { Tween::moveX(*sliderRect, x, 0.3f).named(kSliding); }

void ObjectSlider::UpdateArrows() {
  const float x = sliderRect->position().x;
  leftArrowBtn->node().setActive(x < 0);
  rightArrowBtn->node().setActive(x > lastObjectX_);
}

void ObjectSlider::describe(Describe& t) {
  using O = ObjectSlider;
  t.members<&O::sliderRect, &O::childObjectSize, &O::leftArrowBtn, &O::rightArrowBtn, &O::nudgeStep,
            &O::spacing>()
      .handlers<&O::Flip>();
}

}  // namespace velmora
