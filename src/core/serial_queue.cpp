/*
 * Runs queued tasks on one worker thread, started under the lock so that concurrent first calls
 * can't start two.
 */
#include "core/serial_queue.h"

#include "core/log.h"

namespace velmora {

SerialQueue::~SerialQueue() {
  {
    std::lock_guard guard(lock_);
    ending_ = true;
  }
  changed_.notify_all();
  if (thread_.joinable()) thread_.join();
}

void SerialQueue::run(std::function<void()> task) {
  {
    std::lock_guard guard(lock_);
    tasks_.push_back(std::move(task));
    if (!thread_.joinable()) thread_ = std::thread([this] { work(); });
  }
  changed_.notify_all();
}

void SerialQueue::wait() {
  std::unique_lock guard(lock_);
  // A task must not call this on its own queue: busy_ stays true until that task returns.
  changed_.wait(guard, [this] { return tasks_.empty() && !busy_; });
}

void SerialQueue::work() {
  std::unique_lock guard(lock_);
  while (true) {
    changed_.wait(guard, [this] { return ending_ || !tasks_.empty(); });
    // Checked instead of ending_, so remaining tasks still run before the thread ends.
    if (tasks_.empty()) return;
    auto task = std::move(tasks_.front());
    tasks_.pop_front();
    busy_ = true;
    guard.unlock();
    try {
      task();
    } catch (const std::exception& error) {
      Log::write(LogKind::Exception, std::string("worker: ") + error.what());
    }
    // Frees what the task captured while unlocked and before wait can return.
    task = nullptr;
    guard.lock();
    busy_ = false;
    changed_.notify_all();
  }
}

}  // namespace velmora
