#pragma once
#include "engine/image.h"
#include "engine/input.h"

namespace velmora {

// A row of equally wide pages that a finger flips one at a time, with an arrow on each side that has more.
// Page i stands at i times its width and the spacing.
class ObjectSlider : public Component, public Draggable {
 public:
  Ref<Node> sliderRect;       // the row; its active children are the pages
  Ref<Node> childObjectSize;  // one page
  Ref<Image> leftArrowBtn, rightArrowBtn;
  int nudgeStep = 40;  // for each movement of the finger
  int spacing = 20;

  void started() override;
  void dragged(const Touch& touch) override;
  void dragEnded(const Touch& touch) override;
  static void describe(Describe& t);

 private:
  void AnimateSliding(Action onCompelete);
  void SnapTo(float x);
  void SnapToFirst() { SnapTo(0); }
  void SnapToLast() { SnapTo(lastObjectX_); }
  void UpdateArrows();
  void BlinkArrows();

  int dragDirection_ = 1;
  float lastObjectX_ = 0;
  bool isAtLastObject_ = false;
};

}  // namespace velmora
