/*
 * Stores a game's questions under the tournament's id, as in TournamentGames/42.bin, and treats a
 * file without questions as if there were none.
 */
#include "features/tournament/tournament_game_file.h"

#include "model/local_player.h"

namespace velmora::tournament {

TournamentGameFile::TournamentGameFile(int64_t tournamentId)
    : file_("TournamentGames/" + std::to_string(tournamentId) + ".bin", LocalPlayer::GetInstance().id) {}

std::optional<QuestionSet> TournamentGameFile::Load() {
  const auto json = file_.Load();
  if (!json) return {};
  QuestionSet game(*json);
  if (game.questions.empty()) return {};
  return game;
}

}  // namespace velmora::tournament
