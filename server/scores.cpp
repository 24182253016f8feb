#include "server/scores.h"

namespace velmora::server {

namespace {

// Weeks begin on Monday; 1 January 1970 was a Thursday.
int64_t number(Period period, int ago = 0) {
  const int64_t day = now() / 86400;
  return (period == Period::Day ? day : (day + 3) / 7) - ago;
}

}  // namespace

void addScore(World& world, const std::string& board, int64_t who, int points) {
  for (auto period : {Period::Day, Period::Week})
    world.run(
        "INSERT INTO scores VALUES (?, ?, ?, ?, ?) ON CONFLICT DO UPDATE SET score = score + excluded.score",
        {board, static_cast<int>(period), number(period), who, points});
}

int scoreIn(World& world, const std::string& board, Period period, int64_t who, int ago) {
  constexpr const char* kOwn =
      "SELECT score FROM scores WHERE board = ? AND period = ? AND number = ? AND id = ?";
  return world.row(kOwn, {board, static_cast<int>(period), number(period, ago), who})["score"].toInt(0);
}

int rankIn(World& world, const std::string& board, Period period, int64_t who, int ago) {
  constexpr const char* kBetter =
      "SELECT COUNT(*) AS better FROM scores WHERE board = ? AND period = ? AND number = ? AND score > ?";
  const int own = scoreIn(world, board, period, who, ago);
  return world.row(kBetter, {board, static_cast<int>(period), number(period, ago), own})["better"].toInt() +
         1;
}

std::vector<Json> leaders(World& world, const std::string& board, Period period, int count, int ago) {
  constexpr const char* kBest =
      "SELECT id, score FROM scores WHERE board = ? AND period = ? AND number = ? ORDER BY score DESC, id "
      "LIMIT ?";
  return world.rows(kBest, {board, static_cast<int>(period), number(period, ago), count});
}

}  // namespace velmora::server
