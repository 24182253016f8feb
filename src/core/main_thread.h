#pragma once
#include <functional>

// Work that other threads hand to the main thread, and the count of what is still on its way there.
namespace velmora {

namespace MainThread {
// From any thread: runs in a later frame, in the order of the calls.
void post(std::function<void()> work);
// Runs what was posted before this call; what that work posts waits for the next one. Returns how much ran.
int drain();
// Blocks until something is posted or the time is over.
void wait(double seconds);
bool idle();  // nothing posted and no errand under way
// Called after each post, on the thread that posted: wakes a main thread that waits for something else.
void onPost(void (*wake)());
}  // namespace MainThread

// Lives as long as a request, download or worker task is on its way back to the main thread. A held clock
// stands still meanwhile, so that a question's time never runs out at the machine's mood. Copy it into the
// work; the last copy counts it out.
class Errand {
 public:
  Errand();
  Errand(const Errand&);
  Errand& operator=(const Errand&) = default;
  ~Errand();
};

}  // namespace velmora
