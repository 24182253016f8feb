#include "server/inbox.h"

#include "server/call.h"

namespace velmora::server {

void inform(World& world, const Player& player, Event event, Json data) {
  if (player.bot) return;
  const auto kept = world.row("INSERT INTO inbox (player, type, data, at) VALUES (?, ?, ?, ?) RETURNING id",
                              {player.id, static_cast<int>(event), data.dump(), now()});
  world.send(player, event, data.set("event_id", kept["id"]));
}

std::vector<Json> untold(World& world, const Player& player) {
  auto rows = world.rows("SELECT id, type, at AS created_at, data FROM inbox WHERE player = ?", {player.id});
  for (auto& row : rows) {
    row.set("data", Json::parse(row["data"].toText()).value().set("event_id", row["id"]));
    row.erase("id");
  }
  return rows;
}

namespace {

Json told(Call& call) {
  call.world.run("DELETE FROM inbox WHERE id = ? AND player = ?", {call.id("event_id"), call.me().id});
  return {};
}

}  // namespace

std::vector<Route> inboxRoutes() { return {{"/news/seen", told}}; }

}  // namespace velmora::server
