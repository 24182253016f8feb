#pragma once
#include <algorithm>
#include <array>
#include <string>
#include <string_view>

// What client and game server must agree on about clans.
namespace velmora {

constexpr int kLongestClanName = 16, kLongestClanDescription = 150;  // in UTF-16 units, as fields count them
constexpr int kHighestClanLevel = 300;                               // that a clan may ask of new members
constexpr int kNoClanMember = 404;  // code of a refusal: somebody has removed the player meanwhile

// Where a player has found the clan that they ask to join. On the wire it is a name.
enum class JoinRequestSource : int { NORMAL, ADVERTISE, SEARCH, INVITATION };
constexpr std::array<std::string_view, 4> kJoinRequestSources{"NORMAL", "ADVERTISE", "SEARCH", "INVITATION"};

inline std::string nameOf(JoinRequestSource source) {
  return std::string(kJoinRequestSources.at(static_cast<size_t>(source)));
}
inline JoinRequestSource joinRequestSource(std::string_view name) {  // NORMAL for an unknown one
  const auto found = std::ranges::find(kJoinRequestSources, name);
  return found == kJoinRequestSources.end()
             ? JoinRequestSource::NORMAL
             : static_cast<JoinRequestSource>(found - kJoinRequestSources.begin());
}

}  // namespace velmora
