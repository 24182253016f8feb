#pragma once
#include <cstdint>
#include <memory>
#include <string>

#include "model/clan/abstract_clan_model.h"
#include "model/clan/clan_member_model.h"

namespace velmora {

enum class PushEventType : int;

// An entry of a clan's feed: what somebody has written, and what has happened to the members.
class AbstractClanEvent {
 public:
  int64_t id = 0;         // 0: the server hasn't told it yet
  int64_t createdAt = 0;  // server time
  PushEventType clanEventType{};

  virtual ~AbstractClanEvent() = default;
};

class ClanChatMessageEvent : public AbstractClanEvent {
 public:
  int64_t senderId = 0;
  std::string text;
  bool arrived = true;  // false: written here, and the channel hasn't brought it back yet

  explicit ClanChatMessageEvent(std::string messageText);  // the signed-in player's, now
  explicit ClanChatMessageEvent(const Json& message);      // throws JsonError without a sender or a text
  // To the other members, and back to this one, which is how it is known to have arrived.
  void Send() const;
};

// Somebody has left.
class ClanMemberEvent : public AbstractClanEvent {
 public:
  std::shared_ptr<ClanMemberModel> member;

  ClanMemberEvent(PushEventType type, const Json& event);
};

class ClanDonateEvent : public ClanMemberEvent {
 public:
  int donationAmount = 0;  // coins

  explicit ClanDonateEvent(const Json& event);
};

// Somebody was let in, turned down, removed, promoted or demoted.
class ClanEventWithDoer : public AbstractClanEvent {
 public:
  std::shared_ptr<ClanMemberModel> subject;
  std::shared_ptr<ClanMemberModel> doer;  // none when nobody had to agree
  int64_t pendingEventId = 0;             // the request to join that this answers

  ClanEventWithDoer(PushEventType type, const Json& event);
};

// Somebody wants to join, and the clan's leaders have yet to say what they think of it.
class ClanJoinRequestEvent : public AbstractClanEvent {
 public:
  AbstractPlayer player;
  JoinRequestSource joinType = JoinRequestSource::NORMAL;

  explicit ClanJoinRequestEvent(const Json& event);
  // The clan knows the new member, and the request is gone from its feed, when `onSuccess` hears of it.
  void AcceptRequest(Reply onSuccess, Reply onFailure) const;
  void RejectRequest(Reply onSuccess, Reply onFailure) const;
};

// Whether both tell the same, from different sources.
bool isSameEntry(const AbstractClanEvent& a, const AbstractClanEvent& b);

// Reads an event of the clan's topic or of the history that comes with the clan. None for types that the feed
// doesn't show; throws JsonError for one that can't be read.
std::shared_ptr<AbstractClanEvent> readClanEvent(PushEventType type, const Json& event);

}  // namespace velmora
