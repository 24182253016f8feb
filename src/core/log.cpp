#include "core/log.h"

#include <cstdio>
#include <mutex>

namespace velmora::Log {
namespace {
std::mutex lock;
std::function<void(LogKind, const std::string&)> listener;
thread_local bool listening = false;
}  // namespace

void write(LogKind kind, std::string_view text) {
  static constexpr const char* names[] = {"warning", "error", "exception"};
  std::string line(text);
  std::function<void(LogKind, const std::string&)> hear;
  {
    std::lock_guard guard(lock);
    std::fprintf(stderr, "%s: %s\n", names[static_cast<int>(kind)], line.c_str());
    hear = listener;
  }
  if (!hear || listening) return;  // a listener that logs must not hear itself
  listening = true;
  try {
    hear(kind, line);
  } catch (...) {
  }
  listening = false;
}

void listen(std::function<void(LogKind, const std::string&)> next) {
  std::lock_guard guard(lock);
  listener = std::move(next);
}

}  // namespace velmora::Log
