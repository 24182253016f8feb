#include "model/clan/abstract_clan_model.h"

#include <algorithm>
#include <array>

namespace velmora {

namespace {

constexpr std::array kSources{"NORMAL", "ADVERTISE", "SEARCH", "INVITATION"};

}  // namespace

std::string nameOf(JoinRequestSource source) { return kSources.at(static_cast<size_t>(source)); }

JoinRequestSource joinRequestSource(const std::string& name) {
  auto found = std::ranges::find(kSources, name);
  return found == kSources.end() ? JoinRequestSource::NORMAL
                                 : static_cast<JoinRequestSource>(found - kSources.begin());
}

void AbstractClanModel::ParseClanData(const Json& json) {
  id = json["id"].toInt64();
  score = json["score"].toInt(0);
  title = json["title"].toText("");
  std::replace(title.begin(), title.end(), '\n', ' ');
  if (title.empty()) title = json["name"].toText("");
  size = json["size"].toInt(0);
  rank = json["rank"].toInt64(0);
}

}  // namespace velmora
