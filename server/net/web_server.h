#pragma once
#include <functional>
#include <memory>
#include <string>

#include "server/net/authority.h"
#include "server/net/requests.h"

namespace velmora::server {

// HTTPS on this machine's loopback address: takes form requests, each on a thread of its own, and hands out
// pictures.
class WebServer {
 public:
  // None: the connection ends without an answer.
  using Handler = std::function<std::optional<Reply>(const Request&)>;

  // Port 0 takes a free one. Throws when the port is taken.
  WebServer(const Authority& authority, int port, const std::string& pictures, Handler handler);
  ~WebServer();
  int port() const;

 private:
  struct Parts;
  std::unique_ptr<Parts> parts_;
};

}  // namespace velmora::server
