#pragma once
#include <functional>
#include <optional>
#include <string>

#include "server/net/https.h"
#include "server/net/requests.h"

namespace velmora::server {

// Takes the game's requests, and hands out pictures and pages.
class WebServer {
 public:
  // Called on threads of its own. None: the connection ends without an answer.
  using Handler = std::function<std::optional<Reply>(const Request&)>;

  // Port 0 takes a free one. Throws when the port is taken.
  WebServer(const Authority& authority, int port, const std::string& pictures, Handler handler);
  int port() const { return https_.port(); }

 private:
  Https https_;
};

}  // namespace velmora::server
