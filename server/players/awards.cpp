/*
 * Pays the week's prizes and lists a player's awards. payWeek() ranks each edition's points board
 * by itself, and notes every award in the table before it pays. awards() counts those notes and
 * adds what the Player keeps: perfect games, medals and the writing score.
 */
#include "server/players/awards.h"

#include "server/inbox.h"
#include "server/rewards.h"
#include "server/scores.h"

namespace velmora::server {

void payWeek(World& world, int ago) {
  constexpr Phrase kOver{"انتهى الأسبوع!", "هفته تمام شد!", "The week is over!"};
  constexpr Phrase kPlace{
      "مركزك بين أفضل لاعبي الأسبوع: ", "رتبهٔ شما در برترین‌های هفته: ",
      "Your place among the week's best: "};
  // RANK leaves a gap after equal scores: 90, 90 and 70 points take places 1, 1 and 3 and bring
  // 500, 500 and 200 coins. Whoever has no points wins nothing, even if places stay empty.
  constexpr const char* kWinners =
      "SELECT * FROM (SELECT id, RANK() OVER (ORDER BY score DESC) AS place FROM scores "
      "WHERE board = ? AND period = ? AND number = ? AND score > 0) WHERE place <= ?";
  // The former version noted a week without the language. Whoever was paid for it then isn't paid again.
  constexpr const char* kOnce =
      "INSERT OR IGNORE INTO awards SELECT ?1, ?2, ?3 || ' ' || ?4 WHERE NOT EXISTS "
      "(SELECT 1 FROM awards WHERE player = ?1 AND award = ?2 AND occasion = ?3)";
  // 1 is the last week. With 0 the running week would be paid before it is decided.
  const int64_t week = number(Period::Week) - ago;
  for (auto edition : {Edition::Arabic, Edition::Persian, Edition::English})
    for (const auto& row : world.rows(kWinners, {pointsBoard(edition), static_cast<int>(Period::Week), week,
                                                 static_cast<int>(kWeeklyPrizes.size())})) {
      const int place = row["place"].toInt();
      // The place is also the id of the award, 1 to 3. If the note was there before, nothing is
      // inserted and the coins are skipped, which makes repeated calls harmless.
      if (!world.run(kOnce, {row["id"], place, "week " + std::to_string(week), nameOf(edition)})) continue;
      auto& winner = world.player(row["id"].toInt64());
      const int coins = kWeeklyPrizes.at(static_cast<size_t>(place) - 1);
      gain(winner, coins, 0);
      tellOfCoins(world, winner, kOver, kPlace.in(winner.edition) + std::to_string(place), coins);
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
  // The medals have to stand in the order of the ids: gold 5, silver 6, bronze 7.
  for (int place = 0; const int medals : player.medals)
    add(static_cast<int>(Award::TournamentGold) + place++, medals);
  add(static_cast<int>(Award::QuestionMaker), player.writingScore);
  return all;
}

}  // namespace velmora::server
