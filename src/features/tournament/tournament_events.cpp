/*
 * Turns a finished game into two analytics events, one with the details of the round and one that
 * only counts it. The model calls it once the server has taken the game.
 */
#include "features/tournament/tournament_events.h"

#include "analytics/analytics_manager.h"
#include "model/local_player.h"

namespace velmora::TournamentEvents {

using tournament::TournamentQuestionStatus;

namespace {

// Anything but TRUE and WRONG is reported as not chosen.
const char* nameOf(TournamentQuestionStatus status) {
  if (status == TournamentQuestionStatus::TRUE) return "TRUE";
  return status == TournamentQuestionStatus::WRONG ? "WRONG" : "NOT_CHOOSED";
}

}  // namespace

// The game must have at least one question, since the last one is read without a check. Statuses
// are joined in the order of the questions, as in "TRUE-WRONG-NOT_CHOOSED", and the ids go out as
// one JSON text.
void Submitted(const TournamentGameModel& game, int playersBefore, int64_t secondsBefore) {
  std::string statuses;
  Json ids = Json::array();
  for (const auto& question : game.questions()) {
    if (!statuses.empty()) statuses += '-';
    statuses += nameOf(question.status);
    ids.add(question.id_enc);
  }
  AnalyticsManager::LogParamedEvent("TournamentRoundSubmit",
                                    {{"UserID", LocalPlayer::GetInstance().id},
                                     {"GameID", game.TouranmentId()},
                                     {"Score", game.CorrectAnswersCount()},
                                     {"Time", game.TotalTimerTime() - game.questions().back().time},
                                     {"RoundCount", playersBefore},
                                     {"TimeSinceStart", secondsBefore},
                                     {"AnswerStatus", statuses},
                                     {"QuestionIDs", ids.dump()}});
  AnalyticsManager::LogEvent("TournamentSubmit");
}

}  // namespace velmora::TournamentEvents
