#pragma once
#include <memory>
#include <string>

#include "core/json.h"
#include "engine/component.h"

namespace velmora {

class MqttConnection;

// The client's side of the real-time channel. It connects by itself again after each loss, with all its
// topics. Each message reaches the listener on the main thread, one in a frame, in the order of their
// arrival; what isn't a JSON object is dropped.
class Mqtt : public Component {
 public:
  using Listener = Callback<const Json&>;

  // Each time that the topics are subscribed: at first, after a lost connection, and when there is another
  // one. What was sent before didn't come.
  Action tunedIn;

  void ConnectMqtt(const std::string& clientId, const std::string& host, int port, Listener listener);
  void SubscribeToTopic(const std::string& topic);
  void UnSubscribeFromTopic(const std::string& topic);
  // Without a connection the message waits for the player's next one, also when the game has ended meanwhile.
  void PublishToTopic(const std::string& topic, const std::string& message);
  void Disconnect();
  bool IsConnected() const;
  bool IsTunedIn() const { return isTunedIn_; }

  void update() override;
  void appQuits() override { keepUnsent(); }
  void destroyed() override { Disconnect(); }

 private:
  void keepUnsent();

  std::string player_;
  Listener listener_;
  bool isTunedIn_ = false;
  std::shared_ptr<MqttConnection> connection_;
};

}  // namespace velmora
