#pragma once
#include "core/json.h"
#include "engine/component.h"

namespace velmora {

// Tells the player that the server wants, or demands, a newer version of the game, and opens the store.
// Whoever signs a player in hands it the reply and waits while HasNewUpdate().
class NewUpdateController : public Component {
 public:
  void Setup(const Json& reply);
  bool HasNewUpdate() const { return hasNewUpdate_; }

 private:
  void ShowNewUpdatePopup();
  void ShowForceUpdatePopup();
  void ClearNewUpdate() { hasNewUpdate_ = false; }
  void OpenStore();

  bool hasNewUpdate_ = false;
};

}  // namespace velmora
