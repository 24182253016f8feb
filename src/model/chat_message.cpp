/*
 * Builds the JSON of an outgoing chat message.
 */
#include "model/chat_message.h"

#include "core/cipher/random_text.h"
#include "model/local_player.h"

namespace velmora {

Json makeChatMessage(PushEventType type, int64_t recipient, const std::string& text, int64_t time) {
  // The id at the end is drawn anew on each call, so a message that is built twice gets two ids
  // and can't be recognised by them.
  return Json::object({{"recipient", recipient},
                       {"type", static_cast<int>(type)},
                       {"message", Json::object({{"text", text}})},
                       {"timestamp", time},
                       {"content", text},
                       {"sender", LocalPlayer::GetInstance().id},
                       {"message_id", randomText(16, "0123456789abcdef")}});
}

}  // namespace velmora
