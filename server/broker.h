#pragma once
#include <atomic>
#include <functional>
#include <map>
#include <mutex>
#include <string>

#include "core/json.h"
#include "server/authority.h"

struct mosquitto;

namespace velmora::server {

// The real-time channel: a mosquitto of our own, as a child that ends with us, and our connection to it.
class Broker {
 public:
  struct Setup {
    const Authority& authority;
    std::string folder;
    std::string secret;  // signs the players' chat tokens
    int port = 0;        // 0 takes a free one
    std::function<void(const Json& message)>
        hear;  // each chat message between players; called on a thread of its own
    std::function<void(int64_t player)> leave;  // a player's client has lost its connection
  };
  explicit Broker(Setup setup);  // returns once it takes connections; throws when it can't
  ~Broker();
  int port() const { return setup_.port; }

  void publish(const std::string& topic, const std::string& message);
  void setClan(int64_t player, int64_t clan);  // whose topic the player may hear; 0 is none

  // For tests: the broker goes away and comes back on the same port.
  void stop();
  void start();

 private:
  std::string logFile() const;
  void writeConfiguration() const;
  void connect();
  void waitFor(const std::function<bool()>& done);  // throws when the broker has ended or takes too long
  void greet(mosquitto* client);
  void receive(const std::string& topic, const std::string& payload);
  void send(const std::string& topic, const std::string& message);  // under the lock

  Setup setup_;
  int process_ = 0;
  std::atomic<bool> listening_ = false;
  std::mutex lock_;  // of what follows; never held while waiting for the connection's thread
  mosquitto* client_ = nullptr;
  std::map<int64_t, int64_t> clans_;
};

}  // namespace velmora::server
