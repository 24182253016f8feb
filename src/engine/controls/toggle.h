#pragma once
#include "engine/controls/input.h"
#include "engine/event.h"
#include "engine/graphic.h"

namespace velmora {

class Toggle;

// Of its toggles one at most is on.
class ToggleGroup : public Component {};

// A control that is on or off.
class Toggle : public Component, public Touchable {
 public:
  Event<bool> changed;
  Event<> click;      // a tap, whether it flips the toggle or not
  bool flips = true;  // a tap flips it; otherwise only code does
  bool interactable = true;
  Ref<Graphic> mark;  // seen while it is on
  Ref<ToggleGroup> group;

  bool isOn() const { return isOn_; }
  void set(bool on);  // tells `changed` when it does

  void enabled() override;
  void clicked(const Touch&) override;
  static void describe(Describe& t);

 private:
  void take(bool on) { isOn_ = on; }
  void show();

  bool isOn_ = false;
};

// A value from 0 to 1, written by code: the handle and the filled part follow.
class Slider : public Component {
 public:
  Ref<Node> handle;  // its anchor moves along the node: to the right, or down when `vertical`
  bool vertical = false;
  Ref<Graphic> fill;  // an Image that is filled to the value

  float value() const { return value_; }
  void setValue(float value);
  static void describe(Describe& t);

 private:
  float value_ = 0;
};

}  // namespace velmora
