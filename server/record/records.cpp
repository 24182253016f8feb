/*
 * Keeps the best score of each id per board and period in `records`, and in `record_leads` a
 * history of who has led each board. Writing goes from `reach` to `reachAll`, which stores the
 * rows first and then lets `noteLeader` compare the top of the board with the open lead. Reading
 * goes through `select`, which pins board, period and number. `placeOf` counts by the same order
 * that the lists sort by, so the two have to change together.
 */
#include "server/record/records.h"

#include <algorithm>

namespace velmora::server {

namespace {

// The spaces at both ends matter, since it is glued between other pieces of SQL.
constexpr const char* kBestFirst = " ORDER BY score DESC, at, id ";
// The strict comparison keeps the old time on an equal score: with 12 stored at time 100, another
// 12 at 200 changes nothing, while a 13 replaces both score and time.
constexpr const char* kRaise =
    " ON CONFLICT DO UPDATE SET score = excluded.score, at = excluded.at WHERE excluded.score > score";

// Puts the three key values in front of `values`, to match the order of the placeholders. So
// `what` can't hold a placeholder, and those in `rest` take `values` in order.
std::vector<Json> select(World& world, const RecordList& list, const std::string& what,
                         const std::string& rest, std::vector<Json> values = {}) {
  values.insert(values.begin(), {list.board, static_cast<int>(list.period), number(list.period) - list.ago});
  return world.rows("SELECT " + what + " FROM records WHERE board = ? AND period = ? AND number = ? " + rest,
                    values);
}

// The size before each push gives the place: with `from` 31 the rows get 31, 32 and so on. They
// must come in sorted already.
std::vector<Standing> ranked(const std::vector<Json>& rows, int from) {
  std::vector<Standing> standings;
  for (const auto& row : rows)
    standings.push_back(
        {row["id"].toInt64(), row["score"].toInt(), from + static_cast<int>(standings.size())});
  return standings;
}

// Whoever gets better keeps the lead that they have.
void noteLeader(World& world, const std::string& board) {
  // A list made of the board alone means the period Ever, so leads follow the all-time board and
  // not days or weeks.
  const auto best = select(world, {board}, "id, at", std::string(kBestFirst) + "LIMIT 1");
  const auto leader = world.row("SELECT id FROM record_leads WHERE board = ? AND until IS NULL", {board});
  if (best.empty() || leader["id"] == best[0]["id"]) return;
  // The old lead ends when the new best was reached, but not before it began: since 500 and a best
  // at 480 give until 500.
  world.run("UPDATE record_leads SET until = MAX(since, ?) WHERE board = ? AND until IS NULL",
            {best[0]["at"], board});
  // NULL in `until` marks the running lead. The old one has to be closed first, or the update
  // would close this one too.
  world.run("INSERT INTO record_leads VALUES (?, ?, ?, NULL)", {board, best[0]["id"], best[0]["at"]});
}

}  // namespace

std::string recordBoard(Edition edition, int category) {
  const std::string all = nameOf(edition);
  return category == kAllCategories ? all : all + "/" + std::to_string(category);
}

// Can't collide with a category's board, whose suffix is a number.
std::string clanRecordBoard(Edition edition) { return std::string(nameOf(edition)) + "/clans"; }

int recordOf(World& world, const RecordList& list, int64_t who) {
  const auto own = select(world, list, "score", "AND id = ?", {who});
  return own.empty() ? 0 : own[0]["score"].toInt();
}

int bestOf(World& world, int64_t player, Period period, int category) {
  int best = 0;
  for (const auto edition : {Edition::Arabic, Edition::Persian, Edition::English})
    best = std::max(best, recordOf(world, {recordBoard(edition, category), period}, player));
  return best;
}

// One more than those ahead: three with higher scores and one who was earlier with the same score
// make place 5.
int placeOf(World& world, const RecordList& list, int64_t who) {
  const auto own = select(world, list, "score, at", "AND id = ?", {who});
  if (own.empty()) return 0;
  const auto &score = own[0]["score"], &at = own[0]["at"];
  const auto better = select(world, list, "COUNT(*) AS players", "AND score > ?", {score});
  // Compares time first and id second, the tie-break of `kBestFirst`.
  const auto earlier =
      select(world, list, "COUNT(*) AS players", "AND score = ? AND (at, id) < (?, ?)", {score, at, who});
  return better[0]["players"].toInt() + earlier[0]["players"].toInt() + 1;
}

std::vector<Standing> standings(World& world, const RecordList& list, int from, int count) {
  return ranked(
      select(world, list, "id, score", std::string(kBestFirst) + "LIMIT ? OFFSET ?", {count, from - 1}),
      from);
}

// Places count within the given ids and not on the whole board; ids without a record are left out.
// The ids travel as one JSON array, so the statement has one placeholder for however many there
// are.
std::vector<Standing> standingsAmong(World& world, const RecordList& list, const std::vector<int64_t>& ids) {
  const auto among = Json::array({ids.begin(), ids.end()}).dump();
  return ranked(select(world, list, "id, score",
                       std::string("AND id IN (SELECT value FROM json_each(?))") + kBestFirst, {among}),
                1);
}

void reach(World& world, const std::string& board, int64_t who, int score) {
  std::vector<Json> rows;
  for (auto period : {Period::Day, Period::Week, Period::Ever})
    rows.push_back(Json::array({board, static_cast<int>(period), number(period), who, score, now()}));
  reachAll(world, {board}, rows);
}

// Each row is an array of board, period, number, id, score and time, in this order. `boards` has
// to name the boards that the rows touch, or their leads go stale. SQLite needs the `WHERE true`
// to tell the upsert's ON from that of a join.
void reachAll(World& world, const std::vector<std::string>& boards, const std::vector<Json>& rows) {
  constexpr const char* kRows =
      "INSERT INTO records SELECT value ->> 0, value ->> 1, value ->> 2, value ->> 3, value ->> 4, value ->> "
      "5 "
      "FROM json_each(?) WHERE true";
  world.run(std::string(kRows) + kRaise, {Json::array(rows).dump()});
  for (const auto& board : boards) noteLeader(world, board);
}

Lead leadOf(World& world, const std::string& board, int64_t who) {
  constexpr const char* kLatest =
      "SELECT since, until FROM record_leads WHERE board = ? AND id = ? ORDER BY since DESC LIMIT 1";
  const auto lead = world.row(kLatest, {board, who});
  if (lead.isNull()) return {};
  // A running lead has no end and is measured up to now: since 1000 and now 4600 give 3600
  // seconds.
  return {lead["until"].toInt64(now()) - lead["since"].toInt64(), lead["until"].isNull()};
}

}  // namespace velmora::server
