#include "model/clan/clan_feed.h"

#include <algorithm>

#include "core/push_event_type.h"

namespace velmora {

namespace {

using Message = std::shared_ptr<const ClanChatMessageEvent>;

// A message that the player has written and nobody has got yet; none for all else.
Message unsent(const ClanFeed::Entry& entry) {
  auto message = std::dynamic_pointer_cast<const ClanChatMessageEvent>(entry);
  return message && !message->arrived ? message : nullptr;
}

}  // namespace

bool ClanFeed::recognises(const Entry& entry) {
  if (entry->id != 0 && ids_.contains(entry->id)) return true;
  for (auto each = entries_.rbegin(); each != entries_.rend() && (*each)->createdAt >= entry->createdAt;
       ++each)
    if (isSameEntry(**each, *entry)) {
      if (!unsent(entry)) *each = entry;  // so it has arrived
      return true;
    }
  return false;
}

bool ClanFeed::Add(Entry entry) {
  const bool isKnown = recognises(entry);
  if (entry->id != 0) ids_.insert(entry->id);
  if (isKnown) return false;
  auto place = std::ranges::upper_bound(entries_, entry->createdAt, {},
                                        [](const Entry& each) { return each->createdAt; });
  // Of the same second the server's ids know the order: messages and events come in lists of their own.
  while (entry->id != 0 && place != entries_.begin() && (*std::prev(place))->createdAt == entry->createdAt &&
         (*std::prev(place))->id > entry->id)
    --place;
  entries_.insert(place, std::move(entry));
  return true;
}

std::vector<Message> ClanFeed::Unsent() const {
  std::vector<Message> all;
  for (const auto& entry : entries_)
    if (auto message = unsent(entry)) all.push_back(std::move(message));
  return all;
}

void ClanFeed::RemoveJoinRequest(int64_t id) {
  std::erase_if(entries_, [id](const Entry& each) {
    return each->id == id && each->clanEventType == PushEventType::PENDING_JOIN_REQUEST;
  });
}

}  // namespace velmora
