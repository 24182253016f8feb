/*
 * Prints each entry to standard error, then passes it to the listeners registered by name. One
 * lock guards both the output and the listener table.
 */
#include "core/log.h"

#include <cstdio>
#include <map>
#include <mutex>

namespace velmora::Log {
namespace {
std::mutex lock;
std::map<std::string, std::function<void(LogKind, const std::string&)>> listeners;
thread_local bool listening = false;
}  // namespace

void write(LogKind kind, std::string_view text) {
  static constexpr const char* names[] = {"warning", "error", "exception"};
  std::string line(text);
  decltype(listeners) hear;
  {
    std::lock_guard guard(lock);
    std::fprintf(stderr, "%s: %s\n", names[static_cast<int>(kind)], line.c_str());
    // Listeners run from this copy after the lock is released, so one may call listen or write
    // without a deadlock.
    hear = listeners;
  }
  // The flag is per thread: entries written meanwhile by other threads still reach the listeners.
  if (listening) return;  // a listener that logs must not hear itself
  listening = true;
  for (const auto& [name, listener] : hear) {
    try {
      listener(kind, line);
    } catch (...) {
    }
  }
  listening = false;
}

void listen(std::function<void(LogKind, const std::string&)> listener, const std::string& name) {
  std::lock_guard guard(lock);
  if (listener)
    listeners[name] = std::move(listener);
  else
    listeners.erase(name);
}

}  // namespace velmora::Log
