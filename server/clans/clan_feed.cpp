#include "server/clans/clan_feed.h"

#include "server/clans/clan_views.h"

namespace velmora::server {

namespace {

constexpr int kMost = 1000;  // entries that members are shown

// Everybody is shown as they are today, however long ago it was.
class Faces {
 public:
  explicit Faces(World& world) : world_(world) {}

  const Json& member(int64_t id) {
    auto& view = members_[id];
    if (view.isNull()) view = memberView(world_, world_.player(id));
    return view;
  }
  Json of(const std::string& name, const Json& value) {
    if (name == "player") return member(value.toInt64())["player"];
    return name == "clan_member" || name == "clan_leader" ? member(value.toInt64()) : value;
  }

 private:
  World& world_;
  std::map<int64_t, Json> members_;
};

// Clients read the event's id and time in "data" when it happens, and beside it when they load the clan. Of a
// donation they read "event_id".
Json eventView(Faces& faces, const Json& id, const Json& type, const Json& kept) {
  auto data = Json::object({{"id", id}, {"event_id", id}});
  for (const auto& [name, value] : kept.members())
    if (name != "join_type") data.set(name, faces.of(name, value));
  auto event = Json::object(
      {{"type", type}, {"id", id}, {"created_at", kept["created_at"]}, {"data", std::move(data)}});
  if (kept.has("join_type")) event.set("join_type", kept["join_type"]);
  return event;
}

int64_t keep(World& world, int64_t clan, Event event, const Json& entry) {
  constexpr const char* kInsert = "INSERT INTO clan_feed (clan, type, entry) VALUES (?, ?, ?) RETURNING id";
  return world.row(kInsert, {clan, static_cast<int>(event), entry.dump()})["id"].toInt64();
}

}  // namespace

// Two copies of a message are known for one by its time, so it stays that of the sender, unless their clock
// is wrong.
int64_t timeOf(const Json& message) {
  constexpr int64_t kAhead = 60, kBehind = kDay;
  const int64_t sent = message["timestamp"].toInt64(0), at = now();
  return sent > at - kBehind && sent < at + kAhead ? sent : at;
}

Json tellClan(World& world, int64_t clan, Event event, Json about) {
  about.set("created_at", now());
  const auto id = keep(world, clan, event, about);
  Faces faces(world);
  auto told = eventView(faces, id, static_cast<int>(event), about);
  callMembers(world, clan, told);
  return told;
}

void callMembers(World& world, int64_t clan, const Json& event) { world.publishTo("clan", clan, event); }

void keepClanMessage(World& world, const std::string& topic, const Json& message) {
  const auto text = message["message"]["text"].toText("");
  const bool passedOn = message.has("id");  // players can't send one
  if (text.empty() || passedOn) return;
  const auto clan = message["recipient"].toInt64(0);
  const auto id = keep(world, clan, Event::CLAN_MESSAGE,
                       Json::object({{"sender", message["sender"].toInt64(0)},
                                     {"timestamp", timeOf(message)},
                                     {"message", Json::object({{"text", text}})}}));
  world.publishTo("clan", clan, Json(message).set("id", id), topic);
}

// Of all there has been the newest, and the requests that wait, however old they are.
Json clanFeed(World& world, const Player& player) {
  constexpr const char* kLatest =
      "SELECT id, type, entry FROM clan_feed WHERE clan = ?1 AND (type = 18 OR id >= COALESCE("
      "(SELECT id FROM clan_feed WHERE clan = ?1 ORDER BY id DESC LIMIT 1 OFFSET ?2), 0)) ORDER BY id";
  Faces faces(world);
  Json messages = Json::array(), events = Json::array();
  for (const auto& row : world.rows(kLatest, {player.clan, kMost - 1})) {
    auto kept = Json::parse(row["entry"].toText()).value();
    if (row["type"].toInt() == static_cast<int>(Event::CLAN_MESSAGE))
      messages.add(kept.set("id", row["id"]).set("type", row["type"]));
    else
      events.add(eventView(faces, row["id"], row["type"], kept));
  }
  return Json::object({{"new_messages", messages}, {"new_events", events}});
}

void seeClanFeed(World& world, Player& player) {
  const auto latest = world.row("SELECT MAX(id) AS id FROM clan_feed WHERE clan = ?", {player.clan});
  player.clanSeen = latest["id"].toInt64(player.clanSeen);
}

void forgetFormerEntries(World& world) {
  constexpr const char* kFormer =
      "DELETE FROM clan_feed WHERE type != 18 AND id IN (SELECT id FROM (SELECT id, ROW_NUMBER() OVER "
      "(PARTITION BY clan ORDER BY id DESC) AS place FROM clan_feed) WHERE place > ?)";
  world.run(kFormer, {kMost});
}

// Whoever has written or done something knows of it, though not of what others wrote before it arrived.
Unseen unseenIn(World& world, const Player& player) {
  constexpr const char* kCount =
      "SELECT COUNT(*) AS entries, COALESCE(SUM(type = ?), 0) AS messages FROM clan_feed "
      "WHERE clan = ? AND id > ? AND "
      "COALESCE(entry ->> 'sender', entry ->> 'clan_leader', entry ->> 'clan_member', 0) <> ?";
  if (!player.clan) return {};
  const auto row =
      world.row(kCount, {static_cast<int>(Event::CLAN_MESSAGE), player.clan, player.clanSeen, player.id});
  const int messages = row["messages"].toInt();
  return {messages, row["entries"].toInt() - messages};
}

// These name the type as the index does.
int64_t joinRequest(World& world, int64_t clan, int64_t player) {
  constexpr const char* kRequest =
      "SELECT id FROM clan_feed WHERE type = 18 AND entry ->> 'player' = ? AND clan = ?";
  return world.row(kRequest, {player, clan})["id"].toInt64(0);
}

void endJoinRequest(World& world, int64_t id) {
  world.run("DELETE FROM clan_feed WHERE type = 18 AND id = ?", {id});
}

void endJoinRequestsOf(World& world, int64_t player) {
  world.run("DELETE FROM clan_feed WHERE type = 18 AND entry ->> 'player' = ?", {player});
}

}  // namespace velmora::server
