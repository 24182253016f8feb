#pragma once
#include "features/tournament/tournament_game_model.h"

// What analytics hear of games in tournaments.
namespace velmora::TournamentEvents {

// `playersBefore`: those who were through when this game began, `secondsBefore`: how long the tournament had
// lasted by then.
void Submitted(const TournamentGameModel& game, int playersBefore, int64_t secondsBefore);

}  // namespace velmora::TournamentEvents
