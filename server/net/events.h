#pragma once
#include <cstdint>
#include <string>

#include "server/edition.h"

// What goes over the real-time channel, and where.
namespace velmora::server {

// With the clients' numbers. Players publish only the two messages; all others come from the server.
enum class Event {
  NewGameRequest = 0,
  GameAccepted = 1,
  GameExpired = 2,
  OpponentFinishFirst = 3,
  OpponentFinishSecond = 4,
  OpponentGiveUp = 5,
  OpponentRejectGame = 6,
  FriendRequest = 8,
  GameFinished = 9,
  OpponentFound = 10,
  Marketing = 11,
  TournamentNewAttendance = 13,
  TournamentStarted = 14,
  TournamentNewResult = 15,
  TournamentFinished = 16,
  TournamentGaveUp = 17,
  PendingJoinRequest = 18,
  ClanUserAccepted = 19,
  ClanUserRejected = 20,
  ClanKick = 21,
  ClanLeave = 22,
  ClanUserPromote = 23,
  ClanUserDemote = 24,
  ClanUserDonate = 25,
  AcceptedToClan = 26,
  ClanGameFound = 27,
  ClanGamePlayerBusy = 28,
  ClanGameOpponentBusy = 30,
  ClanGamePlayerPlayed = 31,
  ClanGameFinished = 33,
  PlayerClanKicked = 34,
  ClanGameStarted = 35,
  PlayerClanReward = 36,
  PlayerClanGotInvited = 37,
  ClanGameOpponentPlayed = 54,  // with the answers enciphered
  NewMessage = 101,
  ClanMessage = 103,
  ClanEdited = 201,
};

// Players of each edition hear on topics of their own, which begin with this.
inline constexpr Phrase kRegions{"/international/mena", "", "/international"};

inline std::string topicOf(Edition edition, const char* kind, int64_t id) {  // of a "player" or a "clan"
  return std::string(kRegions.in(edition)) + "/" + kind + "/" + std::to_string(id);
}

}  // namespace velmora::server
