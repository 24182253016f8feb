#pragma once
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "server/net/authority.h"

namespace velmora::server {

// HTTPS on this machine's loopback address.
class Https {
 public:
  using Fields = std::vector<std::pair<std::string, std::string>>;
  struct Request {
    std::string method;  // such as "POST"
    std::string path;    // without what follows a question mark
    std::string body;
    Fields headers;
    std::string client;  // the name on the certificate that it shows; empty without one

    std::string header(std::string_view name) const;  // empty without it
    Fields form() const;                              // what the body says, in its order
  };
  struct Reply {
    int status = 200;
    std::string type, body;
    Fields headers = {};  // more of them, or in place of the usual ones
  };
  // Called on threads of its own. None: the connection ends without an answer.
  using Handler = std::function<std::optional<Reply>(const Request&)>;

  // Port 0 takes a free one. Throws when the port is taken.
  Https(const Authority& authority, int port, Handler handler);
  ~Https();
  int port() const;

 private:
  struct Parts;
  std::unique_ptr<Parts> parts_;
};

}  // namespace velmora::server
