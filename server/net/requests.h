#pragma once
#include <map>
#include <string>

#include "server/call.h"

namespace velmora::server {

struct Request {
  std::string path;  // without the part that all addresses share, such as "/player/load"
  Json form;
  std::string token;     // the bearer's
  std::string language;  // "ar", "fa" or "en"
};

struct Reply {
  int status = 200;
  Json body = Json::object();
};

// Finds what answers a request, as one piece of work, and puts the outcome into the form that all replies
// share.
class Requests {
 public:
  // `apart` does slow work while others may use the world.
  using Apart = std::function<void(const std::function<void()>&)>;
  Requests(World& world, Apart apart);
  Reply answer(const Request& request);

 private:
  bool workOn(const Route& route, Call& call, Json& data);  // false: something slow is prepared now
  Reply carryOut(const Route& route, Call& call, std::string& outcome);

  World& world_;
  Apart apart_;
  std::map<std::string, Route, std::less<>> routes_;
};

}  // namespace velmora::server
