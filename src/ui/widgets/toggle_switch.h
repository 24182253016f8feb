#pragma once
#include "engine/controls/input.h"
#include "engine/event.h"
#include "engine/image.h"
#include "engine/label.h"
#include "ui/theme_colors.h"

namespace velmora {

// A switch between two sides. A press anywhere on it changes the side.
class ToggleSwitch : public Component, public Touchable {
 public:
  Ref<Node> toggleIndicator;  // slides over the chosen side; anchored at the left end of the track
  Ref<Image> backgroundImage;
  Ref<Label> leftText, rightText;
  Color onTextColor = ThemeColors::GetWhite(0), offTextColor = ThemeColors::GetBlack(1);
  Event<bool> valueChanged;  // with whether the left side is chosen now

  bool IsLeftSideSelected() const { return isLeftSideSelected_; }
  void Toggle(bool left);

  void enabled() override;
  void pressed(const Touch&) override { Toggle(!isLeftSideSelected_); }
  static void describe(Describe& t);

 private:
  void MeasurePositions();
  void ApplyTextColors();
  void SlideIndicator();

  bool isLeftSideSelected_ = true;
  float leftX_ = -1, rightX_ = 0;  // of the indicator; below 0: not measured yet
};

}  // namespace velmora
