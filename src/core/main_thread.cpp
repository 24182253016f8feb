/*
 * Passes work from any thread to the main thread through one locked queue, which drain empties.
 * Errands are counted apart from that queue, and idle wants both at zero.
 */
#include "core/main_thread.h"

#include <atomic>
#include <chrono>
#include <condition_variable>
#include <mutex>
#include <vector>

#include "core/log.h"

namespace velmora {
namespace {
struct Queue {
  std::mutex lock;
  std::condition_variable changed;
  std::vector<std::function<void()>> posted;
};
// Never destroyed, since a thread may still post while the program ends.
Queue& queue() {
  static Queue& instance = *new Queue;
  return instance;
}
std::atomic<int> errands = 0;
std::atomic<void (*)()> waker = nullptr;
}  // namespace

namespace MainThread {

void post(std::function<void()> work) {
  auto& [lock, changed, posted] = queue();
  {
    std::lock_guard guard(lock);
    posted.push_back(std::move(work));
  }
  changed.notify_all();
  if (auto wake = waker.load()) wake();
}

void onPost(void (*wake)()) { waker = wake; }

int drain() {
  std::vector<std::function<void()>> ready;
  {
    std::lock_guard guard(queue().lock);
    // Swapping lets the work run without the lock, so it can post again without a deadlock.
    ready.swap(queue().posted);
  }
  for (auto& work : ready) {
    try {
      work();
    } catch (const std::exception& error) {
      Log::write(LogKind::Exception, std::string("main thread: ") + error.what());
    }
    work = nullptr;  // its errand ends here, not when all have run
  }
  return static_cast<int>(ready.size());
}

void wait(double seconds) {
  std::unique_lock guard(queue().lock);
  // The condition is also checked before sleeping, so work that is already posted ends the wait at
  // once.
  queue().changed.wait_for(guard, std::chrono::duration<double>(seconds),
                           [] { return !queue().posted.empty(); });
}

bool idle() {
  std::lock_guard guard(queue().lock);
  // An errand copied into posted work still counts after drain has taken that work off the queue,
  // until the work is cleared.
  return queue().posted.empty() && errands == 0;
}

}  // namespace MainThread

Errand::Errand() { ++errands; }
// Each copy's destructor counts down once, so each copy must count up.
Errand::Errand(const Errand&) { ++errands; }
Errand::~Errand() { --errands; }

}  // namespace velmora
