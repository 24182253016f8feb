/*
 * Joins the main thread to a broker connection that runs on a thread of its own. ConnectMqtt()
 * builds the connection, queues the stored messages of this player on it and starts it; update()
 * then saves what is still unconfirmed, signals tunedIn and hands over one message at most.
 * Subscribing and publishing use the connection unchecked, so ConnectMqtt() comes first.
 */
#include "net/mqtt.h"

#include "config/app_constants.h"
#include "core/files.h"
#include "core/log.h"
#include "core/serial_queue.h"
#include "net/game_link.h"
#include "net/mqtt_connection.h"
#include "platform/protected_storage.h"

namespace velmora {

namespace {

constexpr auto kUnsent = "unsentMessages";  // and the player's id

// The thread of the connections, one after another. At the program's end the last one breaks off, so that the
// broker tells the others.
struct Channel {
  SerialQueue thread;
  std::weak_ptr<MqttConnection> last;

  void open(const std::shared_ptr<MqttConnection>& connection) {
    last = connection;
    // The task holds the connection too, so it lives until run() returns, even when its Mqtt is
    // gone.
    thread.run([connection] { connection->run(); });
  }
  ~Channel() {
    if (auto connection = last.lock()) connection->end(MqttConnection::Farewell::No);
  }
};

}  // namespace

void Mqtt::ConnectMqtt(const std::string& clientId, const std::string& host, int port, Listener listener) {
  static Channel channel;
  // Fixed here, so that unsent messages stay filed under the player who wrote them.
  player_ = std::to_string(gameLink.playerId());
  listener_ = std::move(listener);
  connection_ = std::make_shared<MqttConnection>(
      MqttConnection::Setup{clientId, host, port, player_, gameLink.chatToken(),
                            AppConstants::playerTopicPrefix + player_ + "/status"});
  // Queued before the channel opens and before anything new, so the older messages go out first.
  const auto kept = Json::parse(ProtectedStorage::read(kUnsent + player_)).value_or(Json());
  for (const auto& each : kept.items())
    connection_->publish({each["topic"].toText(""), each["message"].toText("")});
  channel.open(connection_);
}

// For the player's next connection, also after another start of the game.
void Mqtt::keepUnsent() {
  if (!connection_) return;
  const auto unsent = connection_->unsent();
  // Nothing means unchanged; an empty list is still written, and so clears what was stored.
  if (!unsent) return;
  Json messages = Json::array();
  for (const auto& [topic, message] : *unsent)
    messages.add(Json::object({{"topic", topic}, {"message", message}}));
  try {
    ProtectedStorage::write(kUnsent + player_, messages.dump());
  } catch (const FileError& error) {
    Log::error(error.what());  // they wait until the program ends
  }
}

void Mqtt::SubscribeToTopic(const std::string& topic) { connection_->subscribe(topic); }
void Mqtt::UnSubscribeFromTopic(const std::string& topic) { connection_->unsubscribe(topic); }
void Mqtt::PublishToTopic(const std::string& topic, const std::string& message) {
  connection_->publish({topic, message});
  keepUnsent();
}
bool Mqtt::IsConnected() const { return connection_ && connection_->connected(); }

void Mqtt::Disconnect() {
  keepUnsent();
  if (connection_) connection_->end(MqttConnection::Farewell::Yes);
}

void Mqtt::update() {
  keepUnsent();
  if (!connection_) return;
  // A loss clears this at once, but only an answer about the topics sets it again, not the mere
  // connection.
  isTunedIn_ &= connection_->connected();
  if (connection_->hasTunedIn()) {
    isTunedIn_ = true;
    tunedIn();
  }
  if (auto message = connection_->take()) listener_(*message);
}

}  // namespace velmora
