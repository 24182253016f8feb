#pragma once
#include <string>
#include <vector>

#include "server/world.h"

namespace velmora::server {

// One request on its way through the rules.
struct Call {
  World& world;
  const char* path;  // as its Route names it
  Json form;         // fields by name; of one that came twice, the second
  Edition edition = Edition::Arabic;
  Session session;                              // who sends it: the token decides, never a field
  Json top = Json::object();                    // members of the answer beside its "data"
  std::map<std::string, std::string> prepared;  // what slow work has come to, by its name

  Player& me() const { return world.player(session.player); }
  int64_t id(const char* field) const { return form[field].toInt64(0); }
  std::string text(const char* field) const;      // without signs that can't be seen, or turn others round
  std::string password(const char* field) const;  // with those that belong to emoji, as its hash was made
  bool flag(const char* field) const { return form[field].toBool(false); }
  std::vector<int64_t> ids(const char* field) const;  // "[5,17]"

  // For what takes long, such as hashing a password. Nobody has to wait for it: the first time this ends the
  // work on the world, and the request is answered from the start once the result is there.
  const std::string& slowly(const std::string& name, std::function<std::string()> work) const;
};

// Thrown by Call::slowly.
struct Slow {
  std::string name;
  std::function<std::string()> work;
};

// What answers a path. It returns the answer's "data", or throws a Refusal.
struct Route {
  const char* path;  // a player's id in it is written as *
  Json (*answer)(Call&);
  bool open = false;  // needs no sign-in
};

// Whose session it is. None when a password that was changed in another one has ended it, or when the account
// is gone, as after a backup was restored.
Player* ownerOf(World& world, const Session& session);

// Each subject has its own.
std::vector<Route> accountRoutes();
std::vector<Route> gameRoutes();
std::vector<Route> friendRoutes();
std::vector<Route> statisticsRoutes();
std::vector<Route> rankRoutes();
std::vector<Route> recordRoutes();
std::vector<Route> recordRankRoutes();
std::vector<Route> tournamentRoutes();
std::vector<Route> chatRoutes();
std::vector<Route> reportRoutes();
std::vector<Route> inboxRoutes();
std::vector<Route> goodsRoutes();
std::vector<Route> avatarRoutes();
std::vector<Route> paymentRoutes();
std::vector<Route> giftRoutes();
std::vector<Route> phoneStoreRoutes();
std::vector<Route> factoryRoutes();
std::vector<Route> invitationRoutes();
std::vector<Route> wheelRoutes();
std::vector<Route> clanRoutes();
std::vector<Route> clanSearchRoutes();
std::vector<Route> clanAdvertRoutes();
std::vector<Route> clanStatisticsRoutes();
std::vector<Route> clanGameRoutes();

}  // namespace velmora::server
