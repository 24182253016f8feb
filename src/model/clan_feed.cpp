/*
 * Keeps a clan's events sorted by time, oldest first, and turns away those it recognises. An entry
 * is recognised by its id or, for a chat message, by its content.
 */
#include "model/clan_feed.h"

#include <algorithm>

namespace velmora {

// A message that is heard live, or was written here, has no id yet; its stored copy has one.
bool ClanFeed::knows(const AbstractClanEvent& entry) const {
  if (entry.id != 0 && ids_.contains(entry.id)) return true;
  const auto* message = dynamic_cast<const ClanChatMessageEvent*>(&entry);
  if (!message) return false;
  // Walks back from the newest and stops at the first older entry, which works only while the list
  // is sorted.
  for (auto each = entries_.rbegin(); each != entries_.rend() && (*each)->createdAt >= entry.createdAt;
       ++each) {
    const auto* other = dynamic_cast<const ClanChatMessageEvent*>(each->get());
    // Two messages that both have ids are told apart by them, even with the same text.
    if (other && (other->id == 0 || entry.id == 0) && other->IsSameMessage(*message)) return true;
  }
  return false;
}

bool ClanFeed::Add(Entry entry) {
  if (knows(*entry)) return false;
  if (entry->id != 0) ids_.insert(entry->id);
  // Goes behind entries of the same time: a new 20 among 10, 20, 30 lands before the 30.
  auto place = std::ranges::upper_bound(entries_, entry->createdAt, {},
                                        [](const Entry& each) { return each->createdAt; });
  entries_.insert(place, std::move(entry));
  return true;
}

void ClanFeed::RemoveJoinRequest(int64_t id) {
  std::erase_if(entries_, [id](const Entry& each) {
    return each->id == id && each->clanEventType == PushEventType::PENDING_JOIN_REQUEST;
  });
}

}  // namespace velmora
