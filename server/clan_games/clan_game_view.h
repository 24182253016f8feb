#pragma once
#include "server/world.h"

// How games between clans look to a client, always from its own clan's side, and what their clans hear.
namespace velmora::server {

Json clanGameView(World& world, const ClanGame& game, int side);
Json clanGames(World& world, const Clan& clan);  // its latest, the newest first

enum class RoundFor {
  List,    // as the game's page lists it: no questions, the opponent's answers enciphered
  Play,    // the same with the questions, enciphered
  Review,  // once it is played: only the questions are enciphered
  Event,   // for the clan that has played it: no questions, all plain
};
Json clanRoundView(World& world, const ClanGame& game, const ClanRound& round, int side, RoundFor use);
Json clanGameWithRounds(World& world, const ClanGame& game, int side);

void tellSearch(World& world, const Clan& clan, const Player& leader);
// Each clan hears an event of its own: first the one on side `ours`, then the other one.
void tellClans(World& world, const ClanGame& game, Event event, Event ofOther, Json data, int ours = 0);
void tellBusy(World& world, const ClanGame& game, const ClanRound& round, const Player& player);
void tellPlayed(World& world, const ClanGame& game, const ClanRound& round, size_t side);

}  // namespace velmora::server
