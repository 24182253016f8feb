#pragma once
#include "core/json.h"
#include "engine/component.h"

namespace velmora {

enum class PushEventType : int;

class MainScene;

// Hears what happens in the player's clan, whatever is on the screen, so that the clan is always as it is.
// The main screen and its tabs then say it too.
class ClanNews : public Component {
 public:
  Ref<MainScene> mainScene;

  void enabled() override;
  void update() override;
  void disabled() override;
  static void describe(Describe& t);

 private:
  void OnEvent(PushEventType type, const Json& event);
  void OnRemoved();

  int64_t shownClan_ = 0;
  int shownCount_ = 0;
};

}  // namespace velmora
