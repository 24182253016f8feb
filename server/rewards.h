#pragma once
#include "server/world.h"

// What games bring: coins, experience, levels, score and rank.
namespace velmora::server {

enum class Outcome { Won, Tied, Lost, GaveUp };

constexpr int kWonCoins = 20, kTiedCoins = 10, kLostCoins = 5;

int maxXp(int level);  // the experience that ends a level
int rank(World& world, const Player& player);
int weeklyScore(const Player& player);
int weeklyRank(World& world, const Player& player);

// Gives the player what a finished game with so many right answers brings. Returns what the client is told
// about it: the new totals and, when it came to that, the new level.
Json reward(World& world, Player& player, Outcome outcome, int correct);

// Takes what is there when it isn't enough.
void takeCoins(Player& player, int amount);

}  // namespace velmora::server
