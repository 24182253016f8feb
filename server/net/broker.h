#pragma once
#include <condition_variable>
#include <functional>
#include <mutex>
#include <set>
#include <string>
#include <thread>

#include "core/json.h"
#include "core/serial_queue.h"
#include "server/net/authority.h"

struct mosquitto;

namespace velmora::server {

// The real-time channel: a mosquitto of our own, as a child that ends with us and is started again when it
// dies, and our connection to it.
class Broker {
 public:
  // What is published here tells the broker's rules about players: {"7": {"clan": 3, "blocks": [5]}}.
  static constexpr const char* kPlayers = "$CONTROL/velmora/players";
  // Not by name: clients may try only its first address, which can be that of IPv6.
  static constexpr const char* kHost = "127.0.0.1";

  struct Setup {
    const Authority& authority;
    std::string folder;
    std::string secret;  // signs the players' chat tokens
    int port = 0;        // 0 takes a free one
    // Called on threads of its own.
    std::function<void()> greet;  // a new broker knows no player and lets none in; tell it
    std::function<void(const std::string& topic, const Json& message)> hear;  // chat
    std::function<void(int64_t player)> leave;  // a player's client has lost its connection
  };
  explicit Broker(Setup setup);
  ~Broker();
  int port() const { return setup_.port; }

  void start();  // returns once it takes connections; throws when it can't
  void stop();
  void publish(const std::string& topic, const std::string& message);
  // Waits until the broker has all that was published, unless it is away: whoever hears of a reply may count
  // on the events that belong to it.
  void catchUp();

 private:
  std::string logFile() const;
  void writeConfiguration() const;
  void keep();
  int launch() const;
  void connect();
  void talk(mosquitto* client);
  void waitFor(const std::function<bool()>& done);  // throws when the broker has ended or takes too long
  void greet(mosquitto* client);
  void receive(const std::string& topic, const std::string& payload);

  Setup setup_;
  int reservation_ = -1;  // the socket that holds the port, when it was a free one
  std::thread keeper_, talker_;
  // What has come, until there is time for it: with mosquitto ends all that we haven't taken from it.
  SerialQueue heard_;

  std::mutex lock_;  // of what follows
  std::condition_variable changed_;
  mosquitto* client_ = nullptr;
  int process_ = 0;
  int ended_ = -1;  // how mosquitto ended before it was ever of use
  bool ending_ = false, listening_ = false;
  std::set<int> untold_;  // numbers of messages that the broker hasn't confirmed
};

}  // namespace velmora::server
