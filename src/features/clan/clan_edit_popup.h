#pragma once
#include "features/clan/clan_form.h"

namespace velmora {

// Where its owner changes what the player's clan says about itself.
class ClanEditProfilePopupController : public Component {
 public:
  Ref<ClanForm> form;

  static void ShowEditProfilePopup(Action onEdited);  // which runs after a change
  void SaveEdit();
  void OnClose();

  static void describe(Describe& t);

 private:
  void OnEditSucceeded();

  Action onEdited_;
};

}  // namespace velmora
