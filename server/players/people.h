#pragma once
#include "server/world.h"

// The server's own players: people with names, looks, skills and a past of their own, who are in every list
// and go on playing, seen or not.
namespace velmora::server {

void settlePeople(World& world);  // at each start: those who aren't there yet move in
// What they have played among themselves in so many days, today included.
void letPeoplePlay(World& world, int days);

// Right answers in a hundred, of one of them. Everybody knows some categories better than others.
int skillIn(const Player& player, int category);
// What one of them chooses as the answer to a question, the n-th of a game.
int answerOf(const World& world, const Player& player, int category, const Question& question, size_t n);
// How long one of them waits before the next move, who would usually take so many milliseconds.
int pauseOfPeople(const World& world, int usual);

}  // namespace velmora::server
