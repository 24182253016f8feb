/*
 * Asks the server for a clan's statistics and reads the reply into a plain object. The constructor
 * passes the reply's "data" to Parse, which fills the fields with 0 or an empty player where a
 * value is absent.
 */
#include "features/clan/clan_statistics.h"

#include "config/server_paths.h"

namespace velmora {

void ClanStatistics::FetchClanStats(int64_t clanId, Callback<const ClanStatistics&> onSuccess,
                                    Reply onFailure) {
  request(ServerPaths::clanStatistics, {{"clan_id", clanId}}, "Statistic", std::move(onSuccess),
          std::move(onFailure), [](const Json& reply) { return ClanStatistics(reply); });
}

void ClanStatistics::Parse(const Json& data) {
  const Json& statistic = data["statistic"];
  // Checked before any field is set. The exception leaves the constructor, so no half-filled
  // object comes about.
  if (statistic.empty()) throw JsonError("a clan without statistics");
  clanRank = data["clan_rank"].toInt(0);
  recordRank = data["record_statistic"]["rank"].toInt(0);
  recordScore = data["record_statistic"]["score"].toInt(0);
  for (const Json& category : data["category_stats"].items()) {
    const int id = category["id"].toInt();
    // A category that comes twice counts once, with its last value and at its last position: ids
    // 3, 5, 3 leave 5, 3.
    std::erase_if(categoryCorrectPercent, [id](const auto& known) { return known.first.id() == id; });
    // The server sends a fraction and the list holds a percentage, so 0.85 becomes 85. A missing
    // fraction gives 0.
    categoryCorrectPercent.emplace_back(id, 100 * category["correct_percent"].toDouble(0));
  }

  // These helpers read from `statistic` only. The ranks, the record and the categories lie beside
  // it in `data` and are read directly above.
  const auto count = [&](const char* name) { return statistic[name].toInt(0); };
  const auto number = [&](const char* name) { return statistic[name].toDouble(0); };
  const auto player = [&](const char* name) {
    // A best member who does not exist yet becomes a default AbstractPlayer, so the four fields
    // can be read without a null check.
    return statistic[name].empty() ? AbstractPlayer() : AbstractPlayer(statistic[name]);
  };
  clanSize = count("clan_size");
  gamesPlayed = count("games_played");
  perfectGames = count("perfect_games");
  wonCount = count("won_count");
  tiedCount = count("tied_count");
  lostCount = count("lost_count");
  wonPercent = number("won_percent");
  tiedPercent = number("tied_percent");
  lostPercent = number("lost_percent");
  averageScore = number("average_score");
  totalCorrectAnswers = count("total_correct_answers");
  maxCorrectAnswers = count("max_correct_answers");
  weeklyTotalCorrectAnswers = count("weekly_total_correct_answers");
  weeklyMaxCorrectAnswers = count("weekly_max_correct_answers");
  maxDonation = count("max_donation");
  weeklyMaxDonation = count("weekly_max_donation");
  bestScorer = player("best_scorer");
  weeklyBestScorer = player("weekly_best_scorer");
  bestDonator = player("best_donator");
  weeklyBestDonator = player("weekly_best_donator");
}

}  // namespace velmora
