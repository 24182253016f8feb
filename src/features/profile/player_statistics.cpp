/*
 * Fetches a player's statistics from the server and reads the reply into this object. GetStat
 * sends the request and passes the reply to ParseStatData, which builds a complete second object
 * and assigns it at the end.
 */
#include "features/profile/player_statistics.h"

#include <algorithm>

#include "config/server_paths.h"

namespace velmora {

void PlayerStatistics::GetStat(Reply onSuccess, Reply onFailure) {
  // The callback shares ownership, so the object lives until the reply is dealt with. It must
  // therefore belong to a shared_ptr already, or shared_from_this throws.
  request(ServerPaths::playerStatistics, {{"user_id", player.id}}, "getStats", onSuccess, onFailure,
          [me = shared_from_this()](const Json& reply) { me->ParseStatData(reply); });
}

void PlayerStatistics::ParseStatData(const Json& reply) {
  const Json &data = reply["data"], &all = data["statistic"];
  // Starts from defaults, so lists are replaced and not extended when the statistics are fetched
  // again. The final assignment leaves the ownership behind shared_from_this untouched.
  PlayerStatistics read(player);
  read.gamesPlayed = all["games_played"].toInt();
  read.perfectGames = all["perfect_games"].toInt();
  read.averageScore = all["average_score"].toInt();
  read.trophies = all["trophies"].toInt();
  read.wonPercent = all["won_percent"].toDouble();
  read.tiedPercent = all["tied_percent"].toDouble();
  read.lostPercent = all["lost_percent"].toDouble();
  read.rank = all["rank"].toInt();
  read.rankPoint = all["rank_point"].toInt();
  read.totalPlayers = all["total_players"].toInt();
  read.bestRecord = data["record"]["best_record"].toInt();

  if (const Json& flag = data["record_top_flag_hold"]; !flag["flag_hold_time_seconds"].empty()) {
    read.flagHoldTimeSeconds = flag["flag_hold_time_seconds"].toInt64();
    read.flagHoldActive = flag["active_status"].toBool();
  }
  for (const auto& honor : all["honors"].items()) read.honors.emplace_back(honor);
  for (const auto& category : all["categories"].items())
    read.categoryPercentages.emplace_back(
        CategoryInfo(category["category_id"].toInt(), category["name"].toText()),
        category["correct_percent"].toDouble());
  // Of equally good ones the later comes first.
  std::ranges::reverse(read.categoryPercentages);
  // Stability keeps the reversed order among equals: A 80, B 90, C 80 is reversed to C, B, A and
  // sorted to B, C, A.
  std::ranges::stable_sort(read.categoryPercentages, std::ranges::greater(),
                           [](auto& entry) { return entry.second; });

  if (!data["clan_id"].empty()) {
    const int64_t id = data["clan_id"].toInt64();
    // Others know more of the same clan.
    auto clan = player.HasClan() && player.clan->id == id ? std::make_shared<AbstractClanModel>(*player.clan)
                                                          : std::make_shared<AbstractClanModel>();
    // Written to a new object in both cases; changing player.clan in place would change it for
    // everyone who shares that pointer.
    clan->id = id;
    clan->title = data["clan_name"].toText("");
    read.player.clan = clan;
  }
  *this = read;
}

}  // namespace velmora
