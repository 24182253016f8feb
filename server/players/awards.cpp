#include "server/players/awards.h"

#include "server/rewards.h"
#include "server/scores.h"

namespace velmora::server {

void payWeek(World& world, int ago) {
  constexpr const char* kWinners =
      "SELECT * FROM (SELECT id, RANK() OVER (ORDER BY score DESC) AS place FROM scores "
      "WHERE board = ? AND period = ? AND number = ? AND score > 0) WHERE place <= ?";
  constexpr const char* kOnce = "INSERT OR IGNORE INTO awards VALUES (?, ?, ?)";
  const int64_t week = number(Period::Week) - ago;
  for (auto edition : {Edition::Arabic, Edition::Persian, Edition::English})
    for (const auto& row : world.rows(kWinners, {pointsBoard(edition), static_cast<int>(Period::Week), week,
                                                 static_cast<int>(kWeeklyPrizes.size())})) {
      const int place = row["place"].toInt();
      if (world.run(kOnce, {row["id"], place, "week " + std::to_string(week)}))
        gain(world.player(row["id"].toInt64()), kWeeklyPrizes.at(static_cast<size_t>(place) - 1), 0);
    }
}

Json awards(World& world, const Player& player) {
  Json all = Json::array();
  auto add = [&](const Json& id, const Json& number) {
    if (number.toInt()) all.add(Json::object({{"id", id}, {"has_counter", true}, {"number", number}}));
  };
  for (const auto& row : world.rows(
           "SELECT award, COUNT(*) AS number FROM awards WHERE player = ? GROUP BY award", {player.id}))
    add(row["award"], row["number"]);
  add(static_cast<int>(Award::PerfectGame), player.perfect);
  for (int place = 0; const int medals : player.medals)
    add(static_cast<int>(Award::TournamentGold) + place++, medals);
  add(static_cast<int>(Award::QuestionMaker), player.writingScore);
  return all;
}

}  // namespace velmora::server
