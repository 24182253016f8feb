#pragma once
#include "server/rewards.h"

// The rules of a game between two, the same for people and for the server's own opponents.
namespace velmora::server {

// Joins somebody who is waiting for an opponent, or begins to wait.
Game& startRandomGame(World& world, Player& player);
Game* invitation(World& world, const Player& from, const Player& to);  // not answered yet
Game& invite(World& world, Player& from, Player& to);  // or accepts, when they have asked for the same
void acceptInvitation(World& world, Game& game);
void rejectInvitation(World& world, Game& game);

// The side to move opens a round. Asked again, the round stays the one it is. A refusal when the opponent has
// opened the next one already.
Round& openRound(World& world, Game& game, int side, int category);
// Counts a side's choices. Returns what the client is told beside its coins and experience.
Json playRound(World& world, Game& game, int side, size_t index, const std::array<int, kQuestions>& choices);
void giveUp(World& world, Game& game, int side);
void expire(World& world, Game& game);
Outcome outcomeOf(const Game& game, int side);  // of one that has ended

// Sets the moment at which the server itself has to go on with the game: an opponent's move, or the end of
// the time.
void schedule(World& world, const Game& game);
// Brings in the other side of somebody who waits.
void join(World& world, Game& game, Player& player);
void tellOpponentFound(World& world, const Game& game);

bool playing(World& world, const Player& player, int64_t other);  // an unfinished game with that player
int runningGames(World& world, const Player& player);             // invitations count for whoever sent them
int movesToMake(World& world, const Player& player);              // games that wait for the player

}  // namespace velmora::server
