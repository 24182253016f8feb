/*
 * Switches that can exclude each other within a group, and a slider that shows its value by a fill
 * and a handle. A tap changes a Toggle through set, which updates the mark and raises changed.
 */
#include "engine/controls/toggle.h"

#include <algorithm>

#include "engine/describe.h"
#include "engine/image.h"
#include "engine/stage.h"

namespace velmora {

static const Registered<ToggleGroup> groupType("ToggleGroup");
static const Registered<Toggle> toggleType("Toggle");
static const Registered<Slider> sliderType("Slider");

void Toggle::set(bool on) {
  if (isOn_ == on) return;
  isOn_ = on;
  show();
  // The others go off before this one's changed is raised, so its handlers find the group settled.
  if (on && group)
    for (auto* other : group->node().root()->allInChildren<Toggle>())
      if (other != this && other->group == group.get()) other->set(false);
  changed(on);
}

void Toggle::enabled() { show(); }

void Toggle::clicked(const Touch&) {
  if (!interactable || !Scenery::interactable(node())) return;
  click();
  // In a group a tap can't switch off the one that is on, though click is still raised.
  if (flips && !(isOn_ && group)) set(!isOn_);
}

void Toggle::show() {
  if (mark) mark->setOn(isOn_);
}

void Toggle::describe(Describe& t) {
  using T = Toggle;
  t.members<&T::flips, &T::interactable>()
      .optional<&T::mark, &T::group>()
      .events<&T::changed, &T::click>()
      .property<&T::isOn, &T::take>();
}

void Slider::setValue(float value) {
  value_ = std::clamp(value, 0.0f, 1.0f);
  if (auto* image = dynamic_cast<Image*>(fill.get())) image->setFill(value_);
  if (!handle) return;
  const Vec2 min = handle->anchorMin(), max = handle->anchorMax();
  // Vertical anchors count from the bottom, so 0.25 puts the handle at 0.75, a quarter of the way
  // down.
  if (vertical)
    handle->setAnchors({min.x, 1 - value_}, {max.x, 1 - value_});
  else
    handle->setAnchors({value_, min.y}, {value_, max.y});
}

void Slider::describe(Describe& t) {
  using S = Slider;
  t.members<&S::vertical>().optional<&S::handle, &S::fill>().property<&S::value, &S::setValue>();
}

}  // namespace velmora
