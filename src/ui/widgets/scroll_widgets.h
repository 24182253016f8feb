#pragma once
#include "engine/controls/input_field.h"
#include "engine/controls/scroll_view.h"

namespace velmora {

// On a text field inside a scroll view: dragging on it scrolls the view, and only a plain tap opens it for
// typing.
class ScrollableField : public Component, public Touchable, public Draggable {
 public:
  void started() override;
  void clicked(const Touch& touch) override;
  void dragBegan(const Touch& touch) override;
  void dragged(const Touch& touch) override;
  void dragEnded(const Touch& touch) override;

 private:
  bool works() const { return parentScrollView_ && inputField_; }
  void close();

  Ref<ScrollView> parentScrollView_;
  Ref<InputField> inputField_;
  bool isDragging_ = false;
};

// A scroll view that knows whether a finger drags it.
class MyScrollView : public ScrollView {
 public:
  bool Dragging() const { return held(); }
};

}  // namespace velmora
