/*
 * Answers two requests: the statistics of any player, and the asking player's results against each
 * friend. The first combines counters stored with the player, figures from record mode and the
 * share of right answers by category. For the server's own players that share is derived from
 * their skill, as the table of answers has nothing on them. The second goes through finished games
 * and counts them from the asking player's side.
 */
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

// Each language has its own categories, most of them with the questions of another one's.
const Category& sameIn(const World& world, Edition edition, const Category& category) {
  const auto& all = world.questions.categories();
  const auto same = std::ranges::find_if(
      all, [&](const Category& one) { return one.edition == edition && one.source == category.source; });
  // A category without a counterpart in that edition stands for itself, so its answers are still
  // shown.
  return same == all.end() ? category : *same;
}

struct Answers {
  int right = 0, all = 0;
};
using Answered = std::map<int, Answers>;  // by category

// Every category in the result has at least one answer, because grouping makes no empty groups.
// The percentage in categoriesOf relies on that when it divides.
Answered answeredBy(World& world, const Player& player) {
  constexpr const char* kAnswered =
      "SELECT category, SUM(correct) AS correct, COUNT(*) AS answers FROM answered WHERE player = ? "
      "GROUP BY category";
  Answered answered;
  for (const auto& row : world.rows(kAnswered, {player.id}))
    answered[row["category"].toInt()] = {row["correct"].toInt(), row["answers"].toInt()};
  return answered;
}

// Nobody has asked the server's own people the questions of their past.
Answered answeredByPeople(const World& world, const Player& player) {
  Answered answered;
  for (int id : world.questions.offered(player.edition))
    if (static_cast<int>(answered.size()) < player.played * kRounds / 2)
      answered[id] = {skillIn(player, id), 100};
  return answered;
}

Json ofRecordMode(World& world, const Player& player) {
  // Has to come before the two reads below, so that they take in the records it may set.
  letPeopleSetRecords(world, player.edition);
  const auto lead = leadOf(world, recordBoard(player.edition), player.id);
  return Json::object({{"record", Json::object({{"best_record", bestOf(world, player.id, Period::Ever)}})},
                       {"record_top_flag_hold", Json::object({{"flag_hold_time_seconds", lead.seconds},
                                                              {"active_status", lead.now}})}});
}

Json statistics(Call& call) {
  auto& world = call.world;
  const auto& player = world.player(call.id("user_id"));
  // Gives 0 to a player without games instead of dividing by zero; 3 won out of 4 give 75.
  auto percent = [&](int games) { return player.played ? 100.0 * games / player.played : 0.0; };
  // Counts the server's own players too, as they are rows of the same table.
  auto total = world.row("SELECT COUNT(*) AS players FROM players WHERE edition = ?",
                         {static_cast<int>(player.edition)});
  Json reply = ofRecordMode(world, player);
  // 0 for none: who asks may know of one that the player has left.
  reply.set("clan_id", player.clan).set("clan_name", player.clan ? world.clan(player.clan).title : "");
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
                                 {"categories", categoriesOf(world, player, call.edition)},
                                 {"honors", awards(world, player)}}));
}

struct Record {
  int won = 0, lost = 0, tied = 0;
};

// Friends without a finished game have no entry. The query takes games from both sides, since the
// player may have started them or been invited.
std::map<int64_t, Record> againstFriends(World& world, const Player& me) {
  constexpr const char* kGames =
      "SELECT id FROM games WHERE phase > ?2 AND "
      "((player = ?1 AND opponent IN (SELECT friend FROM friends WHERE player = ?1)) OR "
      "(opponent = ?1 AND player IN (SELECT friend FROM friends WHERE player = ?1)))";
  std::map<int64_t, Record> records;
  for (const auto& row : world.rows(kGames, {me.id, static_cast<int>(Game::Phase::Playing)})) {
    const auto& game = world.game(row["id"].toInt64());
    // A game can be past the Playing phase without counting as played, and such a one changes no
    // record.
    if (!game.played()) continue;
    const int side = game.sideOf(me.id);
    auto& record = records[game.opponentOf(side)];
    const auto outcome = outcomeOf(game, side);
    // Whatever is neither won nor tied for this side counts as lost.
    ++(outcome == Outcome::Won ? record.won : outcome == Outcome::Tied ? record.tied : record.lost);
  }
  return records;
}

// Whom the player has beaten most comes first.
Json friendsStatistics(Call& call) {
  const auto& me = call.me();
  // The id in the request must be the player's own; another one is answered as if there were no
  // such player.
  if (call.id("user_id") != me.id) throw Refusal(phrases::kNoSuchPlayer);
  auto records = againstFriends(call.world, me);
  auto friends = friendsOf(call.world, me);
  // Looking up a friend in the map adds a record of zeros if there is none, so friends without
  // games are listed too, at the end. Friends with equally many wins keep the order of friendsOf.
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

// Translates the categories into those of the reader's edition, which can differ from the
// player's. Ids that the questions no longer know are skipped, so the names can be looked up below
// without a check.
Json categoriesOf(World& world, const Player& player, Edition reader) {
  Answered answered;
  for (const auto& [id, answers] : player.bot ? answeredByPeople(world, player) : answeredBy(world, player))
    if (const auto* category = world.questions.category(id)) {
      // Several categories can lead to the same one for the reader, so the answers are added up
      // before any percentage is taken: 3 of 4 and 5 of 16 make 8 of 20, which is 40 percent and
      // not the mean of 75 and 31.25.
      auto& [right, all] = answered[sameIn(world, reader, *category).id];
      right += answers.right;
      all += answers.all;
    }
  Json rows = Json::array();
  for (const auto& [id, answers] : answered)
    rows.add(Json::object({{"category_id", id},
                           {"name", world.questions.category(id)->title.in(reader)},
                           {"correct_percent", 100.0 * answers.right / answers.all}}));
  return rows;
}

std::vector<Route> statisticsRoutes() {
  return {{"/player/statistics", statistics}, {"/friends/stats", friendsStatistics}};
}

}  // namespace velmora::server
