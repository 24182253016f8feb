#pragma once

// What client and game server must agree on about a player's name and password, in characters.
namespace velmora {

constexpr int kShortestName = 3, kLongestName = 16;
constexpr int kShortestPassword = 6;

}  // namespace velmora
