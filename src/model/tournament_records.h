#pragma once
#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "core/json.h"
#include "model/avatar_model.h"

// What the server tells about tournaments. All of these read a member that is missing as 0, false or empty.
namespace velmora {

namespace tournament {

// Somebody who takes part.
struct PlayerContent {
  int64_t id = 0;
  std::string name;
  AvatarModel avatar;
  Json profile;  // all that the server sent, for the player's popup

  PlayerContent() = default;
  explicit PlayerContent(const Json& json);
};

struct Player {
  PlayerContent player;
  int score = 0;
  bool turn_played = false;
  int total_answer_time = 0;  // seconds
  bool gave_up = false;

  Player() = default;
  explicit Player(const Json& json);
  // The less, the further ahead: right answers count, and of equals the faster is better. Whoever hasn't used
  // any time may still play, unless they have given up.
  std::pair<int, int> standing() const;
};

std::vector<Player> players(const Json& json);

}  // namespace tournament

// A tournament on the main screen's list.
struct TournamentGameCellData {
  int64_t id = 0;
  std::string status;  // one of the states in AppConstants
  int joined = 0, size = 0;
  int64_t remaining_time = 0;  // Unix time at which playing ends
  int my_score = 0;
  bool my_turn_played = false, my_gave_up = false;
  std::vector<tournament::Player> players;  // events leave only the leader

  TournamentGameCellData() = default;
  explicit TournamentGameCellData(const Json& json);
  tournament::Player leader() const;  // an empty one when nobody is known
};

// An event about somebody's part in a tournament.
struct TournamentPlayerEvent {
  tournament::Player player;
  int64_t tournament_id = 0;

  TournamentPlayerEvent() = default;
  explicit TournamentPlayerEvent(const Json& json)
      : player(json["player"]), tournament_id(json["tournament_id"].toInt64(0)) {}
};

}  // namespace velmora
