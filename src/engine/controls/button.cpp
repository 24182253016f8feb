/*
 * Turns touches and state changes into a button's tint and click. Handlers set a flag and call
 * show(), which derives the colour afresh from all flags.
 */
#include "engine/controls/button.h"

#include "engine/describe.h"
#include "engine/tween.h"

namespace velmora {

static const Registered<Button> buttonType("Button");

void Button::setInteractable(bool interactable) {
  if (interactable_ == interactable) return;
  interactable_ = interactable;
  show();
}

void Button::setColors(const Colors& colors) {
  colors_ = colors;
  show(true);
}

void Button::enabled() {
  // Input tells only live components of a release, so a button hidden under the finger would
  // otherwise come back pressed.
  down_ = false;
  show(true);
}

void Button::pressed(const Touch&) {
  down_ = true;
  show();
}

void Button::released(const Touch&) {
  down_ = false;
  show();
}

void Button::clicked(const Touch&) {
  if (works()) click();
}

void Button::press() {
  if (!works()) return;
  // Selected first, as with a finger, so that click handlers asking Input::selected() find this
  // button.
  Input::select(&node());
  click();
}

void Button::show(bool atOnce) {
  Graphic* graphic = target ? target.get() : node().get<Graphic>();
  if (!graphic) return;
  // Disabled wins over pressed.
  const Color to = !interactable_ ? colors_.disabled : down_ ? colors_.pressed : colors_.normal;
  if (atOnce || colors_.fade <= 0) return graphic->setTint(to);
  Tween::tint(*graphic, to, colors_.fade);
}

void Button::describe(Describe& t) {
  using B = Button;
  t.optional<&B::target>()
      .events<&B::click>()
      .property<&B::interactable, &B::setInteractable>()
      .copiedOnly<&B::colors, &B::setColors>();
}

}  // namespace velmora
