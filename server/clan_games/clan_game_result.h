#pragma once
#include "server/rewards.h"

// What games between clans bring: points and figures to the clans, coins and experience to those who played.
namespace velmora::server {

constexpr int kPerfectClanGame = kClanGameRounds * kClanRoundQuestions;
constexpr int kWonClanCoins = 100, kTiedClanCoins = 50, kLostClanCoins = 10;

Outcome outcomeOf(const ClanGame& game, int side);  // two perfect games are both won
void finish(World& world, ClanGame& game);
// Pays what a game has brought the player, whatever clan they are in by now, once. Returns what the client is
// told about it.
Json claimReward(World& world, Player& player, int64_t game);

void countGame(World& world, Clan& clan, Outcome outcome, int correct);
// Right answers in the clan's games: of all together and of the best one.
struct ClanAnswers {
  int total = 0, most = 0;
};
ClanAnswers answersThisWeek(World& world, const Clan& clan);
int mostAnswers(World& world, const Clan& clan);                    // in one game, ever
void noteMostAnswers(World& world, const Clan& clan, int correct);  // before there was anybody to see it

}  // namespace velmora::server
