#pragma once
#include <functional>
#include <string>

#include "engine/action.h"

namespace velmora {

struct PushMessage {
  bool opened = false;  // the player tapped its notification and came into the game by it
  std::string title, body;
};

// The phone's push messages. A desktop has none: it hands out the token of this installation, and no message
// ever comes. Everything is called on the main thread, in a later frame.
class PushService {
 public:
  virtual ~PushService() = default;
  virtual void checkDependencies(Callback<bool> available);
  virtual void listen(Callback<const std::string&> token, Callback<const PushMessage&> message);
  virtual void subscribe(const std::string& /*topic*/) {}

  static PushService& get();
  static void use(PushService* service);  // another one, or none for the desktop's
};

}  // namespace velmora
