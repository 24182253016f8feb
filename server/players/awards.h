#pragma once
#include <array>

#include "server/world.h"

namespace velmora::server {

// What a profile shows, by the ids of the catalogue that clients come with.
enum class Award {
  WeekGold = 1,
  WeekSilver = 2,
  WeekBronze = 3,
  PerfectGame = 4,
  TournamentGold = 5,  // silver and bronze follow
  ClanVictory = 8,
  QuestionMaker = 9
};

// Coins for the best three of a week. Equal players share a place, and each gets all that it brings.
inline constexpr std::array kWeeklyPrizes{500, 300, 200};

// Pays the winners of a week that has ended so many weeks ago, however often it is called.
void payWeek(World& world, int ago);

Json awards(World& world, const Player& player);  // rows of "id", "has_counter" and "number"

}  // namespace velmora::server
