#pragma once
#include <optional>

#include "features/tournament/tournament_question.h"
#include "storage/game_file.h"

namespace velmora::tournament {

// The signed-in player's game in a tournament, as of its last step: from here it goes on after the program
// has ended, or is sent when the server can be reached again.
class TournamentGameFile {
 public:
  explicit TournamentGameFile(int64_t tournamentId);

  // None when there is none that can be read, or nothing in it to play.
  std::optional<QuestionSet> Load();
  void Save(const QuestionSet& game) { file_.Save(game.ToJson()); }
  void Delete() { file_.Delete(); }

 private:
  GameFile file_;
};

}  // namespace velmora::tournament
