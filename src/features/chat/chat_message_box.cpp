/*
 * Turns one message of the clan chat into a bubble with text, time, sender's name and role, and
 * with the side and colours that tell own messages from others. Setup looks the sender up in the
 * clan, fills the content and then fits the height. That order matters: filling reads member_, and
 * the height comes from the text just set. A sender who is no longer a member leaves member_
 * empty, which FillContent and ShowUserPopup both allow for.
 */
#include "features/chat/chat_message_box.h"

#include <cmath>

#include "core/localization.h"
#include "core/utils.h"
#include "engine/describe.h"
#include "features/chat/clan_chat.h"
#include "features/chat/message_text.h"
#include "model/local_player.h"
#include "ui/theme_colors.h"

namespace velmora {

static const Registered<ChatMessageBox> boxType("ChatMessageBox");

void ChatMessageBox::Setup(const ClanChatMessageEvent& message, const ClanModel& clan) {
  member_ = clan.GetMemberByPlayerId(message.senderId);
  FillContent(message);
  FitHeightToText();
}

void ChatMessageBox::FillContent(const ClanChatMessageEvent& message) {
  constexpr size_t kLongestName = 16;
  const bool isMine = message.senderId == LocalPlayer::GetInstance().id;
  showMessage(*messageText, message.text);
  time->setText(Utils::FormatTimeOfDay(message.createdAt));
  username->setText(member_ ? Utils::Truncate(member_->username, kLongestName)
                            : Localization::GetText("Clan_Member_Is_Gone"));
  role->setText(member_ ? Localization::GetText(nameOf(member_->role)) : "");
  onItsWay->setActive(!message.arrived);

  const AvatarController& hidden = isMine ? *memberAvatar : *userAvatar;
  AvatarController& shown = isMine ? *userAvatar : *memberAvatar;
  hidden.node().setActive(false);
  shown.node().setActive(true);
  member_ ? shown.CreateAvatar(*member_->avatar) : shown.ResetToDefault();
  userIndicator->setActive(isMine);
  memberIndicator->setActive(!isMine);
  // Takes the size of x from where the box stands and only sets its sign, so a box set up again
  // for the other side lands right: 40 or -40 becomes 40 for an own message, -40 for another's.
  messageBox->setX(std::copysign(messageBox->position().x, isMine ? 1.0f : -1.0f));

  messageText->setColor(isMine ? Color() : ThemeColors::GetGray(1));
  username->setColor(isMine ? Color() : ThemeColors::GetBlue(6));
  for (auto& label : {role, time}) label->setColor(isMine ? Color() : ThemeColors::ByName("note").value());
}

void ChatMessageBox::FitHeightToText() {
  constexpr float kVerticalPadding = 200;
  const float height = messageText->preferredHeight() + kVerticalPadding;
  // The feed's row takes its height from this node, so bubble and node get the same one: a text 60
  // high gives 260.
  messageBox->setHeight(height);
  node().setHeight(height);
}

void ChatMessageBox::ShowUserPopup() {
  if (member_ && !member_->IsLocalPlayer()) node().inParents<ClanChatController>()->ShowPlayer(*member_);
}

void ChatMessageBox::describe(Describe& t) {
  using C = ChatMessageBox;
  t.members<&C::username, &C::role, &C::time, &C::messageText, &C::userAvatar, &C::memberAvatar,
            &C::userIndicator, &C::memberIndicator, &C::messageBox, &C::onItsWay>()
      .handlers<&C::ShowUserPopup>();
}

}  // namespace velmora
