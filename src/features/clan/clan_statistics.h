#pragma once
#include <cstdint>
#include <utility>
#include <vector>

#include "model/abstract_player.h"
#include "model/games/category_info.h"
#include "model/request.h"

namespace velmora {

// How a clan is doing. What the server leaves out is 0 or nobody: a new clan has no best members yet.
class ClanStatistics {
 public:
  int clanSize = 0, clanRank = 0;
  int recordRank = 0, recordScore = 0;  // in record mode

  // Games against other clans.
  int gamesPlayed = 0, perfectGames = 0;
  int wonCount = 0, tiedCount = 0, lostCount = 0;
  double wonPercent = 0, tiedPercent = 0, lostPercent = 0;
  double averageScore = 0;
  int totalCorrectAnswers = 0, maxCorrectAnswers = 0;
  int weeklyTotalCorrectAnswers = 0, weeklyMaxCorrectAnswers = 0;

  AbstractPlayer bestScorer, weeklyBestScorer, bestDonator, weeklyBestDonator;
  int maxDonation = 0, weeklyMaxDonation = 0;
  std::vector<std::pair<CategoryInfo, double>> categoryCorrectPercent;  // in the server's order

  explicit ClanStatistics(const Json& reply) { Parse(reply["data"]); }
  static void FetchClanStats(int64_t clanId, Callback<const ClanStatistics&> onSuccess, Reply onFailure);

 private:
  void Parse(const Json& data);  // throws JsonError when there are none
};

}  // namespace velmora
