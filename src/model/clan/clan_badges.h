#pragma once

// What the tab bar tells about the player's clan. Each load of the player sets it.
namespace velmora::ClanBadges {

inline bool CanPlayClanGame = false;
inline int ClanMessageCount = 0;  // not seen yet, events included

}  // namespace velmora::ClanBadges
