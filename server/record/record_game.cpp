/*
 * Derives a record game's zone from its score alone, by walking the zones from the first; hint
 * prices and the cost of the second chance then rise with the zone's number.
 */
#include "server/record/record_game.h"

#include <algorithm>
#include <array>

namespace velmora::server {

RecordZone zoneAt(int score) {
  constexpr std::array kFirst{RecordZone{.end = 5, .seconds = 20, .reward = 10, .difficulty = 1},
                              RecordZone{.end = 12, .seconds = 18, .reward = 15, .difficulty = 2},
                              RecordZone{.end = 20, .seconds = 16, .reward = 20, .difficulty = 2},
                              RecordZone{.end = 30, .seconds = 14, .reward = 30, .difficulty = 3}};
  constexpr int kLength = 10, kSeconds = 12, kReward = 40;  // of all later ones
  RecordZone zone{.number = 0, .seconds = kSeconds, .reward = kReward, .difficulty = 3};
  // The starting end of 0 lets score 0 enter, so numbers begin at 1. Ends are exclusive: 5 is
  // already in zone 2, and 34 lands in zone 5, from 30 to 40.
  while (score >= zone.end) {
    const auto passed = static_cast<size_t>(zone.number);
    const int begin = zone.end;
    if (passed < kFirst.size())
      zone = kFirst[passed];
    else
      zone = {.end = begin + kLength, .seconds = kSeconds, .reward = kReward, .difficulty = 3};
    zone.begin = begin;
    zone.number = static_cast<int>(passed) + 1;
  }
  return zone;
}

int RecordZone::priceOf(const RecordHint& hint) const {
  constexpr int kRise = 5, kLastRise = 9;
  // SKIP costs 40 in zone 1, 50 in zone 3 and stays at 80 from zone 9.
  return hint.price + kRise * (std::min(number, kLastRise) - 1);
}

int survivalCost(const RecordGame& game) { return 50 * zoneAt(game.score).number; }

}  // namespace velmora::server
