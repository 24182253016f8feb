#pragma once
#include "engine/node.h"

namespace velmora {

class MainScene;

// Reminds members now and then, on the main screen, that a confirmed phone number brings coins.
class PhoneReminder : public Component {
 public:
  Ref<MainScene> mainScene;

  void enabled() override;
  static void describe(Describe& t);

 private:
  Routine remind();
};

}  // namespace velmora
