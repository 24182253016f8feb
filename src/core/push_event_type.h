#pragma once
#include <optional>
#include <string>

#include "core/json.h"

namespace velmora {

// What can happen on the real-time channel: name, number on the wire, and whether it is held until a screen
// listens. Names are spelled as the server spells them. The last one comes from this device: from here on all
// events arrive, and what was sent before is lost.
#define VELMORA_PUSH_EVENTS(EVENT)                     \
  EVENT(NEW_GAME_REQUEST, 0, true)                     \
  EVENT(GAME_ACCEPTED, 1, true)                        \
  EVENT(GAME_EXPIRED, 2, true)                         \
  EVENT(OPPONENT_FINISH_FIRST, 3, true)                \
  EVENT(OPPONENT_FINISH_SECOND, 4, true)               \
  EVENT(OPPONENT_GIVE_UP, 5, true)                     \
  EVENT(OPPONENT_REJECT_GAME, 6, true)                 \
  EVENT(NEW_MESSAGE, 101, true)                        \
  EVENT(CLAN_MESSAGE, 103, true)                       \
  EVENT(NEW_TOURNAMENT_MESSAGE, 105, false)            \
  EVENT(NEW_MESSAGE_OLD, 151, false)                   \
  EVENT(FRIEND_REQUEST, 8, true)                       \
  EVENT(GAME_FINISHED, 9, true)                        \
  EVENT(OPPONENT_FOUND, 10, true)                      \
  EVENT(MARKETING_EVENT, 11, false)                    \
  EVENT(REWARD, 12, false)                             \
  EVENT(TOURNAMENT_NEW_ATTENDANCE, 13, true)           \
  EVENT(TOURNAMENT_STARTED, 14, true)                  \
  EVENT(TOURNAMENT_NEW_RESULT, 15, true)               \
  EVENT(TOURNAMENT_EVENT_FINISHED, 16, true)           \
  EVENT(TOURNAMENT_EVENT_GIVE_UP, 17, true)            \
  EVENT(PENDING_JOIN_REQUEST, 18, true)                \
  EVENT(CLAN_USER_ACCEPTED, 19, true)                  \
  EVENT(CLAN_USER_REJECTED, 20, true)                  \
  EVENT(CLAN_KICK, 21, true)                           \
  EVENT(CLAN_LEAVE, 22, true)                          \
  EVENT(CLAN_USER_PROMOTE, 23, true)                   \
  EVENT(CLAN_USER_DEMOTE, 24, true)                    \
  EVENT(CLAN_USER_DONATE, 25, true)                    \
  EVENT(ACCEPTED_TO_CLAN, 26, true)                    \
  EVENT(Clan_GAME_FOUND, 27, true)                     \
  EVENT(Clan_GAME_PLAYER_BUSY, 28, true)               \
  EVENT(Clan_GAME_OPPONENT_BUSY, 30, true)             \
  EVENT(Clan_GAME_PLAYER_PLAYED, 31, true)             \
  EVENT(Clan_GAME_OPPONENT_PLAYED, 32, true)           \
  EVENT(Clan_GAME_FINISHED, 33, true)                  \
  EVENT(Player_Clan_kicked, 34, false)                 \
  EVENT(Clan_GAME_STARTED, 35, true)                   \
  EVENT(Player_Clan_Reward, 36, true)                  \
  EVENT(PLAYER_CLAN_GOT_INVITED, 37, false)            \
  EVENT(PARTY_NEW_ATTENDANCE, 38, false)               \
  EVENT(PARTY_STARTED, 39, false)                      \
  EVENT(PARTY_NEW_RESULT, 40, false)                   \
  EVENT(PARTY_EVENT_FINISHED, 41, false)               \
  EVENT(PARTY_EVENT_GIVE_UP, 42, false)                \
  EVENT(PARTY_INVITATION, 43, false)                   \
  EVENT(CLAN_PARTY_REQUEST, 44, false)                 \
  EVENT(HQ_Result, 45, false)                          \
  EVENT(HQ_Next_Question, 46, false)                   \
  EVENT(HQ_Maintenance, 47, false)                     \
  EVENT(HQ_WinnerResult, 48, false)                    \
  EVENT(HQ_OnlineUser, 49, false)                      \
  EVENT(HQ_ShowVideo, 50, false)                       \
  EVENT(HQ_HideVideo, 51, false)                       \
  EVENT(HQ_Result_Host, 52, false)                     \
  EVENT(HQ_Next_Question_Host, 53, false)              \
  EVENT(Clan_GAME_OPPONENT_PLAYED_ENCRYPTED, 54, true) \
  EVENT(CHANGE_LEVEL, 200, true)                       \
  EVENT(CLAN_EDITED, 201, true)                        \
  EVENT(TUNED_IN, -1, true)

enum class PushEventType : int {
#define VELMORA_EVENT(name, number, held) name = number,
  VELMORA_PUSH_EVENTS(VELMORA_EVENT)
#undef VELMORA_EVENT
};

// From a number, a number in quotes or an exact name. Any number will do: the server may know more events
// than we do.
std::optional<PushEventType> parsePushEventType(const Json& type);
std::string nameOf(PushEventType type);
bool isHeld(PushEventType type);  // until a screen listens to it

}  // namespace velmora
