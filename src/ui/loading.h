#pragma once
#include "engine/component.h"

namespace velmora {

// The overlay that covers everything and takes all touches while a request or a scene is on its way. There is
// one, made from the template "Loading" when it is first needed; it outlives the scenes. Calls aren't
// counted: the last one holds.
//
// `Waiting` (ui/waiting.h) raises it for a request and takes it down with the reply. By hand:
//
//   Loading::SetActive(true, 0.9, true); touches are off at once, and the sign comes only if it takes so long
class Loading : public Component {
 public:
  static Loading& Instance();
  static void SetActive(bool active, float delay = -1, bool transparent = false);
  static bool IsActive();  // the sign is seen, or comes softly

  // At once, while a change that still waits goes on waiting.
  void Apply(bool active);

  void lateUpdate() override;
  static void describe(Describe& t);

 private:
  Routine applyLater(bool active, float delay);

  Ref<Node> content_, transparent_, sign_;
  bool isActive_ = false;
  float seen_ = 0;  // it comes softly, as most replies are there before anybody could see it
};

}  // namespace velmora
