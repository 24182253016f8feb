#pragma once
#include "server/world.h"

// How players, games and questions look to a client.
namespace velmora::server {

// With the player's clan: who has none can be invited to one.
Json playerView(World& world, const Player& player);
Json playerView(const Player& player);  // without, as tournaments show their players

// What is enciphered, as the client deciphers it: in replies questions and the opponent's answers, in events
// only the latter.
enum class Seal { Nothing, Answers, Everything };

Json roundView(World& world, const Game& game, int side, size_t index, Seal seal);
// A game as one side sees it. Lists of games go without rounds.
Json gameView(World& world, const Game& game, int side);
Json gameWithRounds(World& world, const Game& game, int side, Seal seal);
// The members by which every event about a game tells its score.
Json scores(const Game& game, int side);

}  // namespace velmora::server
