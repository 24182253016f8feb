/*
 * Numbers days and weeks from 1970 on and keeps points in `scores` by board, period, number and
 * id. Nothing is reset when a period ends: the number moves on, new points go to new rows, and the
 * old ones stay readable through `ago`. Reading and writing both take their numbers from `number`,
 * so its rule can't change without orphaning stored rows.
 */
#include "server/scores.h"

namespace velmora::server {

namespace {

int64_t numberOf(Period period, int ago) { return number(period) - ago; }

}  // namespace

// Weeks begin on Monday; 1 January 1970 was a Thursday.
int64_t number(Period period, int64_t at) {
  const int64_t day = at / kDay;
  if (period == Period::Ever) return 0;
  // Day 0 is a Thursday and falls in week 0; day 4, the first Monday, gives 7 / 7 and opens week
  // 1.
  return period == Period::Day ? day : (day + 3) / 7;
}

int64_t endOf(Period period) {
  const int64_t next = number(period) + 1;
  // Turns the numbering round: week n starts on day 7n - 3, so week 0 ends where day 4 begins. For
  // days and weeks only.
  return kDay * (period == Period::Day ? next : next * 7 - 3);
}

int64_t midnight() { return number(Period::Day) * kDay; }

// 1 on Monday to 7 on Sunday. The 1 taken off makes midnight count to the day that it begins: at
// Monday's first second 6 full days remain, which gives 1.
int daysOfThisWeek() { return 7 - static_cast<int>((endOf(Period::Week) - now() - 1) / kDay); }

void addScore(World& world, const std::string& board, int64_t who, int points) {
  // The all-time score isn't kept here; `addPoints` adds to it in the player.
  for (auto period : {Period::Day, Period::Week})
    world.run(
        "INSERT INTO scores VALUES (?, ?, ?, ?, ?) ON CONFLICT DO UPDATE SET score = score + excluded.score",
        {board, static_cast<int>(period), number(period), who, points});
}

void addScores(World& world, const std::string& board, Period period, const std::vector<Json>& pairs,
               int ago) {
  // Each pair is an id and its points. They add to what is there, so sending a pair twice counts
  // it twice.
  constexpr const char* kAdd =
      "INSERT INTO scores SELECT ?, ?, ?, value ->> 0, value ->> 1 FROM json_each(?) WHERE true "
      "ON CONFLICT DO UPDATE SET score = score + excluded.score";
  world.run(kAdd, {board, static_cast<int>(period), numberOf(period, ago), Json::array(pairs).dump()});
}

int scoreIn(World& world, const std::string& board, Period period, int64_t who, int ago) {
  constexpr const char* kOwn =
      "SELECT score FROM scores WHERE board = ? AND period = ? AND number = ? AND id = ?";
  // 0 for whoever has no row.
  return world.row(kOwn, {board, static_cast<int>(period), numberOf(period, ago), who})["score"].toInt(0);
}

std::map<int64_t, int> scoresIn(World& world, const std::string& board, Period period, const Json& ids) {
  constexpr const char* kSome =
      "SELECT id, score FROM scores WHERE board = ? AND period = ? AND number = ? "
      "AND id IN (SELECT value FROM json_each(?))";
  // Ids without a score are missing from the map and don't appear with 0.
  std::map<int64_t, int> scores;
  for (const auto& row : world.rows(kSome, {board, static_cast<int>(period), number(period), ids.dump()}))
    scores[row["id"].toInt64()] = row["score"].toInt();
  return scores;
}

int rankIn(World& world, const std::string& board, Period period, int64_t who, int ago) {
  constexpr const char* kBetter =
      "SELECT COUNT(*) AS better FROM scores WHERE board = ? AND period = ? AND number = ? AND score > ?";
  // Without a score it counts as 0, behind all who have more. Equal scores share a rank.
  const int own = scoreIn(world, board, period, who, ago);
  return world.row(kBetter, {board, static_cast<int>(period), numberOf(period, ago), own})["better"].toInt() +
         1;
}

std::vector<Json> leaders(World& world, const std::string& board, Period period, int count, int ago) {
  // The id settles ties, so equal scores come in the same order each time.
  constexpr const char* kBest =
      "SELECT id, score FROM scores WHERE board = ? AND period = ? AND number = ? ORDER BY score DESC, id "
      "LIMIT ?";
  return world.rows(kBest, {board, static_cast<int>(period), numberOf(period, ago), count});
}

}  // namespace velmora::server
