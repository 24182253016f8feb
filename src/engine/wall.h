#pragma once
#include <string_view>
#include <vector>

#include "engine/ref.h"

// One wall around every callback: an error in a click, reply, event, routine step or lifecycle callback is
// logged with where it happened, ends that callback alone, and the frame goes on.
namespace velmora::Wall {

// Whose callbacks an error has left on its way out, the one that threw first.
using Owners = std::vector<Ref<Object>>;
void leaves(const Ref<Object>& owner);  // called by Callback while the error passes

// What must not stay up after a reply that failed half-way (the loading overlay, the back lock) is taken down
// by this. The owners are those who waited for the reply.
inline void (*afterFailedReply)(const Owners& owners) = nullptr;

// What runs now, within what ran it.
class Running {
 public:
  Running(std::string_view what, const Object* whose);
  ~Running();
  Owners failed() const;  // logs the error that is being caught

 private:
  std::string_view what_;
  const Object* whose_;
  const Running* within_;
};

// False when the callback failed.
template <class Callback>
bool around(std::string_view what, const Object* whose, const Callback& callback, Owners* owners = nullptr) {
  const Running now(what, whose);
  try {
    callback();
    return true;
  } catch (...) {
    Owners left = now.failed();
    if (owners) *owners = std::move(left);
    return false;
  }
}

template <class Callback>
bool around(std::string_view what, const Callback& callback) {
  return around(what, nullptr, callback);
}

template <class Callback>
bool aroundReply(std::string_view what, const Callback& callback) {
  Owners owners;
  if (around(what, nullptr, callback, &owners)) return true;
  if (afterFailedReply) around("after a failed reply", [&] { afterFailedReply(owners); });
  return false;
}

}  // namespace velmora::Wall
