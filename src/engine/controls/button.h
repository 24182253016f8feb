#pragma once
#include <array>

#include "engine/controls/input.h"
#include "engine/event.h"
#include "engine/graphic.h"

namespace velmora {

// A control that a finger can press. Its state shows as a tint over its target.
class Button : public Component, public Touchable {
 public:
  struct Colors {
    Color normal, highlighted, pressed = Color::fromBytes(200, 200, 200), selected,
                               disabled = Color::fromBytes(200, 200, 200, 128);
    float fade = 0.1f;  // seconds from one to the next
  };

  Event<> click;
  Ref<Graphic> target;  // the node's own graphic when unset

  bool interactable() const { return interactable_; }
  void setInteractable(bool interactable);
  const Colors& colors() const { return colors_; }
  void setColors(const Colors& colors);
  bool works() const { return live() && interactable_ && Scenery::interactable(node()); }
  void press();  // as a finger would; nothing when it doesn't work

  void enabled() override;
  void pressed(const Touch&) override;
  void released(const Touch&) override;
  void clicked(const Touch&) override;
  static void describe(Describe& t);

 private:
  void show(bool atOnce = false);

  Colors colors_;
  bool interactable_ = true;
  bool down_ = false;
};

}  // namespace velmora
