#pragma once
#include <string>

#include "config/players_own.h"

// What the tab bar tells about the player's clan. Each load of the player sets it.
namespace velmora::ClanBadges {

inline PlayersOwn<bool> CanPlayClanGame;
inline PlayersOwn<int> ClanMessageCount;  // not seen yet, events included

// And what the clan's main page has yet to tell: who else has started its game.
inline PlayersOwn<std::string> GameStarter;

}  // namespace velmora::ClanBadges
