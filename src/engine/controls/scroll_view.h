#pragma once
#include "engine/controls/input.h"
#include "engine/event.h"
#include "engine/node.h"

namespace velmora {

// Moves a content that is larger than the view under the finger, with momentum and an elastic end. The node
// needs a Clip and something touchable; the content hangs from the view's top (from its left end when it
// scrolls sideways).
class ScrollView : public Component, public Draggable {
 public:
  enum class Movement { Elastic, Clamped, Unrestricted };

  Ref<Node> content;
  bool horizontal = false;
  bool vertical = true;
  Movement movement = Movement::Elastic;
  bool inertia = true;
  Ref<Node> scrollbar;  // a thumb that moves and stretches inside its own parent
  Event<> scrolled;

  // How far the content has been moved up or to the left from its start.
  Vec2 offset() const;
  void setOffset(Vec2 offset);
  Vec2 range() const;      // the largest offset; 0 when everything fits
  float position() const;  // 1 at the top, 0 at the bottom
  void setPosition(float position);
  float pulled() const;  // how far the content is pulled below its start
  void stop() { speed_ = {}; }
  bool held() const { return held_ && Input::touching(); }  // a finger drags it

  void update() override;
  void disabled() override { stop(); }
  bool runs() const override;
  void dragBegan(const Touch&) override;
  void dragged(const Touch&) override;
  void dragEnded(const Touch&) override;
  void wheeled(float steps) override;
  static void describe(Describe& t);

 protected:
  virtual void moved() {}  // the offset or the view's size changed

 private:
  Vec2 beyond(Vec2 offset) const;
  void showScrollbar();

  Vec2 speed_;  // units a second
  Vec2 way_;    // of the finger that drags it, since the last frame
  Vec2 seenOffset_{-1e9f, 0}, seenRange_;
  bool held_ = false;  // stays behind when the view is hidden under the finger
};

}  // namespace velmora
