#pragma once
#include <vector>

#include "core/json.h"
#include "model/abstract_player.h"

namespace velmora {

enum class RankListMode { BEST, NEAR };

enum class Medal { Gold, Silver, Bronze };

// The row of the signed-in player, or of their clan.
bool isOwn(const AbstractPlayer& player);
bool isOwn(const AbstractClanModel& clan);

// A ranking as the server tells it: its best, and those around the player, each in the order to show.
template <class Row>
class RankedRows {
 public:
  std::vector<Row> topList, nearList;
  RankListMode viewMode = RankListMode::NEAR;  // which of the two is looked at

  const std::vector<Row>& shown() const { return viewMode == RankListMode::NEAR ? nearList : topList; }

 protected:
  // Throws JsonError, having changed nothing, when a list or a row's data is missing.
  void ParseRows(const Json& data) {
    auto top = read(data, "top"), near = read(data, "near");
    topList = std::move(top);
    nearList = std::move(near);
  }

 private:
  static std::vector<Row> read(const Json& data, const char* list) {
    if (!data.has(list)) throw JsonError(std::string("a ranking without ") + list);
    std::vector<Row> rows;
    rows.reserve(data[list].size());
    for (const Json& row : data[list].items()) rows.emplace_back(row);
    return rows;
  }
};

}  // namespace velmora
