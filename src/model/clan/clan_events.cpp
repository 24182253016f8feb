/*
 * Turns JSON from the clan's topic and from its history into typed feed entries, and sends the
 * player's own messages and answers to join requests. readClanEvent picks the class by type; the
 * constructors share readBase for type, id and time, and readSubject for the member concerned. An
 * own message starts as not arrived, goes out through Send, and is matched with its returning copy
 * by isSameEntry. Answers to requests change CurrentClan only in the handler of a successful
 * reply.
 */
#include "model/clan/clan_events.h"

#include "config/app_constants.h"
#include "config/request_names.h"
#include "config/server_paths.h"
#include "core/push_event_type.h"
#include "core/utils.h"
#include "model/chat_message.h"
#include "model/clan/clan_analytics.h"
#include "model/games/current_game_holder.h"
#include "model/local_player.h"
#include "net/message_pipe.h"

namespace velmora {

namespace {

// What has happened stands under "data" in the history, and alone in an event that has just come.
const Json& content(const Json& event) { return event["data"].empty() ? event : event["data"]; }

// Sets type, id and time, with fallbacks for both layouts.
void readBase(AbstractClanEvent& entry, PushEventType type, const Json& event) {
  const Json& inner = content(event);
  entry.clanEventType = type;
  // The outer id wins, then the inner one, then "event_id"; a lone event with just "event_id" 7
  // gets id 7. With none of them it is 0, which means unknown.
  entry.id = event["id"].toInt64(inner["id"].toInt64(inner["event_id"].toInt64(0)));
  entry.createdAt = event["created_at"].toInt64(inner["created_at"].toInt64(Utils::Now()));
}

// Whole members, or players who aren't members any more or never were.
std::shared_ptr<ClanMemberModel> readMember(const Json& json) {
  // Null means that nobody is named; the caller decides whether that is an error.
  if (json.empty()) return nullptr;
  // Only an object with both a player and a role is read as a whole member. Otherwise the player
  // is taken from "player" or, if that isn't an object, from the JSON itself.
  if (!json["player"].empty() && !json["role"].empty()) return std::make_shared<ClanMemberModel>(json);
  return std::make_shared<ClanMemberModel>(AbstractPlayer(json["player"].isObject() ? json["player"] : json));
}

std::shared_ptr<ClanMemberModel> readSubject(const Json& inner) {
  // "clan_member" goes first, as it can carry the role; "player" is the fallback.
  auto subject = readMember(inner["clan_member"].empty() ? inner["player"] : inner["clan_member"]);
  if (!subject) throw JsonError("an event about nobody");
  return subject;
}

}  // namespace

// The id stays 0, so until the server's copy comes the message can be recognised only by sender,
// time and text.
ClanChatMessageEvent::ClanChatMessageEvent(std::string messageText)
    : senderId(LocalPlayer::GetInstance().id), text(std::move(messageText)), arrived(false) {
  clanEventType = PushEventType::CLAN_MESSAGE;
  createdAt = Utils::Now();
}

ClanChatMessageEvent::ClanChatMessageEvent(const Json& message)
    : senderId(message["sender"].toInt64()), text(message["message"]["text"].toText()) {
  // Has to run before the timestamp is looked at: it sets the time that remains if the sender's is
  // refused.
  readBase(*this, PushEventType::CLAN_MESSAGE, message);
  // The sender says it, and whatever lies in the future would stay below all that comes later. Clocks err by
  // less than a day.
  constexpr int64_t kDay = 86400;
  const int64_t sentAt = message["timestamp"].toInt64(0);
  // A message stamped an hour ahead keeps its time; one stamped two days ahead, or not at all,
  // keeps what readBase found.
  if (sentAt > 0 && sentAt < Utils::Now() + kDay) createdAt = sentAt;
}

// Without a clan nothing is sent. The original createdAt goes along, so that the copy that comes
// back matches this entry in isSameEntry.
void ClanChatMessageEvent::Send() const {
  const auto& clan = LocalPlayer::GetInstance().clan;
  if (!clan) return;
  const auto message = makeChatMessage(PushEventType::CLAN_MESSAGE, clan->id, text, createdAt);
  MessagePipe::PublishMessageToTopic(AppConstants::clanTopicPrefix + std::to_string(clan->id),
                                     message.dump(2));
}

// A message gets its id only once the server has stored it, and one that was sent twice has two.
bool isSameEntry(const AbstractClanEvent& a, const AbstractClanEvent& b) {
  // Two ids of 0 are no match, since 0 only means that the id isn't known.
  if (a.id != 0 && a.id == b.id) return true;
  if (a.createdAt != b.createdAt) return false;
  // Events other than chat messages are the same only by id; for them one of the casts gives null.
  const auto *one = dynamic_cast<const ClanChatMessageEvent*>(&a),
             *other = dynamic_cast<const ClanChatMessageEvent*>(&b);
  return one && other && one->senderId == other->senderId && one->text == other->text;
}

// The member is read before the base, so an event about nobody throws at once.
ClanMemberEvent::ClanMemberEvent(PushEventType type, const Json& event)
    : member(readSubject(content(event))) {
  readBase(*this, type, event);
}

ClanDonateEvent::ClanDonateEvent(const Json& event)
    : ClanMemberEvent(PushEventType::CLAN_USER_DONATE, event),
      donationAmount(content(event)["amount"].toInt(0)) {}

ClanEventWithDoer::ClanEventWithDoer(PushEventType type, const Json& event) {
  const Json& inner = content(event);
  readBase(*this, type, event);
  subject = readSubject(inner);
  // May be null, unlike the subject, so check it before use.
  doer = readMember(inner["clan_leader"]);
  pendingEventId = inner["pending_event_id"].toInt64(0);
}

ClanJoinRequestEvent::ClanJoinRequestEvent(const Json& event)
    : joinType(joinRequestSource(event["join_type"].toText(""))) {
  readBase(*this, PushEventType::PENDING_JOIN_REQUEST, event);
  // Read from "data" directly, not through content(): a request without that wrapper throws.
  const Json& asking = event["data"]["player"];
  if (!asking.isObject()) throw JsonError("nobody asks to join");
  player.ParseUser(asking);
}

void ClanJoinRequestEvent::AcceptRequest(Reply onSuccess, Reply onFailure) const {
  // The handler keeps a copy of the event, because the reply comes later and this object may be
  // gone from the feed by then.
  auto read = [asked = *this](const Json&) {
    ClanAnalytics::LogRequestAnswered(asked, true);
    const auto& clan = CurrentGameHolder::CurrentClan;
    // The clan may have been dropped while the request was under way; the answer is logged anyway.
    if (!clan) return;
    clan->clanEvents.RemoveJoinRequest(asked.id);
    clan->AddMember(std::make_shared<ClanMemberModel>(asked.player));
  };
  request(ServerPaths::clanJoinAccept, {{"player_id", player.id}}, RequestNames::acceptToClan, onSuccess,
          onFailure, read);
}

void ClanJoinRequestEvent::RejectRequest(Reply onSuccess, Reply onFailure) const {
  // Same as for accepting, but nobody is added.
  auto read = [asked = *this](const Json&) {
    ClanAnalytics::LogRequestAnswered(asked, false);
    if (const auto& clan = CurrentGameHolder::CurrentClan) clan->clanEvents.RemoveJoinRequest(asked.id);
  };
  request(ServerPaths::clanJoinReject, {{"player_id", player.id}}, RequestNames::rejectFromClan, onSuccess,
          onFailure, read);
}

// The type decides alone, and the constructors' JsonError passes through to the caller. Null is no
// error: the feed just has no entry for that type.
std::shared_ptr<AbstractClanEvent> readClanEvent(PushEventType type, const Json& event) {
  switch (type) {
    case PushEventType::CLAN_MESSAGE:
      return std::make_shared<ClanChatMessageEvent>(event);
    case PushEventType::PENDING_JOIN_REQUEST:
      return std::make_shared<ClanJoinRequestEvent>(event);
    case PushEventType::CLAN_LEAVE:
      return std::make_shared<ClanMemberEvent>(type, event);
    case PushEventType::CLAN_USER_DONATE:
      return std::make_shared<ClanDonateEvent>(event);
    case PushEventType::CLAN_USER_ACCEPTED:
    case PushEventType::CLAN_USER_REJECTED:
    case PushEventType::CLAN_KICK:
    case PushEventType::CLAN_USER_PROMOTE:
    case PushEventType::CLAN_USER_DEMOTE:
      return std::make_shared<ClanEventWithDoer>(type, event);
    default:
      return nullptr;
  }
}

}  // namespace velmora
