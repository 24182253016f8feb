// Between two questions: what the player thinks of the last one, a report, and its picture for others.
#include <ctime>

#include "analytics/analytics_manager.h"
#include "config/market_links.h"
#include "core/files.h"
#include "core/localization.h"
#include "core/utils.h"
#include "features/match/round_screen.h"
#include "model/local_player.h"
#include "platform/share_sheet.h"
#include "ui/screenshot.h"

namespace velmora {
namespace {

constexpr float kScreenshotDelay = 0.1f;

std::string screenshotPath() {
  const std::time_t now = Utils::LocalNowSeconds();
  char text[32] = "";
  std::strftime(text, sizeof text, "%d.%m.%Y %H-%M-%S", std::gmtime(&now));
  return Files::dataFolder() + "/velmora " + text + ".png";
}

}  // namespace

void RoundController::SetRate(bool liked) {
  question().myAnswer.rate = liked ? 1 : -1;
  round().SaveRoundState(RoundModel::Choices{});
}

void RoundController::reportQuestion(int position) {
  const int reason = question().reasonId = reportReasonAt(position);
  round().SaveRoundState(RoundModel::Choices{});
  reportQuestionEvent("ReportQuestion", "ReportScene", reason);
  ShowNextQuestion();
}

void RoundController::reportQuestionEvent(const char* event, const char* scene,
                                          std::optional<int> reason) const {
  const auto& me = LocalPlayer::GetInstance();
  Form form{{reason ? "PlayerID" : "PlayerId", me.id},
            {"PlayerLvl", me.level},
            {"PlayerCurrentCoin", me.coin->amount},
            {"QuestionID", question().id}};
  if (reason) form.add("ReportReason", *reason);
  AnalyticsManager::LogParamedEvent(event, form.add(scene, "PVP"));
}

void RoundController::ShareScreenShot() {
  if (phase_ != Phase::Answered) return;
  setScreenshotMode(true);
  const std::string path = screenshotPath();
  Screenshot::CaptureScreenshot(*this, kScreenshotDelay, path,
                                {this, [path](RoundController& screen) { screen.shareScreenshot(path); }});
}

// The question with all four answers in the colours that they have got.
void RoundController::setScreenshotMode(bool on) {
  for (auto& object : inactiveScreenshotObjs) object->setActive(!on);
  choicesPanel->SetActive(on);
  choicesPanel->canvasGroup->setAlpha(on ? 1 : 0);
  if (on) choicesPanel->ReasetView();
}

void RoundController::shareScreenshot(const std::string& file) {
  setScreenshotMode(false);
  ShareSheet::share(Localization::GetText("Share_Question_Message", {{"$$appLink", MarketLinks::ShareLink}}),
                    file);
  reportQuestionEvent("ShareQuestion", "ShareScene");
  AnalyticsManager::LogMilestone("PressShare");
}

}  // namespace velmora
