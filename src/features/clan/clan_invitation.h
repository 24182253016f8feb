#pragma once
#include "engine/component.h"

namespace velmora {

// Offers to share an invitation to the player's clan.
class ClanInvitationPopup : public Component {
 public:
  void Setup(Action action) { action_ = std::move(action); }
  void OnClick();  // does it, once the popup is closed
  void OnClose();
  static void describe(Describe& t);

 private:
  Action action_;
};

}  // namespace velmora
