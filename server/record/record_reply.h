#pragma once
#include "server/call.h"

namespace velmora::server {

constexpr const char* kHintCurrency = "COIN";

// What the client is told at each step of a record game: all of its state. Without a question it is over.
Json recordReply(Call& call, const RecordGame& game, bool newZone = false);

}  // namespace velmora::server
