#pragma once
#include <memory>
#include <utility>
#include <vector>

#include "model/abstract_player.h"
#include "model/games/category_info.h"
#include "model/honor.h"
#include "model/request.h"

namespace velmora {

// How a player has done so far: what a profile shows.
class PlayerStatistics : public std::enable_shared_from_this<PlayerStatistics> {
 public:
  AbstractPlayer player;  // gets the clan that the server names

  int gamesPlayed = 0, perfectGames = 0, averageScore = 0, trophies = 0;
  double wonPercent = 0, tiedPercent = 0, lostPercent = 0;  // of the games
  int rank = 0, rankPoint = 0, totalPlayers = 0;            // among all players
  int bestRecord = 0;                                       // in record mode
  int64_t flagHoldTimeSeconds = 0;                          // how long the player has led there
  bool flagHoldActive = false;                              // and still does
  std::vector<Honor> honors;
  std::vector<std::pair<CategoryInfo, double>> categoryPercentages;  // right answers, the best category first

  explicit PlayerStatistics(const AbstractPlayer& player) : player(player) {}
  void GetStat(Reply onSuccess, Reply onFailure);
  // Throws JsonError, having changed nothing, when something is missing that every player has.
  void ParseStatData(const Json& reply);
};

}  // namespace velmora
