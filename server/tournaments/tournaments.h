#pragma once
#include "server/world.h"

// The rules of tournaments, the same for people and for the server's own players.
namespace velmora::server {

// Whoever comes while another one waits takes a seat there, and the server's own take what is left within a
// minute.
Tournament& attend(World& world, Player& player);
// Counts a player's game: a choice for each question, 0 where there is none.
void play(World& world, Tournament& tournament, Seat& seat, const std::vector<int>& choices, int seconds);
void giveUp(World& world, Tournament& tournament, Seat& seat);

// Gives a player what a place brings, counted from 0. Whoever hasn't played wins nothing, and may lose
// trophies. Returns what the client is told about it.
Json payPlace(Player& player, size_t place, bool played = true);

// Sets anew when the server's own come and play.
void schedule(World& world, Tournament& tournament);
void fill(World& world, Tournament& tournament);  // takes all free seats now
void goOn(World& world, Tournament& tournament);  // does what is due

// Entries that a player may still pay for by watching a video.
struct VideoEntries {
  int left = 0;
  int64_t nextAt = 0;  // Unix seconds; 0 while some are left
};
VideoEntries videoEntries(const Player& player);
void useVideoEntry(Player& player);  // throws a Refusal when none is left

// The player's list, the latest first: those that run, and some of those that have ended since it was
// cleared.
std::vector<int64_t> tournamentsOf(World& world, const Player& player, int ended = 3);
void clearEndedTournaments(World& world, const Player& player);

}  // namespace velmora::server
