/*
 * Reads the short form of a clan from JSON.
 */
#include "model/clan/abstract_clan_model.h"

#include <algorithm>

namespace velmora {

void AbstractClanModel::ParseClanData(const Json& json) {
  // Read first: if it throws, the other fields are still untouched.
  id = json["id"].toInt64();
  score = json["score"].toInt(0);
  title = json["title"].toText("");
  std::replace(title.begin(), title.end(), '\n', ' ');
  // "name" stands in for a missing title.
  if (title.empty()) title = json["name"].toText("");
  size = json["size"].toInt(0);
  rank = json["rank"].toInt64(0);
}

}  // namespace velmora
