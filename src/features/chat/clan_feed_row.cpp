/*
 * Fills one row of the clan's feed, which the list reuses for different entries. ScrollCellIndex
 * asks the chat for the entry, picks the chat message, the join request or the event line by the
 * entry's type, sets that one up and takes over its height. ClanEventLine words the remaining
 * events, such as a donation or a promotion, and remembers whom a tap should lead to.
 */
#include "features/chat/clan_feed_row.h"

#include <algorithm>

#include "core/localization.h"
#include "core/push_event_type.h"
#include "core/utils.h"
#include "engine/describe.h"
#include "features/chat/clan_chat.h"
#include "ui/theme_colors.h"

namespace velmora {

using Localization::GetText;

namespace {

const Registered<ClanEventLine> lineType("ClanEventLine");
const Registered<ClanFeedRow> rowType("ClanFeedRow");

// An acceptance is worded by whether somebody did it: with a doer the member was accepted, without
// one they joined. A type without a case of its own gets the text for a demotion.
const char* textKey(const AbstractClanEvent& event, bool hasDoer) {
  switch (event.clanEventType) {
    case PushEventType::CLAN_LEAVE:
      return "User_Left_Clan";
    case PushEventType::CLAN_USER_DONATE:
      return "User_Donate_Clan";
    case PushEventType::CLAN_USER_ACCEPTED:
      return hasDoer ? "User_Accepted_By" : "User_Joined_Clan";
    case PushEventType::CLAN_USER_REJECTED:
      return "User_Rejected_By";
    case PushEventType::CLAN_KICK:
      return "User_Kicked_By";
    case PushEventType::CLAN_USER_PROMOTE:
      return "User_Promoted_By";
    default:
      return "User_Demoted_By";
  }
}

bool isGood(PushEventType type) {
  using enum PushEventType;
  return type == CLAN_USER_ACCEPTED || type == CLAN_USER_PROMOTE || type == CLAN_USER_DONATE;
}

}  // namespace

void ClanEventLine::Setup(const AbstractClanEvent& event) {
  std::string doer, amount;
  if (const auto* change = dynamic_cast<const ClanEventWithDoer*>(&event)) {
    about_ = change->subject;
    if (change->doer) doer = change->doer->username;
  } else {
    // The cast to a reference throws std::bad_cast for an event that is neither of the two kinds,
    // so a new kind of event needs a branch here.
    about_ = dynamic_cast<const ClanMemberEvent&>(event).member;
    if (const auto* donation = dynamic_cast<const ClanDonateEvent*>(&event))
      amount = Utils::LocalizeDigits(std::to_string(donation->donationAmount), false);
  }
  text->setText(GetText(textKey(event, !doer.empty()),
                        {{"$$username", about_->username}, {"$$doer", doer}, {"$$amount", amount}}));
  constexpr float kWidest = 860;
  // Short texts keep their own width and long ones stop at the limit: 500 gives 501, 900 gives
  // 860.
  width->width = std::min(text->preferredWidth() + 1, kWidest);
  text->setColor(isGood(event.clanEventType) ? ThemeColors::GetGreen(3) : ThemeColors::GetRed(3));
  // Comes last, because the text above still needs the name. The player's own donation then leads
  // nowhere when tapped.
  if (event.clanEventType == PushEventType::CLAN_USER_DONATE && about_->IsLocalPlayer()) about_ = nullptr;
}

void ClanEventLine::ShowUserPopup() {
  if (about_) node().inParents<ClanChatController>()->ShowPlayer(*about_);
}

void ClanEventLine::describe(Describe& t) {
  t.members<&ClanEventLine::text, &ClanEventLine::width>().handlers<&ClanEventLine::ShowUserPopup>();
}

void ClanFeedRow::ScrollCellIndex(int index) {
  const auto& chat = *node().inParents<ClanChatController>();
  // The index counts in the chat's shown_, not in the live feed, and one past its end throws
  // std::out_of_range.
  const auto& entry = chat.entry(index);
  const auto* message = dynamic_cast<const ClanChatMessageEvent*>(entry.get());
  const auto request = std::dynamic_pointer_cast<const ClanJoinRequestEvent>(entry);
  const Component& seen = message   ? static_cast<Component&>(*chatMessageBox)
                          : request ? static_cast<Component&>(*joinRequestMessage)
                                    : *eventLine;
  // All three are switched, not just the chosen one, since the row may still show what its
  // previous entry needed.
  for (const Component* each :
       {static_cast<Component*>(chatMessageBox.get()), static_cast<Component*>(joinRequestMessage.get()),
        static_cast<Component*>(eventLine.get())})
    each->node().setActive(each == &seen);
  if (message)
    chatMessageBox->Setup(*message, chat.clan());
  else if (request)
    joinRequestMessage->Setup(request);
  else
    eventLine->Setup(*entry);
  // Read after the setup, because a chat message sets its height there from its text.
  node().setHeight(seen.node().height());
}

void ClanFeedRow::describe(Describe& t) {
  t.members<&ClanFeedRow::chatMessageBox, &ClanFeedRow::eventLine, &ClanFeedRow::joinRequestMessage>();
}

}  // namespace velmora
