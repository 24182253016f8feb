/*
 * Keeps messages in two queues under one lock and posts an empty task to the main thread for as
 * long as something waits, so that each frame that takes a message leads to the next.
 */
#include "net/received_messages.h"

#include "core/main_thread.h"
#include "core/push_event_type.h"

namespace velmora {

namespace {

bool isChat(const Json& message) {
  auto type = parsePushEventType(message["type"]);
  return type == PushEventType::NEW_MESSAGE || type == PushEventType::CLAN_MESSAGE;
}

// The next frame takes one; it may be waiting for something to do.
void wake() {
  MainThread::post([] {});
}

}  // namespace

void ReceivedMessages::put(Json message) {
  std::lock_guard guard(lock_);
  // If something waits already, a wake-up is already due.
  if (events_.empty() && chat_.empty()) wake();
  (isChat(message) ? chat_ : events_).push_back(std::move(message));
  // The 201st chat message pushes out the oldest.
  if (chat_.size() > kMostChat) chat_.pop_front();
}

std::optional<Json> ReceivedMessages::take() {
  std::lock_guard guard(lock_);
  auto& queue = events_.empty() ? chat_ : events_;
  if (queue.empty()) return {};
  Json message = std::move(queue.front());
  queue.pop_front();
  if (!events_.empty() || !chat_.empty()) wake();
  return message;
}

}  // namespace velmora
