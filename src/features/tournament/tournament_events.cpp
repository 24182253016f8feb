#include "features/tournament/tournament_events.h"

#include "analytics/analytics_manager.h"
#include "features/questions/choices.h"
#include "model/local_player.h"

namespace velmora::TournamentEvents {

using tournament::TournamentQuestionStatus;

namespace {

Form aboutQuestion(const char* player, const tournament::Question& question) {
  const auto& me = LocalPlayer::GetInstance();
  return {{player, me.id},
          {"PlayerLvl", me.level},
          {"PlayerCurrentCoin", me.coin->amount},
          {"QuestionID", question.id_enc}};
}

const char* pick(TournamentQuestionStatus status, const char* right, const char* wrong, const char* none) {
  if (status == TournamentQuestionStatus::TRUE) return right;
  return status == TournamentQuestionStatus::WRONG ? wrong : none;
}

}  // namespace

void HintUsed(const TournamentGameModel& game, const tournament::Question& question) {
  const auto hint = static_cast<size_t>(question.hint);
  AnalyticsManager::LogParamedEvent(
      "AllHints", {{"PlayerId", LocalPlayer::GetInstance().id},
                   {"GameID", game.TouranmentId()},
                   {"hintType", enumNames<HintType>[hint]},
                   {"CurrencyType", "Coin"},
                   {"HintCost", game.HintCost(question.hint)},
                   {"GameMode", "Tournament"},
                   {"QuestionID", question.id_enc},
                   {"AnswerResults", pick(question.status, "correctAnswer", "wrongAnswer", "unanswered")}});
}

void QuestionReported(const tournament::Question& question) {
  AnalyticsManager::LogParamedEvent("ReportQuestion", aboutQuestion("PlayerID", question)
                                                          .add("ReportReason", question.reasonId)
                                                          .add("ReportScene", "Tournament"));
}

void QuestionShared(const tournament::Question& question) {
  AnalyticsManager::LogParamedEvent("ShareQuestion",
                                    aboutQuestion("PlayerId", question).add("ShareScene", "Tournament"));
}

void Submitted(const TournamentGameModel& game, int playersBefore, int64_t secondsBefore) {
  std::string statuses;
  Json ids = Json::array();
  for (const auto& question : game.questions()) {
    if (!statuses.empty()) statuses += '-';
    statuses += pick(question.status, "TRUE", "WRONG", "NOT_CHOOSED");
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
