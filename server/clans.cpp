/*
 * Keeps what happens in a clan as rows of clan_feed and sends events to its members at the same
 * time. tellClan stores an entry first, since the insert gives the id that the published copy
 * carries, while keepClanMessage stores without publishing. clanFeed reads both kinds back in one
 * query and sorts them into messages and events by their type.
 */
#include "server/clans.h"

#include "server/hearing.h"

namespace velmora::server {

namespace {

int64_t keep(World& world, int64_t clan, Event event, const Json& entry) {
  constexpr const char* kInsert = "INSERT INTO clan_feed (clan, type, entry) VALUES (?, ?, ?) RETURNING id";
  return world.row(kInsert, {clan, static_cast<int>(event), entry.dump()})["id"].toInt64();
}

}  // namespace

void setClan(World& world, Player& player, int64_t clan) {
  player.clan = clan;
  tellBroker(world, player.id);
}

// Clients read the event's id and time in "data" when it happens, and beside it when they load the clan.
int64_t tellClan(World& world, int64_t clan, Event event, Json data, const Json& beside) {
  auto entry = Json::object({{"created_at", now()}, {"data", data.set("created_at", now())}});
  for (const auto& [name, value] : beside.members()) entry.set(name, value);
  auto id = keep(world, clan, event, entry);
  // Id and type are added after the insert, so the stored entry lacks them; clanFeed puts them
  // back from the row's columns.
  entry.set("type", static_cast<int>(event)).set("id", id).at("data").set("id", id);
  // Almost always one: who changes the language takes the clan along.
  for (const auto& row : world.rows("SELECT DISTINCT edition FROM players WHERE clan = ?", {clan}))
    world.publish(topicOf(static_cast<Edition>(row["edition"].toInt()), "clan", clan), entry);
  return id;
}

void keepClanMessage(World& world, const Json& message) {
  auto text = message["message"]["text"].toText("");
  if (text.empty()) return;
  keep(world, message["recipient"].toInt64(0), Event::ClanMessage,
       Json::object({{"sender", message["sender"].toInt64(0)},
                     {"timestamp", now()},
                     {"message", Json::object({{"text", text}})}}));
}

Json clanFeed(World& world, int64_t clan) {
  constexpr int kMost = 100;
  // The inner query takes the newest 100, the outer one turns them round so that the oldest comes
  // first. Of 130 entries the first 30 are left out.
  constexpr const char* kLatest =
      "SELECT * FROM (SELECT id, type, entry FROM clan_feed WHERE clan = ? ORDER BY id DESC LIMIT ?) ORDER "
      "BY id";
  Json messages = Json::array(), events = Json::array();
  for (const auto& row : world.rows(kLatest, {clan, kMost})) {
    auto entry = Json::parse(row["entry"].toText()).value().set("id", row["id"]).set("type", row["type"]);
    (row["type"].toInt() == static_cast<int>(Event::ClanMessage) ? messages : events).add(std::move(entry));
  }
  return Json::object({{"new_messages", messages}, {"new_events", events}});
}

}  // namespace velmora::server
