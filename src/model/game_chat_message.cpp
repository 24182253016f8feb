/*
 * Reads a chat line from the history or from a real-time event. The new value is complete before
 * it is assigned, so a throw leaves the old line unchanged.
 */
#include "model/game_chat_message.h"

namespace velmora {

void GameChatMessage::ParseHistoryMessage(const Json& json) {
  *this = {json["id"].toInt64(), json["text"].toText(""), json["sender_id"].toInt64(),
           json["created_at"].toInt64()};
}

void GameChatMessage::ParsePushMessage(const Json& json) {
  if (!json["message"].isObject()) throw JsonError("a chat event without a message");
  *this = {json["recipient"].toInt64(), json["message"]["text"].toText(""), json["sender"].toInt64(),
           json["timestamp"].toInt64()};
}

}  // namespace velmora
