// Between two questions: what the player thinks of the last one, a report, and its picture for others.
#include "analytics/analytics_manager.h"
#include "features/match/round_screen.h"
#include "model/local_player.h"

namespace velmora {

void RoundController::SetRate(bool liked) {
  // A like is stored as 1 and a dislike as -1; calling again replaces the earlier rating.
  question().myAnswer.rate = liked ? 1 : -1;
  round().SaveRoundState(RoundModel::Choices{});
}

void RoundController::reportQuestion(int position) {
  // The position in the list is translated once, so the saved reason and the reported one are the
  // same.
  const int reason = question().reasonId = reportReasonAt(position);
  round().SaveRoundState(RoundModel::Choices{});
  // Reads question(), so it has to come before ShowNextQuestion moves on.
  reportQuestionEvent("ReportQuestion", "ReportScene", reason);
  ShowNextQuestion();
}

void RoundController::reportQuestionEvent(const char* event, const char* scene,
                                          std::optional<int> reason) const {
  const auto& me = LocalPlayer::GetInstance();
  // The key's spelling depends on the reason: "PlayerID" for a report, "PlayerId" without one. The
  // scene serves as a key too, so a report ends with "ReportScene" set to "PVP".
  Form form{{reason ? "PlayerID" : "PlayerId", me.id},
            {"PlayerLvl", me.level},
            {"PlayerCurrentCoin", me.coin->amount},
            {"QuestionID", question().id}};
  if (reason) form.add("ReportReason", *reason);
  AnalyticsManager::LogParamedEvent(event, form.add(scene, "PVP"));
}

void RoundController::ShareScreenShot() {
  // Before the answer there is nothing to share, and the tap is ignored.
  if (phase_ != Phase::Answered) return;
  // Both events are logged by the action given to the panel, not by the tap itself.
  choicesPanel->ShareScreenShot({&timeOverScript->node()}, {this, [](RoundController& screen) {
                                                              screen.reportQuestionEvent("ShareQuestion",
                                                                                         "ShareScene");
                                                              AnalyticsManager::LogMilestone("PressShare");
                                                            }});
}

}  // namespace velmora
