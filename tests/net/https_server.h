#pragma once
#include <mutex>

#include "server/net/https.h"

namespace velmora {

// A game server that answers as a test says, over real TLS.
class HttpsServer {
 public:
  struct Request : server::Https::Request {
    std::string operator[](const std::string& field) const;  // the last of that name
  };
  struct Reply {
    int status = 200;
    std::string body = "{}";
    bool cutOff = false;  // the connection breaks in the middle of the body
    bool lost = false;    // it breaks before the reply
  };
  using Handler = std::function<Reply(const Request&)>;  // called on a thread of the server

  explicit HttpsServer(const server::Authority& authority);
  void answer(Handler handler);
  int port() const { return https_.port(); }

 private:
  std::mutex lock_;
  Handler handler_;
  server::Https https_;
};

}  // namespace velmora
