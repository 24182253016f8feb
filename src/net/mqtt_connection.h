#pragma once
#include <chrono>
#include <condition_variable>
#include <deque>
#include <functional>
#include <map>
#include <mutex>
#include <optional>
#include <string>
#include <vector>

#include "core/chat_pace.h"
#include "core/json.h"
#include "net/received_messages.h"

struct mosquitto;

namespace velmora {

// One client's connection to the broker, and everything about it that happens off the main thread.
class MqttConnection {
 public:
  struct Setup {
    std::string clientId, host;
    int port;
    std::string user, password;
    std::string statusTopic;  // the broker publishes "0" there when the connection is lost
  };
  explicit MqttConnection(const Setup& setup);
  ~MqttConnection();
  MqttConnection(const MqttConnection&) = delete;
  MqttConnection& operator=(const MqttConnection&) = delete;

  void run();  // on a thread of its own: keeps the connection until end()
  // Doesn't wait for it. Without a farewell the broker tells others that this client is gone.
  enum class Farewell { No, Yes };
  void end(Farewell farewell);
  bool connected() const;

  void subscribe(const std::string& topic);
  void unsubscribe(const std::string& topic);
  struct Publication {
    std::string topic, message;
  };
  void publish(const Publication& next);
  // What the broker hasn't confirmed, when that has changed since the last call.
  std::optional<std::deque<Publication>> unsent();
  std::optional<Json> take() { return received_.take(); }  // what has arrived
  // True once after each time that the broker has agreed to all topics, or to another one: what was sent
  // before is lost.
  bool hasTunedIn();

 private:
  using Order = std::function<void()>;
  void give(Order order);  // under the lock
  bool obey();
  void send(const Publication& next);
  void confirmed();
  std::string serve();   // until the connection is lost; says why
  std::string lookUp();  // the host; says why it failed
  void greet();
  void ask(const std::string& topic);
  void answered(int question, bool agreed);
  void askAgain();
  void receive(const std::string& topic, std::string_view payload);

  mosquitto* client_;  // touched by the connection's thread alone
  std::string host_;
  int port_;
  int alarm_;  // wakes that thread
  ReceivedMessages received_;

  // Of that thread alone.
  std::map<int, std::string> asked_;  // topics that the broker hasn't answered yet, by the question's number
  std::vector<std::string> refused_;
  std::chrono::steady_clock::time_point refusedAt_;
  bool hearsMore_ = false;  // than when it was last told
  ChatPace pace_{ChatPace::kSent};
  bool underWay_ = false;  // the first publication

  mutable std::mutex lock_;  // of what follows
  std::condition_variable ended_;
  bool connected_ = false;
  bool ending_ = false;
  std::vector<Order> orders_;
  std::deque<Publication> unsent_;
  bool unsentChanged_ = false;
  std::vector<std::string> subscribedTopics_;
  bool tunedIn_ = false;
};

}  // namespace velmora
