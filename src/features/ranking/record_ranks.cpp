/*
 * Turns the JSON rows of a ranking into players or clans, and notes while reading where the
 * player's own row stands and whether a view should scroll to it.
 */
#include "features/ranking/record_ranks.h"

#include "config/app_constants.h"
#include "features/ranking/ranked_rows.h"

namespace velmora {

void FlagHold::ParseFlagHoldTime(const Json& json) {
  const Json& seconds = json["flag_hold_time_seconds"];
  // The server sends a duration: 90 seconds at time 1000 give 910. Without one the former value
  // stays, which matters to IBest, as it calls this a second time on a copied row.
  if (!seconds.empty()) heldSince = Utils::Now() - seconds.toInt64(0);
}

RankListPlayer::RankListPlayer(const Json& row) {
  const Json& player = row["user_info"];
  id = player["id"].toInt64(id);
  username = player["username"].toText("");
  level = player["level"].toInt(0);
  avatar->ParseAvatarData(player);
  if (!player["clan"].empty()) clan = std::make_shared<AbstractClanModel>(player["clan"]);
  recordScore = row["record_score"].toInt(0);
  recordRank = row["record_rank"].toInt(0);
  ParseFlagHoldTime(row);
}

RankedClanModel::RankedClanModel(const Json& row) : AbstractClanModel(row) {
  score = row["clan_score"].toInt(score);
  ParseFlagHoldTime(row);
}

template <class Row>
IRankList<Row>::IRankList(std::initializer_list<const Json*> lists) {
  for (const Json* list : lists)
    for (const Json& row : list->items()) {
      rows_.emplace_back(row);
      if (!isOwn(rows_.back())) continue;
      // Counts through all lists joined, so it is a place among the rows and not a rank. If the
      // player is in two lists, the later row wins.
      ownRowPosition_ = static_cast<int>(rows_.size());
      scrollToOwnRow_ |= ownRowPosition_ > AppConstants::rankListTopSize;
    }
}

// The constructor's body is visible only here, so a new row type needs its own line or it won't
// link.
template class IRankList<RankListPlayer>;
template class IRankList<RankedClanModel>;

}  // namespace velmora
