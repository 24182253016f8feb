#pragma once
#include "engine/controls/input.h"
#include "engine/image.h"
#include "engine/node.h"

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

  void ShowPage(int index);  // at once; from 0
  void Flip(int pages);      // to the right, or with a negative number to the left
  int Page() const;          // the one that is seen

  void started() override;
  void dragBegan(const Touch&) override { dragDirection_ = 0; }
  void dragged(const Touch& touch) override;
  void dragEnded(const Touch& touch) override;
  static void describe(Describe& t);

 private:
  double step() const { return childObjectSize->width() + static_cast<float>(spacing); }
  void AnimateSliding(Action onCompelete);
  void SlideTo(double x);
  void SnapTo(float x);
  void SnapToFirst() { SnapTo(0); }
  void SnapToLast() { SnapTo(lastObjectX_); }
  void UpdateArrows();
  void BlinkArrows();

  int dragDirection_ = 0;  // -1 to the left, 1 to the right, 0 before that is clear
  float lastObjectX_ = 0;
};

}  // namespace velmora
