#pragma once
#include <algorithm>

namespace velmora {

// Chat messages go as fast as people write: some at once, and one more with each second. The broker drops
// what comes faster, so the client lets the rest wait. It keeps below half, since a client that is started
// again begins anew while the broker goes on counting.
class ChatPace {
 public:
  static constexpr int kPassedOn = 20, kSent = 8;

  explicit ChatPace(int atOnce = kPassedOn) : atOnce_(atOnce) {}
  bool allows(double now) {  // one more; in seconds
    used_ = std::max(used_, now - atOnce_);
    if (used_ + 1 > now) return false;
    used_ += 1;
    return true;
  }

 private:
  int atOnce_;
  double used_ = 0;  // as a time
};

}  // namespace velmora
