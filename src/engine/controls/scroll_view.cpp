#include "engine/controls/scroll_view.h"

#include <algorithm>
#include <cmath>

#include "core/clock.h"
#include "engine/describe.h"

namespace velmora {

template <>
inline constexpr std::string_view enumNames<ScrollView::Movement>[] = {"elastic", "clamped", "unrestricted"};

static const Registered<ScrollView> scrollType("ScrollView");

static constexpr float kSpringing = 12;  // how much of its way back in a second
static constexpr float kFollowing = 40;  // the same for the speed on its way to the finger's
static constexpr float kStanding = 100;  // units a second: slower ones seem to stand

Vec2 ScrollView::offset() const { return {-content->position().x, content->position().y}; }

void ScrollView::setOffset(Vec2 offset) {
  content->setPosition(
      {horizontal ? -offset.x : content->position().x, vertical ? offset.y : content->position().y});
}

Vec2 ScrollView::range() const {
  const Vec2 view = node().size(), all = content->size();
  return {horizontal ? std::max(0.0f, all.x - view.x) : 0, vertical ? std::max(0.0f, all.y - view.y) : 0};
}

float ScrollView::position() const {
  const float most = range().y;
  return most > 0 ? std::clamp(1 - offset().y / most, 0.0f, 1.0f) : 1;
}

void ScrollView::setPosition(float position) {
  stop();
  setOffset({offset().x, (1 - position) * range().y});
}

float ScrollView::pulled() const { return std::max(0.0f, -offset().y); }

// By how much the offset lies outside the range.
Vec2 ScrollView::beyond(Vec2 offset) const {
  if (movement == Movement::Unrestricted) return {};
  const Vec2 most = range();
  return {offset.x - std::clamp(offset.x, 0.0f, most.x), offset.y - std::clamp(offset.y, 0.0f, most.y)};
}

bool ScrollView::runs() const {
  if (!content) return false;
  const Vec2 back = beyond(offset()) * kSpringing, speed = back == Vec2{} ? speed_ : back;
  return std::hypot(speed.x, speed.y) > kStanding;
}

void ScrollView::dragBegan(const Touch&) {
  held_ = true;
  speed_ = way_ = {};
}

void ScrollView::dragged(const Touch& touch) {
  if (!held()) return;
  Vec2 step{horizontal ? -touch.moved.x : 0, vertical ? -touch.moved.y : 0};
  const Vec2 over = beyond(offset());
  // Past its end the content follows ever more slowly.
  if (movement == Movement::Elastic)
    step = {step.x / (1 + std::abs(over.x) / 200), step.y / (1 + std::abs(over.y) / 200)};
  Vec2 next = offset() + step;
  if (movement == Movement::Clamped) next = next - beyond(next);
  setOffset(next);
  way_ += step;
}

void ScrollView::dragEnded(const Touch&) {
  held_ = false;
  if (!inertia) speed_ = {};
}

void ScrollView::wheeled(float steps) {
  const Vec2 next = offset() + (vertical ? Vec2{0, -steps * 120} : Vec2{-steps * 120, 0});
  speed_ = {};
  setOffset(next - beyond(next));
}

void ScrollView::update() {
  if (!content) return;
  const float seconds = static_cast<float>(Clock::frame());
  if (held()) {
    if (seconds > 0)  // however many events and frames there are
      speed_ += (std::exchange(way_, {}) * (1 / seconds) - speed_) * (1 - std::exp(-kFollowing * seconds));
  } else {
    const Vec2 over = beyond(offset());
    if (over != Vec2{}) {  // springs back
      speed_ = {};
      const float share = std::abs(over.x) + std::abs(over.y) < 1 ? 1 : 1 - std::exp(-kSpringing * seconds);
      setOffset(offset() - over * share);
    } else if (speed_ != Vec2{}) {
      speed_ = speed_ * std::exp(-2.2f * seconds);
      if (std::hypot(speed_.x, speed_.y) < 15) speed_ = {};
      Vec2 next = offset() + speed_ * seconds;
      if (movement == Movement::Clamped) next = next - beyond(next);
      setOffset(next);
    }
  }
  const Vec2 now = offset(), most = range();
  if (now == seenOffset_ && most == seenRange_) return;
  seenOffset_ = now;
  seenRange_ = most;
  showScrollbar();
  moved();
  scrolled();
}

void ScrollView::showScrollbar() {
  if (!scrollbar) return;
  const float view = node().height(), all = content->height();
  scrollbar->setActive(all > view + 1);
  const float length = std::clamp(view / std::max(all, 1.0f), 0.05f, 1.0f),
              top = position() * (1 - length) + length;
  scrollbar->setAnchors({0, top - length}, {1, top});
}

void ScrollView::describe(Describe& t) {
  using S = ScrollView;
  t.members<&S::content, &S::horizontal, &S::vertical, &S::movement, &S::inertia>()
      .optional<&S::scrollbar>()
      .events<&S::scrolled>();
}

}  // namespace velmora
