#pragma once
#include <functional>
#include <string>
#include <string_view>

namespace velmora {

enum class LogKind { Warning, Error, Exception };

// The program's log: what went wrong, one line each, on standard error. Never hand it a token, key or
// password.
namespace Log {
void write(LogKind kind, std::string_view text);
inline void warning(std::string_view text) { write(LogKind::Warning, text); }
inline void error(std::string_view text) { write(LogKind::Error, text); }
// Called for each entry, on the thread that wrote it. Replaces the one before of the same name; an empty one
// removes it.
void listen(std::function<void(LogKind, const std::string&)> listener, const std::string& name = "");
}  // namespace Log

}  // namespace velmora
