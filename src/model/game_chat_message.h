#pragma once
#include <cstdint>
#include <string>

#include "core/json.h"

namespace velmora {

// One line of the chat with an opponent. Both ways to read one throw JsonError when more than the text is
// missing.
struct GameChatMessage {
  int64_t id = 0;  // of the message, or of the recipient when it came by the real-time channel
  std::string text;
  int64_t senderId = 0;
  int64_t time = 0;  // Unix seconds

  void ParseHistoryMessage(const Json& json);
  void ParsePushMessage(const Json& json);
};

}  // namespace velmora
