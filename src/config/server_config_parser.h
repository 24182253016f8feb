#pragma once
#include "core/json.h"

namespace velmora::ServerConfigParser {

// Copies what the game server's configuration object holds into ServerFlags, AppConstants and MarketLinks. A
// value that can't be read throws JsonError: what stands before it has been taken, what stands after it
// hasn't.
void ParseConfigServerFlags(const Json& config);

}  // namespace velmora::ServerConfigParser
