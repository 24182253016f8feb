/*
 * Selects players by an SQL condition, gathers what the broker needs about them into one JSON
 * object keyed by player id, and publishes it on the broker's control topic. The same gathering
 * serves for a single player and for all who matter.
 */
#include "server/net/hearing.h"

#include "server/net/broker.h"

namespace velmora::server {

namespace {

// What the broker knows of players, by their ids.
Json hearing(World& world, const std::string& whose, const std::vector<Json>& values = {}) {
  Json players = Json::object();
  for (const auto& row :
       world.rows("SELECT id, clan, password_changes, changed_by FROM players WHERE " + whose, values))
    players.set(row["id"].toText(), Json::object({{"clan", row["clan"]},
                                                  {"blocks", Json::array()},
                                                  {"passwords", row["password_changes"]},
                                                  {"changed_by", row["changed_by"]}}));
  // The condition and its values are those of the first query, so each row here belongs to a
  // player entered above.
  for (const auto& row : world.rows("SELECT player, blocked FROM blocks WHERE player IN "
                                    "(SELECT id FROM players WHERE " +
                                        whose + ")",
                                    values))
    players.at(row["player"].toText()).at("blocks").add(row["blocked"]);
  return players;
}

}  // namespace

void tellBroker(World& world, int64_t player) {
  world.publish(Broker::kPlayers, hearing(world, "id = ?", {player}));
}

void tellBrokerOfAll(World& world) {
  // Bots stay out, and so does whoever has no clan, no changed_by and no blocks.
  world.publish(
      Broker::kPlayers,
      hearing(world, "NOT bot AND (clan OR changed_by <> '' OR id IN (SELECT player FROM blocks))"));
}

}  // namespace velmora::server
