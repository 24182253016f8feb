#pragma once
#include "engine/label.h"
#include "model/clan/clan_model.h"
#include "ui/avatar_controller.h"

namespace velmora {

// One message of a clan's chat: own ones stand on one side, those of others on the other. It is as high as
// its text makes it.
class ChatMessageBox : public Component {
 public:
  Ref<Label> username, role, time, messageText;
  Ref<AvatarController> userAvatar, memberAvatar;  // of own messages, of others
  Ref<Node> userIndicator, memberIndicator;        // the bubble's ground in either case
  Ref<Node> messageBox;                            // the bubble, placed as in own messages
  Ref<Node> onItsWay;                              // a sign: nobody else has it yet

  void Setup(const ClanChatMessageEvent& message, const ClanModel& clan);
  void ShowUserPopup();  // of a member who isn't the player
  static void describe(Describe& t);

 private:
  void FillContent(const ClanChatMessageEvent& message);
  void FitHeightToText();

  std::shared_ptr<ClanMemberModel> member_;  // none: somebody who has left
};

}  // namespace velmora
