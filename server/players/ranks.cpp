/*
 * Answers requests for rank lists with two parts: the top rows, and the rows near whoever asks.
 * Each route describes its list to Ranks as a column, a table with its condition, and the values
 * for that condition. Ranks reads the rows and works out their ranks, and views or clanViews turns
 * them into replies. The order is by value and then by id, both descending, and reading, counting
 * and ranking must all keep to it.
 */
#include <algorithm>
#include <limits>

#include "server/call.h"
#include "server/clans/clan_views.h"
#include "server/players/awards.h"
#include "server/scores.h"
#include "server/views.h"

// The rank lists: the best players of an edition, and those around whoever asks.
namespace velmora::server {

namespace {

// Length of the top list.
constexpr int kTop = 100;  // rows
// With the asking row itself, the near list has up to 101 rows.
constexpr int kSide = 50;  // rows above the asking player, and as many below

// The id is a player's or a clan's, depending on the table. The rank stays 0 until ranked has
// filled it in.
struct Row {
  int64_t id;
  int value;
  int rank = 0;
};

// Players by a column of a table. Whoever has nothing there is in no list but their own. Of equal players the
// latest comes first, and they share their rank.
class Ranks {
 public:
  // The rows argument is a table with its WHERE already begun, since further conditions are
  // appended with AND. The values fill the placeholders in it, in their order.
  Ranks(World& world, std::string column, std::string rows, std::vector<Json> values)
      : world_(world), column_(std::move(column)), rows_(std::move(rows)), values_(std::move(values)) {}

  std::vector<Row> top() { return ranked(read("> 0", {}, "DESC", kTop)); }

  // Reads outwards from the asking row in both directions. The half above comes nearest first and
  // is turned round, so that the whole runs from best to worst.
  std::vector<Row> around(int64_t who) {
    const auto found = select(column_ + " AS value", "id = ?", {who});
    const int value = found.empty() ? 0 : found[0]["value"].toInt();
    // With the value 0 and the highest possible id, every row above zero compares as greater.
    // Someone without points thus sees the 50 lowest scorers above and nobody below.
    const int64_t id = value ? who : std::numeric_limits<int64_t>::max();  // below all who have something
    auto rows = read("> (?, ?)", {value, id}, "ASC", kSide);
    std::reverse(rows.begin(), rows.end());
    rows.push_back({who, value});
    if (value) std::ranges::copy(read("< (?, ?)", {value, id}, "DESC", kSide), std::back_inserter(rows));
    return ranked(std::move(rows));
  }

 private:
  // The list's own values go in front because their placeholders come first in the text. For the
  // same reason the selected columns must not hold any placeholder.
  std::vector<Json> select(const std::string& what, const std::string& condition, std::vector<Json> values) {
    values.insert(values.begin(), values_.begin(), values_.end());
    return world_.rows("SELECT " + what + " FROM " + rows_ + " AND " + condition, values);
  }

  // Given a pair, it compares value and id together, so rows that tie with the asking one fall
  // clearly on one side of it. The added condition keeps out those with nothing, who would
  // otherwise fill up the half below. The limit is bound last, as its placeholder ends the text.
  std::vector<Row> read(const std::string& compared, std::vector<Json> values, const std::string& order,
                        int count) {
    const auto by = values.empty() ? column_ : "(" + column_ + ", id)";
    values.push_back(count);
    std::vector<Row> rows;
    for (const auto& row : select("id, " + column_ + " AS value",
                                  by + " " + compared + " AND " + column_ + " > 0 ORDER BY " + column_ + " " +
                                      order + ", id " + order + " LIMIT ?",
                                  std::move(values)))
      rows.push_back({row["id"].toInt64(), row["value"].toInt()});
    return rows;
  }

  // COUNT without grouping gives exactly one row even when nothing matches, so the first can be
  // read unchecked.
  int count(const std::string& condition, std::vector<Json> values) {
    return select("COUNT(*) AS players", condition, std::move(values))[0]["players"].toInt();
  }

  // Counts in the table for the first row alone and derives the other ranks from their positions.
  // The rows must therefore be neighbours in the list's order, without gaps.
  std::vector<Row> ranked(std::vector<Row> rows) {
    if (rows.empty()) return rows;
    const int better = count(column_ + " > ?", {rows[0].value});
    // Rows in front of the first one, those tied with it included. If two are better and one with
    // the same value has a higher id, better is 2 and before is 3: the first row ranks 3, and a
    // lower one right after it 3 + 1 + 1 = 5.
    const int before = better + count(column_ + " = ? AND id > ?", {rows[0].value, rows[0].id});
    rows[0].rank = better + 1;
    for (size_t i = 1; i < rows.size(); ++i)
      rows[i].rank = rows[i].value == rows[i - 1].value ? rows[i - 1].rank : before + static_cast<int>(i) + 1;
    return rows;
  }

  World& world_;
  const std::string column_, rows_;
  const std::vector<Json> values_;
};

// With the points that they have made this week among those of that edition, whatever theirs is by now.
Json views(World& world, const std::vector<Row>& rows, Edition edition) {
  Json ids = Json::array(), views = Json::array();
  for (const auto& row : rows) ids.add(row.id);
  // Fetched for all rows at once; whoever has no points this week is missing from the result and
  // gets 0 below.
  const auto thisWeek = scoresIn(world, pointsBoard(edition), Period::Week, ids);
  for (const auto& row : rows) {
    const auto& player = world.player(row.id);
    const auto week = thisWeek.find(row.id);
    views.add(playerView(world, player)
                  .set("rank", row.rank)
                  .set("weekly_score", week == thisWeek.end() ? 0 : week->second)
                  .set("writing_score", player.writingScore)
                  .set("trophies", player.trophies));
  }
  return views;
}

Json lists(Call& call, Ranks ranks) {
  const auto near = ranks.around(call.me().id), top = ranks.top();
  const auto edition = call.me().edition;
  return Json::object({{"near", views(call.world, near, edition)}, {"top", views(call.world, top, edition)}});
}

// The column becomes part of the SQL text, where a placeholder can't stand for a name. Callers
// must pass a fixed name, never text from the request.
Json ofAllTime(Call& call, const char* column) {
  return lists(call,
               Ranks(call.world, column, "players WHERE edition = ?", {static_cast<int>(call.me().edition)}));
}

Json ofTheWeek(Call& call) {
  // In the order of the placeholders below: board, kind of period, and the number of the current
  // one.
  const std::vector<Json> running{pointsBoard(call.me().edition), static_cast<int>(Period::Week),
                                  number(Period::Week)};
  auto told = lists(
      call, Ranks(call.world, "score", "scores WHERE board = ? AND period = ? AND number = ?", running));
  told.set("end_time", endOf(Period::Week));
  constexpr const char* kBands[] = {"first", "second", "third"};
  // Each band is a single place with its own prize. The prizes index kBands, so there may be no
  // more of them than names.
  for (size_t i = 0; i < kWeeklyPrizes.size(); ++i)
    told.set(std::string(kBands[i]) + "_count", 1)
        .set(std::string(kBands[i]) + "_reward_coins", kWeeklyPrizes[i]);
  return told;
}

Json players(Call& call) {
  const auto type = call.text("type");
  if (type == "WEEKLY") return ofTheWeek(call);
  // An unknown or missing type falls back to the score.
  return ofAllTime(call, type == "LEVEL" ? "level" : type == "TROPHY" ? "trophies" : "score");
}

Json writers(Call& call) { return ofAllTime(call, "writing_score"); }

Json clanViews(World& world, const std::vector<Row>& rows) {
  Json views = Json::array();
  for (const auto& row : rows) views.add(clanSummary(world.clan(row.id)).set("rank", row.rank));
  return views;
}

// Clans without members are left out by the condition on size. The near part is empty for a player
// without a clan or with one of another edition, as that clan has no place in this list.
Json clans(Call& call) {
  const auto& me = call.me();
  Ranks ranks(call.world, "score", "clans WHERE size AND edition = ?", {static_cast<int>(me.edition)});
  // Whoever changes the language stays in their clan, and that in the list of its own language.
  const bool listed = me.clan && call.world.clan(me.clan).edition == me.edition;
  return Json::object({{"near", clanViews(call.world, listed ? ranks.around(me.clan) : std::vector<Row>())},
                       {"top", clanViews(call.world, ranks.top())}});
}

}  // namespace

std::vector<Route> rankRoutes() {
  return {{"/player/rank/players", players}, {"/player/rank/writers", writers}, {"/clan/ranking", clans}};
}

}  // namespace velmora::server
