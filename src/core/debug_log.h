#pragma once
#include <string_view>

#include "core/log.h"

namespace velmora {

enum class LogColor { Lime, Green, Aqua, Blue, Navy, Purple, Pink, Red, Orange, Yellow };

namespace DebugLog {

// Does nothing, in every build: what is handed over may hold replies, names and tokens. Hand over the pieces
// of a message, not a text put together for it.
template <class... Pieces>
void Log(const Pieces&...) {}

inline void LogError(std::string_view message) { Log::error(message); }

}  // namespace DebugLog
}  // namespace velmora
