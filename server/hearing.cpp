/*
 * Publishes what the broker has to know of players: clan, blocks and password changes. hearing()
 * leaves the blocks empty, and its two callers fill them from the blocks table.
 */
#include "server/hearing.h"

#include "server/broker.h"

namespace velmora::server {

namespace {

Json hearing(const Player& player) {
  return Json::object({{"clan", player.clan},
                       {"blocks", Json::array()},
                       {"passwords", player.passwordChanges},
                       {"changed_by", player.changedBy}});
}

}  // namespace

// Sends the entry even if the player has no clan and blocks nobody.
void tellBroker(World& world, int64_t player) {
  auto heard = hearing(world.player(player));
  for (const auto& row : world.rows("SELECT blocked FROM blocks WHERE player = ?", {player}))
    heard.at("blocks").add(row["blocked"]);
  world.publish(Broker::kPlayers, Json::object({{std::to_string(player), heard}}));
}

void tellBrokerOfAll(World& world) {
  Json players = Json::object();
  // Players without clan, password change or blocks are left out.
  for (const auto& row : world.rows("SELECT id FROM players WHERE clan OR password_changes"))
    players.set(row["id"].toText(), hearing(world.player(row["id"].toInt64())));
  for (const auto& row : world.rows("SELECT player, blocked FROM blocks")) {
    auto id = row["player"].toText();
    // Only a player's first row makes an entry, or earlier blocks would be lost: rows (7, 8) and
    // (7, 9) give 7 the blocks [8, 9].
    if (!players.has(id)) players.set(id, hearing(world.player(row["player"].toInt64())));
    players.at(id).at("blocks").add(row["blocked"]);
  }
  world.publish(Broker::kPlayers, players);
}

}  // namespace velmora::server
