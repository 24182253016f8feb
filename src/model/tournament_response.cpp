/*
 * Unpacks the reply for one tournament from the outside in: TournamentResponse passes on "data",
 * TournamentData passes on "tournament" and reads the player's hearts and advert limits beside it,
 * and Tournament builds its players.
 */
#include "model/tournament_response.h"

namespace velmora {

// The qualified tournament::players is needed: inside the constructor, plain players means the
// member.
tournament::Tournament::Tournament(const Json& json)
    : id(json["id"].toInt64(0)),
      status(json["status"].toText("")),
      time(json["time"].toInt(0)),
      remaining_time(json["remaining_time"].toInt64(0)),
      my_turn_played(json["my_turn_played"].toBool(false)),
      my_gave_up(json["my_gave_up"].toBool(false)),
      my_score(json["my_score"].toInt(0)),
      joined(json["joined"].toInt(0)),
      size(json["size"].toInt(0)),
      players(tournament::players(json["players"])),
      created_at(json["created_at"].toInt64(0)) {}

TournamentData::TournamentData(const Json& json)
    : tournament(json["tournament"]),
      new_hearts(json["new_hearts"].toInt(0)),
      last_heart_revived_at(json["last_heart_revived_at"].toInt64(0)),
      remaining_advertise_times(json["remaining_advertise_times"].toInt(0)),
      next_advertise_at(json["next_advertise_at"].toInt64(0)) {}

}  // namespace velmora
