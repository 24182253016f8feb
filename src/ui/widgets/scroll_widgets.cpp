/*
 * Shares one finger between a text field and the scroll view around it: drags are passed on to the
 * view, taps open the field.
 */
#include "ui/widgets/scroll_widgets.h"

#include "engine/describe.h"

namespace velmora {

static const Registered<ScrollableField> fieldType("ScrollableField");
static const Registered<MyScrollView> viewType("MyScrollView");

void ScrollableField::started() {
  parentScrollView_ = node().inParents<ScrollView>();
  inputField_ = node().get<InputField>();
  // Kept closed until a tap, so that a touch that turns into a drag doesn't start typing.
  if (inputField_) close();
}

void ScrollableField::close() {
  inputField_->Deactivate();
  inputField_->interactable = false;
}

void ScrollableField::clicked(const Touch& touch) {
  if (!works() || isDragging_ || touch.dragged) return;
  inputField_->interactable = true;
  inputField_->Activate();
}

void ScrollableField::dragBegan(const Touch& touch) {
  if (!works()) return;
  isDragging_ = true;
  // Ends typing that was going on, and the field stays closed until the next tap.
  close();
  parentScrollView_->dragBegan(touch);
}

void ScrollableField::dragged(const Touch& touch) {
  if (works()) parentScrollView_->dragged(touch);
}

void ScrollableField::dragEnded(const Touch& touch) {
  if (!works()) return;
  isDragging_ = false;
  parentScrollView_->dragEnded(touch);
}

}  // namespace velmora
