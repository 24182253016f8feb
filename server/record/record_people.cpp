/*
 * Plays the record games of the server's own players hour by hour and writes only their best
 * scores. letPeopleSetRecords finds the hours not yet played, and Hours passes through them in
 * order, gathering the bests in a map that is written in one go. The last hour is stored after
 * that, so another call in the same hour does nothing.
 */
#include "server/record/record_people.h"

#include <algorithm>
#include <map>
#include <tuple>

#include "server/chance.h"
#include "server/players/people.h"
#include "server/record/records.h"

namespace velmora::server {

namespace {

constexpr int64_t kHour = 3600;

int play(int skill, Luck& luck) {
  int score = 0;
  // Ends at the fourth wrong answer, as a game with three rockets does. The cap of 97 leaves room
  // for errors, or a great skill might never stop. Skill 70 gives 80 in the first zone, 70 in the
  // second and 60 from the fourth.
  for (int wrong = 0; wrong <= kRockets;)
    ++(luck.inHundred(std::min(97, skill + 20 - 10 * zoneAt(score).difficulty)) ? score : wrong);
  return score;
}

// What they reach, gathered to be written at once.
class Hours {
 public:
  Hours(World& world, Edition edition) : world_(world), edition_(edition) {
    for (const auto& row : world.rows("SELECT id, skill, clan FROM players WHERE bot AND edition = ?",
                                      {static_cast<int>(edition)}))
      people_.push_back(
          {.id = row["id"].toInt64(), .skill = row["skill"].toInt(), .clan = row["clan"].toInt64()});
  }

  void pass(int64_t hour) {
    constexpr int kUsual = 8, kAtMidnight = 50;  // of a hundred play; a new day's lists are never empty
    constexpr int kFavourites = 3;
    Luck luck(hour * 3 + static_cast<int64_t>(edition_));
    const auto offered = world_.questions.offered(edition_);
    for (const auto& player : people_) {
      if (!luck.inHundred(hour % 24 ? kUsual : kAtMidnight)) continue;
      // Ties each player to three neighbouring categories: with ten offered, id 7 gives 21 to 23,
      // so indexes 1 to 3.
      const auto favourite = static_cast<size_t>(player.id * kFavourites + luck.below(kFavourites));
      const int category = offered[favourite % offered.size()];
      // The current hour is played before it is over, so its times are cut off at now.
      const int64_t at = std::min(now(), hour * kHour + luck.below(kHour));
      const int score = play(player.skill, luck);
      note(kAllCategories, player.id, score, at);
      if (player.clan) note(kClans, player.clan, score, at);
      note(category, player.id, play(skillIn(player, category), luck), at);
    }
  }

  void write() const {
    std::vector<Json> rows;
    std::vector<std::string> boards;
    for (const auto& [where, best] : best_) {
      const auto& [category, period, number, who] = where;
      const auto board = category == kClans ? clanRecordBoard(edition_) : recordBoard(edition_, category);
      // The map sorts by category first, so the rows of a board come together and a look at the
      // last one is enough to list it once.
      if (boards.empty() || boards.back() != board) boards.push_back(board);
      rows.push_back(Json::array({board, static_cast<int>(period), number, who, best.first, best.second}));
    }
    reachAll(world_, boards, rows);
  }

 private:
  static constexpr int kClans = kAllCategories - 1;  // in place of a category

  void note(int category, int64_t who, int score, int64_t at) {
    if (!score) return;
    for (auto period : {Period::Day, Period::Week, Period::Ever}) {
      if (number(period) - number(period, at) > 1) continue;  // nobody asks for those any more
      auto& best = best_[{category, period, number(period, at), who}];
      if (score > best.first) best = {score, at};
    }
  }

  World& world_;
  const Edition edition_;
  std::vector<Player> people_;
  std::map<std::tuple<int, Period, int64_t, int64_t>, std::pair<int, int64_t>> best_;  // score and time
};

}  // namespace

void letPeopleSetRecords(World& world, Edition edition) {
  constexpr int64_t kBackTo = 14 * 24;  // all of last week
  const int64_t hour = now() / kHour;
  const auto passed =
      world.row("SELECT hour FROM record_hours WHERE edition = ?", {static_cast<int>(edition)});
  // With 1000 as the last hour and 1002 now, 1001 and 1002 are played. Without a row it starts 336
  // hours back.
  int64_t next = std::max(passed["hour"].toInt64(0) + 1, hour - kBackTo);
  if (next > hour) return;
  Hours hours(world, edition);
  while (next <= hour) hours.pass(next++);
  hours.write();
  world.run("INSERT OR REPLACE INTO record_hours VALUES (?, ?)", {static_cast<int>(edition), hour});
}

}  // namespace velmora::server
