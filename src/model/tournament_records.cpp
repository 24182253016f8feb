/*
 * Builds tournament records from the server's JSON and finds who leads. A cell's constructor hands
 * its list to players(), which makes one Player per item and with it a PlayerContent; leader()
 * later compares these by standing().
 */
#include "model/tournament_records.h"

#include <algorithm>
#include <limits>

namespace velmora {

namespace tournament {

PlayerContent::PlayerContent(const Json& json)
    : id(json["id"].toInt64(0)), name(json["name"].toText("")), profile(json) {
  avatar.ParseAvatarData(json["avatar"]);
}

Player::Player(const Json& json)
    : player(json["player"]),
      score(json["score"].toInt(0)),
      turn_played(json["turn_played"].toBool(false)),
      total_answer_time(json["total_answer_time"].toInt(0)),
      gave_up(json["gave_up"].toBool(false)) {}

std::pair<int, int> Player::standing() const {
  constexpr int kLast = std::numeric_limits<int>::max();
  // With score 7, 40 seconds give {-7, 40}. With no time used the second number is 2147483646, or
  // 2147483647 after giving up, so both rank behind equal scores with a time. A score below 0
  // counts as 0.
  return {-std::max(score, 0), total_answer_time > 0 ? total_answer_time : kLast - !gave_up};
}

std::vector<Player> players(const Json& json) {
  std::vector<Player> list;
  for (const auto& player : json.items()) list.emplace_back(player);
  return list;
}

}  // namespace tournament

TournamentGameCellData::TournamentGameCellData(const Json& json)
    : id(json["id"].toInt64(0)),
      status(json["status"].toText("")),
      joined(json["joined"].toInt(0)),
      size(json["size"].toInt(0)),
      remaining_time(json["remaining_time"].toInt64(0)),
      my_score(json["my_score"].toInt(0)),
      my_turn_played(json["my_turn_played"].toBool(false)),
      my_gave_up(json["my_gave_up"].toBool(false)),
      players(tournament::players(json["players"])) {}

tournament::Player TournamentGameCellData::leader() const {
  // Of players with equal standings the first in the list wins.
  const auto first = std::ranges::min_element(players, {}, &tournament::Player::standing);
  return first == players.end() ? tournament::Player() : *first;
}

}  // namespace velmora
