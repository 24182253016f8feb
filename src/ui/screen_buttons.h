#pragma once
#include <string>

#include "engine/component.h"

namespace velmora {

// Gives the button on its object the click sound.
class ButtonScript : public Component {
 public:
  void started() override;
};

// For buttons that a scene binds to a way somewhere.
class ScreenStateComponent : public Component {
 public:
  void OpenScene(const std::string& sceneName);
  void Back();
  static void describe(Describe& t);
};

}  // namespace velmora
