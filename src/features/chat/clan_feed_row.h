#pragma once
#include "engine/controls/recycling_list.h"
#include "engine/label.h"
#include "features/chat/chat_message_box.h"
#include "features/chat/join_request_message.h"

namespace velmora {

// A line about what has happened to a member. A tap leads to them.
class ClanEventLine : public Component {
 public:
  Ref<Label> text;
  Ref<LayoutWish> width;  // of the text, which two long names fill

  void Setup(const AbstractClanEvent& event);
  void ShowUserPopup();
  static void describe(Describe& t);

 private:
  std::shared_ptr<const ClanMemberModel> about_;  // none: it leads nowhere
};

// An entry of a clan's feed: one of three things is seen, and the row is as high as that.
class ClanFeedRow : public Component, public ListCell {
 public:
  Ref<ChatMessageBox> chatMessageBox;
  Ref<ClanEventLine> eventLine;
  Ref<JoinRequestMessage> joinRequestMessage;

  void ScrollCellIndex(int index) override;
  static void describe(Describe& t);
};

}  // namespace velmora
