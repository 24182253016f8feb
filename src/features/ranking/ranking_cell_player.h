#pragma once
#include "model/abstract_player.h"

namespace velmora {

// A player in one of the general rankings, with all that those count.
class RankingCellPlayer : public AbstractPlayer {
 public:
  int rankScore = 0;
  int rank = 0;  // in the list that was asked for
  int weeklyScore = 0, writingScore = 0, trophies = 0;

  explicit RankingCellPlayer(const Json& row) { ParseUser(row); }
  void ParseUser(const Json& row);  // throws JsonError without one of these numbers
};

}  // namespace velmora
