#pragma once
#include "server/world.h"

// What games bring: coins, experience, levels, score and rank.
namespace velmora::server {

enum class Outcome { Won, Tied, Lost, GaveUp };

constexpr int kWonCoins = 20, kTiedCoins = 10, kLostCoins = 5;

int maxXp(int level);  // the experience that ends a level
int rank(World& world, const Player& player);

// Coins and experience, whatever they are for, and the levels that come of them. Returns what a client is
// told about it, in a reply or an event: the new totals and, when it came to that, the new level.
Json gain(Player& player, int coins, int xp);
void addPoints(World& world, Player& player,
               int points);  // to the score of all time, of the week and of the day

// What the client is told about a game that has ended: the player's totals.
Json totals(World& world, const Player& player);
// Gives the player what a finished game with so many right answers brings. Returns what the client is told
// about it.
Json reward(World& world, Player& player, Outcome outcome, int correct);

// Many games at once, for players whose single games nobody watches.
struct Results {
  int won = 0, tied = 0, lost = 0;
  int correct = 0, perfect = 0;
};
int rewardAll(Player& player, const Results& results);  // returns the points, which are on no board yet

void pay(Player& player, int coins);  // throws a Refusal when there are too few
// For what a watched advert pays for, with the check value that the client sends along.
void acceptAdvert(const Player& player, const Json& key);
void takeCoins(Player& player, int coins);  // takes what is there when it isn't enough

void growHearts(Player& player);  // those that have come back since the last time
void needHeart(Player& player);   // throws a Refusal when there is none
void payHeart(Player& player);    // the same
void takeHeart(Player& player);   // if there is one

}  // namespace velmora::server
