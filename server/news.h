#pragma once
#include "server/world.h"

// What the game's makers tell everybody. All of it comes round by the calendar, and nothing is stored.
namespace velmora::server {

std::vector<Json> cards(World& world, const Player& player);  // for the inbox: rows as those of untold()
// Both are announced before they begin, and null when there is none.
Json specialEvent(World& world, const Player& player);
Json quizPass(World& world, const Player& player);

}  // namespace velmora::server
