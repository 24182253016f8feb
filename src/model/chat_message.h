#pragma once
#include <cstdint>
#include <string>

#include "core/json.h"

namespace velmora {

enum class PushEventType : int;

// A message of the signed-in player, as clients send it to one another: NEW_MESSAGE to a player, CLAN_MESSAGE
// to a clan. By its "message_id" the broker knows it when it comes once more, since its confirmation got
// lost.
Json makeChatMessage(PushEventType type, int64_t recipient, const std::string& text, int64_t time);

}  // namespace velmora
