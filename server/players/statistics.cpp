#include "server/players/statistics.h"

#include <algorithm>

#include "server/call.h"
#include "server/matches/matches.h"
#include "server/players/awards.h"
#include "server/players/friends.h"
#include "server/players/people.h"
#include "server/record/record_people.h"
#include "server/record/records.h"
#include "server/views.h"

// What a profile tells: a player's record, and how friends have played against each other.
namespace velmora::server {

namespace {

Json share(const World& world, const Player& player, int category, const Json& percent) {
  return Json::object({{"category_id", category},
                       {"name", world.questions.category(category)->title.in(player.edition)},
                       {"correct_percent", percent}});
}

// Nobody has asked the server's own people the questions of their past.
Json ofPeople(World& world, const Player& player) {
  Json categories = Json::array();
  for (int id : world.questions.offered(player.edition))
    if (static_cast<int>(categories.size()) < player.played * kRounds / 2)
      categories.add(share(world, player, id, skillIn(player, id)));
  return categories;
}

Json ofRecordMode(World& world, const Player& player) {
  letPeopleSetRecords(world, player.edition);
  const auto board = recordBoard(player.edition);
  const auto lead = leadOf(world, board, player.id);
  return Json::object({{"record", Json::object({{"best_record", recordOf(world, {board}, player.id)}})},
                       {"record_top_flag_hold", Json::object({{"flag_hold_time_seconds", lead.seconds},
                                                              {"active_status", lead.now}})}});
}

Json statistics(Call& call) {
  auto& world = call.world;
  const auto& player = world.player(call.id("user_id"));
  auto percent = [&](int games) { return player.played ? 100.0 * games / player.played : 0.0; };
  auto total = world.row("SELECT COUNT(*) AS players FROM players WHERE edition = ?",
                         {static_cast<int>(player.edition)});
  Json reply = ofRecordMode(world, player);
  if (player.clan) reply.set("clan_id", player.clan).set("clan_name", world.clan(player.clan).title);
  return reply.set("statistic",
                   Json::object({{"games_played", player.played},
                                 {"won_percent", percent(player.won)},
                                 {"lost_percent", percent(player.lost)},
                                 {"tied_percent", percent(player.tied)},
                                 {"perfect_games", player.perfect},
                                 {"trophies", player.trophies},
                                 {"rank_point", player.score},
                                 {"rank", rank(world, player)},
                                 {"total_players", total["players"]},
                                 {"average_score", player.played ? player.correct / player.played : 0},
                                 {"categories", categoriesOf(world, player)},
                                 {"honors", awards(world, player)}}));
}

struct Record {
  int won = 0, lost = 0, tied = 0;
};

std::map<int64_t, Record> againstFriends(World& world, const Player& me) {
  constexpr const char* kGames =
      "SELECT id FROM games WHERE phase > ?2 AND "
      "((player = ?1 AND opponent IN (SELECT friend FROM friends WHERE player = ?1)) OR "
      "(opponent = ?1 AND player IN (SELECT friend FROM friends WHERE player = ?1)))";
  std::map<int64_t, Record> records;
  for (const auto& row : world.rows(kGames, {me.id, static_cast<int>(Game::Phase::Playing)})) {
    const auto& game = world.game(row["id"].toInt64());
    if (!game.played()) continue;
    const int side = game.sideOf(me.id);
    auto& record = records[game.opponentOf(side)];
    const auto outcome = outcomeOf(game, side);
    ++(outcome == Outcome::Won ? record.won : outcome == Outcome::Tied ? record.tied : record.lost);
  }
  return records;
}

// Whom the player has beaten most comes first.
Json friendsStatistics(Call& call) {
  const auto& me = call.me();
  if (call.id("user_id") != me.id) throw Refusal(phrases::kNoSuchPlayer);
  auto records = againstFriends(call.world, me);
  auto friends = friendsOf(call.world, me);
  std::ranges::stable_sort(friends, std::greater(), [&](int64_t id) { return records[id].won; });
  Json rows = Json::array();
  for (auto id : friends) {
    const auto& other = call.world.player(id);
    const auto& record = records[id];
    rows.add(Json::object({{"user_id", id},
                           {"name", other.name},
                           {"win", record.won},
                           {"loss", record.lost},
                           {"tie", record.tied},
                           {"avatar", playerView(other)["avatar"]}}));
  }
  return rows;
}

}  // namespace

Json categoriesOf(World& world, const Player& player) {
  if (player.bot) return ofPeople(world, player);
  Json categories = Json::array();
  for (const auto& row :
       world.rows("SELECT category, 100.0 * SUM(correct) / COUNT(*) AS percent FROM answered WHERE "
                  "player = ? GROUP BY category ORDER BY percent DESC",
                  {player.id}))
    if (const int id = row["category"].toInt(); world.questions.category(id))
      categories.add(share(world, player, id, row["percent"]));
  return categories;
}

std::vector<Route> statisticsRoutes() {
  return {{"/player/statistics", statistics}, {"/friends/stats", friendsStatistics}};
}

}  // namespace velmora::server
