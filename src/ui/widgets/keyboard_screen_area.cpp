/*
 * Glides a node towards a target height in each late update. The plain type asks its input fields
 * whether one is being edited; the scroll type relies on Onclick and OnEditEnd being called in
 * pairs. Both count heights from the top of the keyboard and return to the place noted at the
 * start.
 */
#include "ui/widgets/keyboard_screen_area.h"

#include <algorithm>

#include "core/clock.h"
#include "engine/describe.h"
#include "engine/stage.h"

namespace velmora {

static const Registered<KeyboardScreenArea> areaType("KeyboardScreenArea");

void KeyboardScreenArea::started() {
  if (content) restPosition_ = content->localPosition();
}

void KeyboardScreenArea::Onclick(int index) {
  if (!isScrollrectType) return;
  isEditing_ = true;
  scrollRect->movement = ScrollView::Movement::Unrestricted;
  selectedFieldIndex_ = index;
}

void KeyboardScreenArea::OnEditEnd() {
  if (!isScrollrectType) return;
  isEditing_ = false;
  // At once and not in a glide, since lateUpdate leaves the content to the scroll view when no
  // edit is on.
  content->setLocalPosition(restPosition_);
  scrollRect->movement = ScrollView::Movement::Elastic;
}

void KeyboardScreenArea::lateUpdate() {
  if (!content) return;
  if (!isScrollrectType)
    Move();
  else if (isEditing_)
    FollowSelectedField();
}

// From the screen's middle, where the content's own place is counted from too.
float KeyboardScreenArea::keyboardTop() const { return keyboardHeight - kScreen.y / 2; }

void KeyboardScreenArea::Move() {
  const bool typing = std::ranges::any_of(inputFields, [](auto& field) { return field && field->editing(); });
  if (!typing) return glide(restPosition_.y);
  glide(isBasedOnPosition ? positionRatio : keyboardTop() + positionRatio);
}

void KeyboardScreenArea::FollowSelectedField() {
  const auto index = static_cast<size_t>(selectedFieldIndex_);
  // A negative index turns into a huge one here and fails the check too; the content then stays
  // where it is.
  if (index < targetYPos.size()) glide(keyboardTop() + targetYPos[index]);
}

void KeyboardScreenArea::glide(float y) {
  const Vec2 now = content->localPosition();
  // At velocity 2 a frame of 0.02 seconds covers 4% of the way left. The limit of 1 keeps a long
  // frame from overshooting.
  const float share = std::clamp(static_cast<float>(Clock::frame()) * movementVelocity, 0.0f, 1.0f);
  content->setLocalPosition(now + (Vec2{restPosition_.x, y} - now) * share);
}

void KeyboardScreenArea::describe(Describe& t) {
  using K = KeyboardScreenArea;
  t.members<&K::isScrollrectType, &K::isBasedOnPosition, &K::movementVelocity, &K::positionRatio, &K::content,
            &K::inputFields, &K::targetYPos>()
      .optional<&K::scrollRect>()
      .handlers<&K::Onclick, &K::OnEditEnd>();
}

}  // namespace velmora
