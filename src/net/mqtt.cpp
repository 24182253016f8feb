#include "net/mqtt.h"

#include "config/app_constants.h"
#include "core/serial_queue.h"
#include "net/game_link.h"
#include "net/mqtt_connection.h"

namespace velmora {

namespace {

// The thread of the connections, one after another. At the program's end the last one breaks off, so that the
// broker tells the others.
struct Channel {
  // Of the thread: what the last connection couldn't deliver, and the player who has written it.
  std::deque<MqttConnection::Publication> unsent;
  std::string writer;
  SerialQueue thread;
  std::weak_ptr<MqttConnection> last;

  void open(const std::shared_ptr<MqttConnection>& connection, const std::string& player) {
    last = connection;
    thread.run([this, connection, player] {
      if (std::exchange(writer, player) != player) unsent.clear();
      unsent = connection->run(std::move(unsent));
    });
  }
  ~Channel() {
    if (auto connection = last.lock()) connection->end(MqttConnection::Farewell::No);
  }
};

}  // namespace

void Mqtt::ConnectMqtt(const std::string& clientId, const std::string& host, int port, Listener listener) {
  static Channel channel;
  auto id = std::to_string(gameLink.playerId());
  listener_ = std::move(listener);
  connection_ = std::make_shared<MqttConnection>(MqttConnection::Setup{
      clientId, host, port, id, gameLink.chatToken(), AppConstants::playerTopicPrefix + id + "/status"});
  channel.open(connection_, id);
}

void Mqtt::SubscribeToTopic(const std::string& topic) { connection_->subscribe(topic); }
void Mqtt::UnSubscribeFromTopic(const std::string& topic) { connection_->unsubscribe(topic); }
void Mqtt::PublishToTopic(const std::string& topic, const std::string& message) {
  connection_->publish(topic, message);
}
bool Mqtt::IsConnected() const { return connection_ && connection_->connected(); }

void Mqtt::Disconnect() {
  if (connection_) connection_->end(MqttConnection::Farewell::Yes);
}

void Mqtt::update() {
  if (!connection_) return;
  isTunedIn_ &= connection_->connected();
  if (connection_->hasTunedIn()) {
    isTunedIn_ = true;
    tunedIn();
  }
  if (auto message = connection_->take()) listener_(*message);
}

}  // namespace velmora
