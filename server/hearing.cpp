#include "server/hearing.h"

#include "server/broker.h"

namespace velmora::server {

namespace {

Json hearing(const Json& clan) { return Json::object({{"clan", clan}, {"blocks", Json::array()}}); }

}  // namespace

void tellBroker(World& world, int64_t player) {
  auto heard = hearing(world.player(player).clan);
  for (const auto& row : world.rows("SELECT blocked FROM blocks WHERE player = ?", {player}))
    heard.at("blocks").add(row["blocked"]);
  world.publish(Broker::kPlayers, Json::object({{std::to_string(player), heard}}));
}

void tellBrokerOfAll(World& world) {
  Json players = Json::object();
  for (const auto& row : world.rows("SELECT id, clan FROM players WHERE clan"))
    players.set(row["id"].toText(), hearing(row["clan"]));
  for (const auto& row : world.rows("SELECT player, blocked FROM blocks")) {
    auto id = row["player"].toText();
    if (!players.has(id)) players.set(id, hearing(0));
    players.at(id).at("blocks").add(row["blocked"]);
  }
  world.publish(Broker::kPlayers, players);
}

}  // namespace velmora::server
