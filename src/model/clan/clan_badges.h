#pragma once
#include "config/players_own.h"

// What the tab bar tells about the player's clan. Each load of the player sets it.
namespace velmora::ClanBadges {

inline PlayersOwn<bool> CanPlayClanGame;
inline PlayersOwn<int> ClanMessageCount;  // not seen yet, events included

}  // namespace velmora::ClanBadges
