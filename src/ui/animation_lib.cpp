/*
 * Starts the tweens for popups, moves, pulses and taps on a Node. Taps share one list: the first
 * tap tween to finish calls endTaps(), which ends them all, restores the sizes and then calls
 * their actions.
 */
#include "ui/animation_lib.h"

#include <ranges>
#include <vector>

#include "engine/describe.h"
#include "engine/wall.h"

namespace velmora {
namespace {

const Registered<AnimationController> controllerType("AnimationController");

constexpr Vec2 kSmall{0.1f, 0.1f};
// Zero and negative durations become 0.1.
float orDefault(float duration) { return duration > 0 ? duration : 0.1f; }

struct Tap {
  Ref<Node> element;
  Vec2 size;
  Action done;
};
std::vector<Tap> taps;

void endTaps() {
  Tweens::kill("Tap");
  // The list is emptied before any action runs, so a tap begun by one goes into a fresh list and
  // its tween isn't killed.
  const auto ended = std::exchange(taps, {});
  // If a width of 100 is tapped again at 96, the list holds 100 and 96; going backwards sets 96,
  // then 100.
  for (const Tap& tap : ended | std::views::reverse)  // the first tap on an element knows its true size
    if (tap.element) tap.element->setSize(tap.size);
  // A second loop, so that all sizes are back before the first action; an element that is gone
  // gets none.
  for (const Tap& tap : ended)
    if (tap.element) Wall::around("tap", tap.done);
}

}  // namespace

namespace AnimationLib {

void AnimatePopupOpening(Node& element, Action done, float duration, Ease ease) {
  element.setScale(kSmall);
  Tween::scale(element, {1, 1}, orDefault(duration)).ease(ease).then(std::move(done));
}

void AnimatePopupScalingDown(Node& element, Action done, float duration) {
  Tween::scale(element, kSmall, orDefault(duration)).then(std::move(done));
}

void AnimatePopupClosing(Node& element, Action done) {
  Tween::moveY(element, -2100, 0.1f).then(std::move(done));
}

void AnimateYPosition(Node& element, float y, float duration, Action done, bool hide) {
  Tween::moveY(element, y, orDefault(duration)).then({&element, [=](Node& moved) {
                                                        // Hidden before the action, which can thus show the
                                                        // element again.
                                                        if (hide) moved.setActive(false);
                                                        done();
                                                      }});
}

void PulseAnimation(Node& element, float duration) {
  // Each step takes the full duration, so a duration of 0 gives two steps of 0.1.
  Tween::inOrder({Tween::scale(element, {0.9f, 0.9f}, orDefault(duration)),
                  Tween::scale(element, {1.1f, 1.1f}, orDefault(duration))})
      .delay(1)
      .loop(-1, Loop::Yoyo);
}

void TapAnimation(Node& element, float duration, Action done) {
  const Vec2 size = element.size();
  taps.push_back({element, size, std::move(done)});
  // The size shrinks by a fixed amount, 100 by 60 to 92 by 52. The name must match the one
  // endTaps() kills.
  Tween::resize(element, size - Vec2{8, 8}, orDefault(duration)).named("Tap").then(endTaps);
}

}  // namespace AnimationLib

void AnimationController::describe(Describe& t) {
  using A = AnimationController;
  t.members<&A::_buttonElement>().handlers<&A::PlayTapAnimation>();
}

}  // namespace velmora
