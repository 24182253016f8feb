#pragma once
#include "engine/event.h"
#include "engine/graphic.h"

namespace velmora {

// A notice that fades away at the next touch, wherever that is.
class FadeOnClickScript : public Component {
 public:
  Ref<FadeGroup> groupObject;
  Event<> onFadeFinished;

  void update() override;
  static void describe(Describe& t);

 private:
  void FinishFade();
};

// Takes no touches in its first moment in sight: a second tap on what lay there before isn't meant for it.
class LateTouch : public Component {
 public:
  void Begin();  // once more, when something in it has moved by itself

  void enabled() override { Begin(); }

 private:
  Routine takeTouches();

  Routine wait_;
};

// Spreads its canvas over the whole screen, wherever in a page that hangs, each time that it comes into view.
class CanvasCameraAsigner : public Component {
 public:
  void enabled() override;
};

// Sets off its particles again and again, each time somewhere else in a rectangle of the screen (from its
// bottom left).
class FireworksPaticle : public Component {
 public:
  float StartXPos = 0, EndXPos = 0, StartYPos = 0, EndYPos = 0;

  void update() override;
  static void describe(Describe& t);
};

}  // namespace velmora
