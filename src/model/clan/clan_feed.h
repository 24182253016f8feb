#pragma once
#include <memory>
#include <unordered_set>
#include <vector>

#include "model/clan/clan_events.h"

namespace velmora {

// A clan's entries by time, the oldest first, each of them once: what is heard live comes again with the
// history.
class ClanFeed {
 public:
  using Entry = std::shared_ptr<const AbstractClanEvent>;

  const std::vector<Entry>& entries() const { return entries_; }
  bool Add(Entry entry);  // false when it is known already
  // What the player has written and nobody has got yet.
  std::vector<std::shared_ptr<const ClanChatMessageEvent>> Unsent() const;
  void RemoveJoinRequest(int64_t id);

 private:
  bool recognises(const Entry& entry);

  std::vector<Entry> entries_;
  std::unordered_set<int64_t> ids_;  // also of what was removed
};

}  // namespace velmora
