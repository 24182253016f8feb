#pragma once
#include <condition_variable>
#include <mutex>
#include <optional>
#include <string>
#include <thread>

#include "server/net/broker.h"
#include "server/net/requests.h"
#include "server/net/web_server.h"

namespace velmora::server {

struct Options {
  std::string folder;      // the client's settings.json, and the server's own things in "server"
  int port = 5443;         // 0 takes a free one, that of the last time if it can
  int brokerPort = 64529;  // the same
  bool memory = false;     // accounts and games end with the process
  std::string language;    // of the client; empty keeps what the settings say
};

// The whole server: web, broker, and the rules between them. Runs from its construction to its end.
class GameServer {
 public:
  explicit GameServer(const Options& asked);
  ~GameServer();

  std::string address() const;  // such as "https://localhost:5443"
  std::string settingsFile() const { return settingsFile_; }
  // For tests: changes a switch or the world, as a line of the control channel says. Returns what it says
  // back.
  Json control(const Json& command);

 private:
  void work(const std::function<void()>& task);  // on the world, under the lock
  std::optional<Reply> answer(const Request& request);
  void followClock();
  void writeSettings(const Options& options);

  Json settings_;
  std::string settingsFile_;
  Authority authority_;
  std::mutex lock_;  // of the world
  std::unique_ptr<World> world_;
  std::unique_ptr<Requests> requests_;
  std::unique_ptr<Broker> broker_;
  std::unique_ptr<WebServer> web_;
  std::condition_variable changed_;
  bool ending_ = false;
  std::thread clock_;
};

}  // namespace velmora::server
