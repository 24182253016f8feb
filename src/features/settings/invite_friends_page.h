#pragma once
#include "engine/label.h"

namespace velmora {

// The player's own invitation code, what each friend who enters it brings, and the ways to send it.
class InviteFriendsPage : public Component {
 public:
  Ref<Label> coinAmountText, invitationCodeText;

  static void Open(Ref<Node> parent);

  void Setup();
  void SocialMediaShareOnClick();
  void EmailShareOnClick();
  void SmsShareOnClick();
  static void describe(Describe& t);
};

}  // namespace velmora
