/*
 * Keeps friendships as rows that point from one player to another. One row is a request and rows
 * both ways are a friendship, so agreeing is the same insert as asking. befriend() writes them,
 * part() removes both directions, and friendRequests() finds those without a counterpart. The
 * handlers, among them the search for names, are reached through friendRoutes().
 */
#include "server/players/friends.h"

#include "core/text/text.h"
#include "server/call.h"
#include "server/players/name_search.h"
#include "server/views.h"

namespace velmora::server {

// Lists everybody this player has a row for, the oldest first. That includes those who haven't
// agreed yet.
std::vector<int64_t> friendsOf(World& world, const Player& player) {
  std::vector<int64_t> ids;
  for (const auto& row : world.rows("SELECT friend FROM friends WHERE player = ? ORDER BY at", {player.id}))
    ids.push_back(row["friend"].toInt64());
  return ids;
}

std::vector<std::pair<int64_t, int64_t>> friendRequests(World& world, const Player& player) {
  // The player's id is needed twice: as the one who was asked, and as the one whose own rows count
  // as answers.
  constexpr const char* kUnanswered =
      "SELECT player, at FROM friends WHERE friend = ? "
      "AND player NOT IN (SELECT friend FROM friends WHERE player = ?)";
  std::vector<std::pair<int64_t, int64_t>> requests;
  for (const auto& row : world.rows(kUnanswered, {player.id, player.id}))
    requests.emplace_back(row["player"].toInt64(), row["at"].toInt64());
  return requests;
}

bool blocks(World& world, int64_t player, int64_t other) {
  return !world.row("SELECT 1 FROM blocks WHERE player = ? AND blocked = ?", {player, other}).isNull();
}

namespace {

bool areFriends(World& world, int64_t player, int64_t other) {
  return !world.row("SELECT 1 FROM friends WHERE player = ? AND friend = ?", {player, other}).isNull();
}

// Both directions have to go. A row left behind would turn up as an unanswered request.
void part(World& world, int64_t player, int64_t other) {
  world.run("DELETE FROM friends WHERE (player = ? AND friend = ?) OR (friend = ? AND player = ?)",
            {player, other, player, other});
}

Json fetch(Call& call) {
  Json friends = Json::array();
  for (auto id : friendsOf(call.world, call.me())) friends.add(playerView(call.world, call.world.player(id)));
  // The list goes into call.top, and the result itself stays empty.
  call.top.set("friends", friends);
  return {};
}

// Asks for a friendship, or agrees to one that the other has asked for.
Json befriend(Call& call) {
  auto& me = call.me();
  auto& other = call.world.player(call.id("player_id"));
  if (other.id == me.id) throw Refusal(phrases::kYourself);
  if (blocks(call.world, other.id, me.id)) throw Refusal(phrases::kNotReachable);
  // Asking twice changes nothing and sends no second request.
  if (areFriends(call.world, me.id, other.id)) return {};
  auto add = [&](const Player& player, const Player& to) {
    // A row that exists already keeps its old time.
    call.world.run("INSERT OR IGNORE INTO friends VALUES (?, ?, ?)", {player.id, to.id, now()});
  };
  add(me, other);
  // Bots agree at once. This has to come before the check below, which then finds a friendship and
  // sends them no request.
  if (other.bot) add(other, me);
  // If the other had asked before, this was the answer, and there is nothing left to request.
  if (!areFriends(call.world, other.id, me.id))
    call.world.send(other, Event::FRIEND_REQUEST, Json::object({{"player", playerView(call.world, me)}}));
  return {};
}

// Whoever has agreed on another phone stays a friend.
Json refuse(Call& call) {
  const auto id = call.id("player_id");
  // Without a row of this player's own, the only one that part() can find is the other's request.
  if (!areFriends(call.world, call.me().id, id)) part(call.world, call.me().id, id);
  return {};
}

Json unfriend(Call& call) {
  for (auto id : call.ids("player_ids")) part(call.world, call.me().id, id);
  return {};
}

Json search(Call& call) {
  constexpr int kMost = 30;
  // The values have to follow the order of the question marks: hasInName() brings one of its own,
  // between the player's id and the limit. Short names come first, so an exact match isn't lost
  // behind longer ones.
  static const std::string kNamed = "SELECT id FROM players WHERE edition = ? AND id != ? AND " +
                                    hasInName("name") + " ORDER BY length(name), name LIMIT ?";
  const auto query = withoutHalfSpaces(trimmed(call.text("query")));
  Json players = Json::array();
  // An empty text is contained in every name and would bring up thirty arbitrary players.
  if (query.empty()) return Json::object({{"players", players}});
  const int edition = static_cast<int>(call.me().edition);
  for (const auto& row : call.world.rows(kNamed, {edition, call.me().id, spellingsOf(query), kMost}))
    players.add(playerView(call.world, call.world.player(row["id"].toInt64())));
  return Json::object({{"players", players}});
}

}  // namespace

std::vector<Route> friendRoutes() {
  return {{"/player/friends", fetch},
          {"/player/newfriend", befriend},
          {"/player/reject", refuse},
          {"/player/unfriend_batch", unfriend},
          {"/player/search", search}};
}

}  // namespace velmora::server
