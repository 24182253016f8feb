#pragma once
#include <optional>
#include <string>
#include <vector>

#include "model/clan/abstract_clan_model.h"

namespace velmora {

struct ClanSearchFilter {
  int level = 0;  // at least so high is what the clan asks of new members
  int score = 0;  // the least
  int minSize = 0, maxSize = 0;
  bool isPrivate = false;
};

namespace ClanSearchRequest {

using Found = Callback<const std::vector<AbstractClanModel>&>;

// By name or by filter: whoever gives a filter leaves the name empty.
void SearchClans(const std::string& query, Found onFound, Reply onFailure,
                 const std::optional<ClanSearchFilter>& filter = {});
// Clans that would take the player.
void GetSuggestedClans(Found onFound, Reply onFailure);

}  // namespace ClanSearchRequest
}  // namespace velmora
