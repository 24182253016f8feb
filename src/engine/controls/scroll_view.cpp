#include "engine/controls/scroll_view.h"

#include <algorithm>
#include <cmath>

#include "core/clock.h"
#include "engine/describe.h"
#include "engine/stage.h"

namespace velmora {

template <>
inline constexpr std::string_view enumNames<ScrollView::Movement>[] = {"elastic", "unrestricted"};

static const Registered<ScrollView> scrollType("ScrollView");

static constexpr float kSpringing = 12;  // how much of its way back in a second
static constexpr float kFollowing = 40;  // the same for the speed on its way to the finger's
static constexpr float kStanding = 100;  // units a second: slower ones seem to stand

float ScrollView::range() const { return std::max(0.0f, content->height() - node().height()); }

float ScrollView::position() const {
  const float most = range();
  return most > 0 ? std::clamp(1 - offset() / most, 0.0f, 1.0f) : 1;
}

void ScrollView::setPosition(float position) {
  stop();
  setOffset((1 - position) * range());
}

float ScrollView::pulled() const { return std::max(0.0f, -offset()); }

// By how much the offset lies outside the range.
float ScrollView::beyond(float offset) const {
  return movement == Movement::Unrestricted ? 0 : offset - std::clamp(offset, 0.0f, range());
}

bool ScrollView::runs() const {
  if (!content) return false;
  const float back = beyond(offset()) * kSpringing;
  return std::abs(back == 0 ? speed_ : back) > kStanding;
}

void ScrollView::dragBegan(const Touch&) {
  held_ = true;
  speed_ = way_ = 0;
}

void ScrollView::dragged(const Touch& touch) {
  if (!held()) return;
  // Past its end the content follows ever more slowly.
  const float step = -touch.moved.y / (1 + std::abs(beyond(offset())) / 200);
  setOffset(offset() + step);
  way_ += step;
}

void ScrollView::wheeled(float steps) {
  const float next = offset() - steps * 120;
  stop();
  setOffset(next - beyond(next));
}

void ScrollView::update() {
  if (!content) return;
  const float seconds = static_cast<float>(Clock::frame());
  if (held()) {  // however many events and frames there are, and however late
    const float real = static_cast<float>(Stage::get().realFrame());
    if (real > 0) speed_ += (std::exchange(way_, 0) / real - speed_) * (1 - std::exp(-kFollowing * real));
  } else if (const float over = beyond(offset()); over != 0) {  // springs back
    stop();
    setOffset(offset() - over * (std::abs(over) < 1 ? 1 : 1 - std::exp(-kSpringing * seconds)));
  } else if (speed_ != 0) {
    speed_ *= std::exp(-2.2f * seconds);
    if (std::abs(speed_) < 15) stop();
    setOffset(offset() + speed_ * seconds);
  }
  const float now = offset(), most = range();
  if (now == seenOffset_ && most == seenRange_) return;
  seenOffset_ = now;
  seenRange_ = most;
  moved();
  scrolled();
}

void ScrollView::describe(Describe& t) {
  t.members<&ScrollView::content, &ScrollView::movement>().events<&ScrollView::scrolled>();
}

}  // namespace velmora
