#pragma once
#include "model/tournament_records.h"

namespace velmora {

namespace tournament {

// A tournament with its players. Times are the server's.
struct Tournament {
  int64_t id = 0;
  std::string status;
  int time = 0;                // seconds for all questions together
  int64_t remaining_time = 0;  // when the current phase ends
  bool my_turn_played = false, my_gave_up = false;
  int my_score = 0;
  int joined = 0, size = 0;
  std::vector<Player> players;
  int64_t created_at = 0;

  Tournament() = default;
  explicit Tournament(const Json& json);
};

}  // namespace tournament

struct TournamentData {
  tournament::Tournament tournament;
  int new_hearts = 0;
  int64_t last_heart_revived_at = 0;
  int remaining_advertise_times = 0;  // entries that an advert still pays for
  int64_t next_advertise_at = 0;

  TournamentData() = default;
  explicit TournamentData(const Json& json);
};

// The reply to a request for one tournament.
struct TournamentResponse {
  TournamentData data;

  TournamentResponse() = default;
  explicit TournamentResponse(const Json& reply) : data(reply["data"]) {}
};

}  // namespace velmora
