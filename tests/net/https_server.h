#pragma once
#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "server/net/authority.h"

namespace velmora {

// A game server that answers as a test says, over real TLS. It runs until the test program ends.
class HttpsServer {
 public:
  struct Request {
    std::string path;
    std::vector<std::pair<std::string, std::string>> form;  // in the order of the body
    std::vector<std::pair<std::string, std::string>> headers;
    std::string clientCertificate;  // whose it is; empty without one

    std::string operator[](const std::string& field) const;  // the last of that name
    std::string header(const std::string& name) const;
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
  int port() const { return port_; }

 private:
  struct Parts;
  Parts* parts_;
  int port_;
};

}  // namespace velmora
