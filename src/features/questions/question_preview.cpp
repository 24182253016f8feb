/*
 * Fills a popup with a finished question, marks the right answer, hangs name labels on the picked
 * ones and offers to report or share it. One of the setups has to run first: each goes through the
 * same fill and leaves a copy of the question behind, which the actions read later. A non-empty
 * tournament id next to that copy is what tells a tournament question from one of a match in the
 * log, and it decides which id is logged. Reporting closes the popup first, then asks for a
 * reason, and sends from copies once the player has confirmed.
 */
#include "features/questions/question_preview.h"

#include "analytics/analytics_manager.h"
#include "core/files.h"
#include "core/localization.h"
#include "engine/preferences.h"
#include "features/questions/question_preview_slider.h"
#include "features/questions/report_reasons.h"
#include "model/games/current_game_holder.h"
#include "model/local_player.h"
#include "storage/category_table.h"
#include "ui/animation_lib.h"
#include "ui/invitation.h"
#include "ui/popup_view.h"
#include "ui/scene_navigator.h"
#include "ui/screenshot.h"
#include "ui/ui_animations.h"
#include "ui/waiting.h"

namespace velmora {
namespace {

const Registered<PreviewPopupView> type("PreviewPopupView");

constexpr float kScreenshotDelay = 0.1f, kPulse = 0.1f;

std::string categoryTitle(int id) {
  // Category 0 gives no title at all, while an id the table doesn't know falls back to the text
  // for all categories.
  if (id == 0) return "";
  const auto category = CategoryTable().GetDataById(id);
  return category ? category->title : Localization::GetText("All_Cats");
}

// `scene` is the key of the last entry, not its value: a report logs "ReportScene" as
// "PVPMainPage" for a match question and as "TournamentMainPage" for a tournament one.
void log(const char* event, const RoundQuestion& question, const std::string& tournamentQuestion,
         const char* scene, std::optional<int> reason = {}) {
  const auto& me = LocalPlayer::GetInstance();
  const bool isOfMatch = tournamentQuestion.empty();
  Form form{{"PlayerID", me.id},
            {"PlayerLvl", me.level},
            {"PlayerCurrentCoin", me.coin->amount},
            {"QuestionID", isOfMatch ? std::to_string(question.id) : tournamentQuestion}};
  if (reason) form.add("ReportReason", *reason);
  AnalyticsManager::LogParamedEvent(event, form.add(scene, isOfMatch ? "PVPMainPage" : "TournamentMainPage"));
}

// The preview is closed by then.
void report(const RoundQuestion& question, const std::string& tournamentQuestion, int position) {
  const Waiting wait;
  auto reported = [=](const Json&, int reason) {
    log("ReportQuestion", question, tournamentQuestion, "ReportScene", reason);
    tell("Report", Localization::GetText("question_reported"));
  };
  question.ReportQuestion(position, tournamentQuestion, wait.then(reported), wait.failed());
}

}  // namespace

void PreviewPopupView::Setup(const RoundQuestion& question, bool showMarks, const std::string& opponentName,
                             bool showActions) {
  question_ = question;
  // Choices are counted from 1 here and boxes from 0, so right answer 3 marks box 2. Without
  // marks, -1 matches no box.
  FillQuestion(question, showMarks ? question.correctAnswer - 1 : -1);
  if (showMarks) {
    AttachUsernameLabel(*ownUsername, *ownUsernameText, LocalPlayer::GetInstance().username,
                        question.myAnswer.choice - 1);
    if (question.opponentAnswer)
      AttachUsernameLabel(*opponentUsername, *opponentUsernameText, opponentName,
                          question.opponentAnswer->choice - 1);
  }
  reportButton->setActive(showActions);
  shareButton->setActive(showActions);
}

void PreviewPopupView::Setup(const AbstractQuestion& question, const Answer* otherAnswer,
                             const Answer* ownAnswer, const AbstractPlayer* otherPlayer,
                             const AbstractPlayer& ownPlayer, int choiceOffset) {
  question_ = RoundQuestion();
  // Copies just the part that both kinds of question share, onto a fresh RoundQuestion, so that no
  // match data of an earlier question stays in what is reported.
  static_cast<AbstractQuestion&>(question_) = question;
  FillQuestion(question, question.correctAnswer - choiceOffset);
  if (ownAnswer)
    AttachUsernameLabel(*ownUsername, *ownUsernameText, ownPlayer.username, ownAnswer->choice - choiceOffset);
  if (otherAnswer)
    AttachUsernameLabel(*opponentUsername, *opponentUsernameText, otherPlayer ? otherPlayer->username : "",
                        otherAnswer->choice - choiceOffset);
}

void PreviewPopupView::SetupTournamentQuestionView(const tournament::Question& question) {
  RoundQuestion shown;
  shown.question = question.question;
  shown.answers = question.choices;
  shown.categoryId = question.category_id;
  shown.correctAnswer = question.answer;
  shown.createdBy = question.created_by;
  // A choice of 0, for no answer, becomes -1 with the offset of 1 and gets no label. `shown` can
  // live on the stack, since the setup uses the pointer just while it runs.
  shown.myAnswer.choice = question.userAnswerIndex;
  Setup(shown, nullptr, &shown.myAnswer, nullptr, LocalPlayer::GetInstance(), 1);
  tournamentQuestionId_ = question.id_enc;
}

void PreviewPopupView::FillQuestion(const AbstractQuestion& question, int rightAnswer) {
  questionCard->Setup(question, categoryTitle(question.categoryId));
  for (int i = 0; i < static_cast<int>(answers.size()); ++i) {
    const auto index = static_cast<size_t>(i);
    // A question with fewer answers than there are boxes leaves the remaining boxes with an empty
    // text.
    answers[index]->Setup(i, index < question.answers.size() ? question.answers[index] : "", {});
    answers[index]->SetInteractable(false);
    if (i == rightAnswer) answers[index]->ChangeChoiceColor(correctAnswerColor);
  }
  UiAnimations::ShowAnswerBoxes(*leftAnswerBoxesCanvasGroup, *leftAnswerBoxesContainer,
                                *rightAnswerBoxesContainer, *rightAnswerBoxesCanvasGroup);
}

void PreviewPopupView::AttachUsernameLabel(Node& label, Label& text, const std::string& name, int answer) {
  // A negative answer wraps round to a huge index, so this one check turns away both -1 and
  // numbers past the last box, and the label stays as it was.
  const auto index = static_cast<size_t>(answer);
  if (index >= answers.size()) return;
  text.setText(name);
  label.setParent(answers[index]->node());
  label.setActive(true);
  AnimationLib::PulseAnimation(label, kPulse);
}

void PreviewPopupView::ClosePopup(Action then) {
  // Runs when the animation is over: first this popup leaves the navigator, then `then` goes on,
  // so a popup opened there comes after the closing.
  const Action left{this, [then = then.pinned()](PreviewPopupView& popup) {
                      SceneNavigator::BackFrom(popup);
                      then();
                    }};
  if (const auto* slider = node().inParents<QuestionPreviewPopupSlider>())
    UiAnimations::AnimateScreenYPosOutOfScreen(slider->sliderContainer->node(), -1, left);
  else
    UiAnimations::ClosePopupYoyoAnimation(*popupBox, -1, left);
}

// ---- Report

void PreviewPopupView::ShowReasonPopup() { ClosePopup({this, &PreviewPopupView::askForReason}); }

void PreviewPopupView::askForReason() {
  Preferences::setInt("SelectedCategory", question_.categoryId);
  QuestionReport::Ask(question_.categoryId, [question = question_, id = tournamentQuestionId_](int position) {
    report(question, id, position);
  });
}

// ---- Share

void PreviewPopupView::OnClickShareButton() {
  log("ShareQuestion", question_, tournamentQuestionId_, "ShareScene");
  const auto& match = CurrentGameHolder::Game;
  // With no GameTag and a match whose id is 31, the picture is called
  // "GameScreenShotsPVPGameID[31].png"; without a match the question's own id stands in the
  // brackets. Pictures with the same tag share one path.
  const std::string tag =
      GameTag.empty() ? "PVPGameID[" + std::to_string(match ? match->id : question_.id) + "]" : GameTag;
  const std::string path = Files::dataFolder() + "/GameScreenShots" + tag + ".png";
  Screenshot::CaptureScreenshot(*this, kScreenshotDelay, path, [path] { Invitation::ShareScreenshot(path); });
}

void PreviewPopupView::describe(Describe& t) {
  using P = PreviewPopupView;
  t.members<&P::popupBox, &P::questionCard, &P::answers, &P::leftAnswerBoxesContainer,
            &P::rightAnswerBoxesContainer, &P::leftAnswerBoxesCanvasGroup, &P::rightAnswerBoxesCanvasGroup,
            &P::ownUsername, &P::ownUsernameText, &P::opponentUsername, &P::opponentUsernameText,
            &P::reportButton, &P::shareButton, &P::correctAnswerColor>()
      .handlers<&P::ConfirmBtn_OnClick, &P::ShowReasonPopup, &P::OnClickShareButton>();
}

}  // namespace velmora
