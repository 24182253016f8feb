#pragma once
#include "server/world.h"

// The rules of games between clans, the same for people and for the server's own players.
namespace velmora::server {

// Why the clan can't begin one, or the player a round of the one that their clan plays; none when they can.
const Phrase* whyNoGame(World& world, const Clan& clan);
const Phrase* whyNoRound(World& world, const Player& player);

// Takes what a game costs from the clan and looks for another one: whose leaders do the same, or else one of
// the server's own within a minute.
void seekGame(World& world, const Player& leader);
void planSearch(World& world, const Clan& clan);   // sets anew when one of the server's own is found
void findOpponent(World& world, Clan& clan);       // that one, now
ClanGame* gameOfClan(World& world, int64_t clan);  // that it plays now; none when it doesn't
std::vector<int64_t> gamesOf(World& world, const Clan& clan);  // its latest, the newest first

// Gives the player a free round of the game, with its questions. Whoever has begun it already goes on.
void beginRound(World& world, ClanGame& game, ClanRound& round, Player& player);
// The same without asking whether they may.
void takeRound(World& world, ClanGame& game, ClanRound& round, Player& player);
// Counts it: a choice for each question, 0 where there is none.
void playRound(World& world, ClanGame& game, ClanRound& round, size_t side, const std::vector<int>& choices);

void planNext(World& world, const ClanGame& game);
void goOn(World& world, ClanGame& game);  // does what is due

}  // namespace velmora::server
