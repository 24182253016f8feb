/*
 * Fills a player from a row of a ranking: first what the base class reads, then the numbers to
 * rank by.
 */
#include "features/ranking/ranking_cell_player.h"

namespace velmora {

void RankingCellPlayer::ParseUser(const Json& row) {
  AbstractPlayer::ParseUser(row);
  rankScore = row["score"].toInt();
  rank = row["rank"].toInt();
  weeklyScore = row["weekly_score"].toInt();
  writingScore = row["writing_score"].toInt();
  trophies = row["trophies"].toInt();
}

}  // namespace velmora
