#pragma once
#include "server/world.h"

namespace velmora::server {

// Scores that begin anew with each day and each week, by UTC. Those of the last ones stay, so that their
// winners can be told and paid. What a player has in all is a field of the player.
enum class Period { Day, Week, Ever };  // stored

// Each kind of score has a board for each edition, since only players of one edition are compared.
inline std::string pointsBoard(Edition edition) { return std::string("points/") + nameOf(edition); }

int64_t number(Period period, int64_t at = now());  // of the one that runs at that moment
int64_t endOf(Period period);                       // when the running one ends, in Unix seconds
int64_t midnight();                                 // when today began
int daysOfThisWeek();                               // that have begun

void addScore(World& world, const std::string& board, int64_t who, int points);
// Many at once, as pairs of a player's id and points, to one period.
void addScores(World& world, const std::string& board, Period period, const std::vector<Json>& pairs,
               int ago = 0);

// `ago` is 0 for the running period, 1 for the last one.
int scoreIn(World& world, const std::string& board, Period period, int64_t who, int ago = 0);
// Of those players who have one.
std::map<int64_t, int> scoresIn(World& world, const std::string& board, Period period, const Json& ids);
int rankIn(World& world, const std::string& board, Period period, int64_t who, int ago = 0);
// Rows of "id" and "score", the best first.
std::vector<Json> leaders(World& world, const std::string& board, Period period, int count, int ago = 0);

}  // namespace velmora::server
