#pragma once
#include <cstdint>
#include <string>

#include "core/push_event_type.h"
#include "server/edition.h"

// What goes over the real-time channel, and where.
namespace velmora::server {

// Players publish only the two messages; all others come from the server.
using Event = PushEventType;

// Players of each edition hear on topics of their own, which begin with this.
inline constexpr Phrase kRegions{"/international/mena", "", "/international"};

inline std::string topicOf(Edition edition, const char* kind, int64_t id) {  // of a "player" or a "clan"
  return std::string(kRegions.in(edition)) + "/" + kind + "/" + std::to_string(id);
}

}  // namespace velmora::server
