#pragma once
#include "server/world.h"

namespace velmora::server {

// Scores that begin anew with each day and each week, by UTC. Those of earlier ones stay, so that their
// winners can be told and paid. What a player has in all is a field of the player.
enum class Period { Day, Week };  // stored

// Each kind of score has a board for each edition, since only players of one edition are compared.
inline std::string pointsBoard(Edition edition) { return std::string("points/") + nameOf(edition); }

void addScore(World& world, const std::string& board, int64_t who, int points);

// `ago` is 0 for the running period, 1 for the last one.
int scoreIn(World& world, const std::string& board, Period period, int64_t who, int ago = 0);
int rankIn(World& world, const std::string& board, Period period, int64_t who, int ago = 0);
// Rows of "id" and "score", the best first.
std::vector<Json> leaders(World& world, const std::string& board, Period period, int count, int ago = 0);

}  // namespace velmora::server
