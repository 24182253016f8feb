#pragma once
#include <exception>
#include <string>

// One wall around every callback: an error in a click, reply, event, routine step or lifecycle callback is
// logged with where it happened, ends that callback alone, and the frame goes on.
namespace velmora::Wall {

void report(const std::string& where, const char* what);
// What must not stay up after a reply that failed half-way (the loading overlay, the back lock) is taken down
// by this.
inline void (*afterFailedReply)() = nullptr;

// `where` is a text, or something callable that makes one only when it is needed. False when the callback
// failed.
template <class Where, class Callback>
bool around(Where&& where, Callback&& callback) {
  const char* what = nullptr;
  std::string text;
  try {
    callback();
    return true;
  } catch (const std::exception& error) {
    text = error.what();
    what = text.c_str();
  } catch (...) {
    what = "unknown error";
  }
  if constexpr (requires { where(); })
    report(where(), what);
  else
    report(where, what);
  return false;
}

template <class Where, class Callback>
bool aroundReply(Where&& where, Callback&& callback) {
  if (around(where, callback)) return true;
  if (afterFailedReply) around("after a failed reply", afterFailedReply);
  return false;
}

}  // namespace velmora::Wall
