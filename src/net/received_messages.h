#pragma once
#include <deque>
#include <mutex>
#include <optional>

#include "core/json.h"

namespace velmora {

// What has come on the real-time channel and waits for a frame. Nobody can fill it up or hold a game up by
// writing much: chat waits for everything else, and only the latest of it stays. The server has the rest.
class ReceivedMessages {
 public:
  static constexpr size_t kMostChat = 200;

  void put(Json message);  // from any thread
  std::optional<Json> take();

 private:
  std::mutex lock_;
  std::deque<Json> events_, chat_;
};

}  // namespace velmora
