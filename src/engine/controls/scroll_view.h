#pragma once
#include "engine/controls/input.h"
#include "engine/event.h"
#include "engine/node.h"

namespace velmora {

// Moves a content that is higher than the view under the finger, with momentum and an elastic end. The node
// needs a Clip and something touchable; the content hangs from the view's top.
class ScrollView : public Component, public Draggable {
 public:
  enum class Movement { Elastic, Unrestricted };

  Ref<Node> content;
  Movement movement = Movement::Elastic;
  Event<> scrolled;

  float offset() const { return content->position().y; }  // how far the content has been moved up
  void setOffset(float offset) { content->setY(offset); }
  float range() const;     // the largest offset; 0 when everything fits
  float position() const;  // 1 at the top, 0 at the bottom
  void setPosition(float position);
  float pulled() const;                                     // how far the content is pulled below its start
  bool held() const { return held_ && Input::touching(); }  // a finger drags it

  void update() override;
  void disabled() override { stop(); }
  bool runs() const override;
  void stop() override { speed_ = 0; }
  void dragBegan(const Touch&) override;
  void dragged(const Touch&) override;
  void dragEnded(const Touch&) override { held_ = false; }
  void wheeled(float steps) override;
  static void describe(Describe& t);

 protected:
  virtual void moved() {}  // the offset or the view's size changed

 private:
  float beyond(float offset) const;

  float speed_ = 0;  // units a second, upwards
  float way_ = 0;    // of the finger that drags it, since the last frame
  float seenOffset_ = -1e9f, seenRange_ = 0;
  bool held_ = false;  // stays behind when the view is hidden under the finger
};

}  // namespace velmora
