/*
 * Sends the two clan requests, a search and a call for suggestions, and turns both replies into
 * lists of AbstractClanModel through the same parser. A search is also logged for analytics.
 */
#include "features/clan/clan_search_request.h"

#include "analytics/analytics_manager.h"
#include "config/server_paths.h"
#include "model/local_player.h"

namespace velmora {
namespace {

void LogClanSearch() {
  const LocalPlayer& me = LocalPlayer::GetInstance();
  AnalyticsManager::LogParamedEvent(
      "ClanSearch", {{"PlayerID", me.id}, {"PlayerLVL", me.level}, {"PlayerCurrentCoin", me.coin->amount}});
}

std::vector<AbstractClanModel> ParseClans(const Json& reply) {
  std::vector<AbstractClanModel> clans;
  // The clans keep the order of the reply.
  for (const auto& clan : reply["data"]["clans"].items()) clans.emplace_back(clan);
  return clans;
}

}  // namespace

void ClanSearchRequest::SearchClans(const std::string& query, Found onFound, Reply onFailure,
                                    const std::optional<ClanSearchFilter>& filter) {
  Form form{{"query", query}, {"page", 0}, {"page_size", 0}};
  // A filter is sent whole, zeros included, while a search by name leaves these five keys out of
  // the form altogether.
  if (filter) {
    form.add("min_size", filter->minSize);
    form.add("max_size", filter->maxSize);
    form.add("min_score", filter->score);
    form.add("min_level", filter->level);
    form.add("type", filter->isPrivate ? "PRIVATE" : "PUBLIC");
  }
  // Wraps the caller's callback so that the event is logged after the result has been handed over.
  // A failed search goes to `onFailure` and is not logged, nor are suggestions.
  const Found found = [done = onFound.pinned()](const std::vector<AbstractClanModel>& clans) {
    done(clans);
    LogClanSearch();
  };
  request(ServerPaths::clanSearch, form, "searchClan", found, onFailure, ParseClans);
}

void ClanSearchRequest::GetSuggestedClans(Found onFound, Reply onFailure) {
  request(ServerPaths::clanSuggest, {}, "suggestedClans", onFound, onFailure, ParseClans);
}

}  // namespace velmora
