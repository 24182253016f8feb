/*
 * Requests a ranking of players and parses the reply, including the weekly rewards when that type
 * was asked for. listType is set before the request goes out, because both the parser and the
 * page's rows choose by it.
 */
#include "features/ranking/rank_list_service.h"

#include "config/server_paths.h"

namespace velmora {

void RankListService::GetRankList(const std::string& type, Reply onSuccess, Reply onFailure) {
  listType = type;
  ask(ServerPaths::playerRankPlayers, {{"type", type}}, "rank", onSuccess, onFailure);
}

void RankListService::GetWritersRankList(Reply onSuccess, Reply onFailure) {
  listType = RankListType::WRITERS;
  ask(ServerPaths::playerRankWriters, {}, "Writersrank", onSuccess, onFailure);
}

void RankListService::ask(const char* path, const Form& form, const char* name, Reply onSuccess,
                          Reply onFailure) {
  request(path, form, name, onSuccess, onFailure,
          [me = shared_from_this()](const Json& reply) { me->ParseRankList(reply["data"]); });
}

void RankListService::ParseRankList(const Json& data) {
  if (listType == RankListType::WEEKLY) ParseWeeklyRewards(data);
  ParseRows(data);
}

void RankListService::ParseWeeklyRewards(const Json& data) {
  const auto reward = [&](const std::string& tier) {
    return Reward{data[tier + "_count"].toInt(), data[tier + "_reward_coins"].toInt()};
  };
  // Everything is read before a member changes: a missing number throws, and endTime and rewards
  // then still belong together.
  const std::array read{reward("first"), reward("second"), reward("third")};
  endTime = data["end_time"].toInt64();
  rewards = read;
}

// Adds up the counts from the best medal on. With 1, 2 and 7 winners the limits are 1, 3 and 10,
// so rank 3 gets silver and rank 11 nothing. While the counts are 0, no rank fits.
std::optional<Medal> RankListService::MedalOf(int rank) const {
  int last = 0;
  for (const Medal medal : {Medal::Gold, Medal::Silver, Medal::Bronze}) {
    last += rewards[static_cast<size_t>(medal)].count;
    if (rank > 0 && rank <= last) return medal;
  }
  return {};
}

}  // namespace velmora
