/*
 * Leads the player through a cycle: fetch a question, show it, take the answer, take the verdict,
 * send it. After a verdict the old card flies out while the next question is fetched, and
 * whichever ends last brings up the new card. nextQuestion_, cardIsAway_ and request_ record how
 * far the two have come. Leaving the page drops the awaited request, and coming back starts with a
 * new one.
 */
#include "features/factory/question_review.h"

#include "analytics/analytics_manager.h"
#include "core/localization.h"
#include "engine/preferences.h"
#include "engine/scene_file.h"
#include "engine/tween.h"
#include "features/factory/factory_events.h"
#include "features/questions/report_reasons.h"
#include "model/local_player.h"
#include "storage/category_table.h"
#include "ui/popup_view.h"
#include "ui/scene_navigator.h"
#include "ui/theme_colors.h"
#include "ui/ui_animations.h"
#include "ui/waiting.h"

namespace velmora {
namespace {

using Localization::GetText;

const Registered<CheckQuestionController> type("CheckQuestionController");

// Counted from the answer, the verdicts start to fade in at 0.5 and are fully seen at 1. The
// buttons set out at 1 and arrive one after the other, at 1.5, 1.75 and 2.
constexpr float kAnswerSeen = 0.5f, kFade = 0.5f;
constexpr float kVerdictAside = -1300, kVerdictDelay = 1;
constexpr float kVerdictSlides[] = {0.5f, 0.75f, 1};

LocalPlayer& me() { return LocalPlayer::GetInstance(); }

}  // namespace

void CheckQuestionController::Open(Ref<Node> parent, int categoryId, const std::string& sourceState) {
  auto& original = SceneFile::shared("question_review").need<CheckQuestionController>();
  if (auto* page = SceneNavigator::OpenClonedState(original, parent, {.bars = NoBars}))
    page->Setup(categoryId, sourceState);
}

void CheckQuestionController::Setup(int categoryId, const std::string& sourceState) {
  categoryId_ = categoryId;
  sourceState_ = sourceState;
  isSetUp_ = true;
  infoButton->click.add({this, &CheckQuestionController::LogReviewInfoButtonAnalyticsEvent});
  // Called by hand, because a call of enabled() that came before isSetUp_ was set has done
  // nothing.
  enabled();
}

// Also when the player comes back to it: the server gives the same question again until it has a verdict.
void CheckQuestionController::enabled() {
  if (!isSetUp_) return;
  showCoins();
  coverWhileWaiting(true);
  GetQuestion();
}

// Brings the page back to where it stood before its first question. With request_ at 0 a late
// reply is ignored, and with cardIsAway_ true the first reply after a return is shown without
// waiting for a card to leave.
void CheckQuestionController::disabled() {
  request_ = 0;
  coverWhileWaiting(false);
  Tweens::killOn(questionCard->node());
  questionCard->node().setActive(false);
  cardIsAway_ = true;
  answers->SetActive(false);
  verdicts->node().setActive(false);
}

// ---- The next question

void CheckQuestionController::GetQuestion() {
  // Counted across all pages of this class and from 1 up, so 0 stays free for "none". Each
  // callback keeps its own number: if request 4 was dropped and 5 is awaited, the reply to 4 no
  // longer matches.
  static int last = 0;
  const int request = request_ = ++last;
  nextQuestion_.reset();
  FactoryQuestion::FetchQuestion(
      categoryId_,
      {this, [request](auto& page, const Json& reply) { page.OnQuestionFetched(request, reply); }},
      {this, [request](auto& page, const Json& reply) { page.fetchFailed(request, reply); }});
}

// Not once the page was left, also when it is open again.
bool CheckQuestionController::stillWaitsFor(int request) {
  // An outdated reply changes nothing here, so it can't lift the cover that belongs to a newer
  // request.
  if (request != request_) return false;
  request_ = 0;
  coverWhileWaiting(false);
  return true;
}

void CheckQuestionController::OnQuestionFetched(int request, const Json& reply) {
  if (!stillWaitsFor(request)) return;
  nextQuestion_ = FactoryQuestion(reply["data"]["question"]);
  // While the old card is still flying out, the question waits in nextQuestion_ until cardIsAway()
  // takes it up.
  if (cardIsAway_) ShowQuestion();
}

void CheckQuestionController::fetchFailed(int request, const Json& reply) {
  if (!stillWaitsFor(request)) return;
  // Without a question there is nothing to do here, so the popup leads back, unless the page has
  // been left in the meantime.
  const Action leave{this, [](CheckQuestionController& page) {
                       if (page.live()) SceneNavigator::Back();
                     }};
  LinkPopup::Setup(reply, leave, false, false, leave);
}

// The card is gone, and the fetch decides what follows. If the reply was faster, its question is
// shown; if it is still awaited, the cover goes up only now, as the flying card had hidden the
// wait. If neither holds, the fetch has failed and its popup leads on.
void CheckQuestionController::cardIsAway() {
  cardIsAway_ = true;
  if (nextQuestion_)
    ShowQuestion();
  else if (request_)
    coverWhileWaiting(true);
}

void CheckQuestionController::coverWhileWaiting(bool covered) {
  // Passes on changes only. Thus disabled() doesn't switch off a loading cover that this page
  // hasn't put up.
  if (covered != covers_) Loading::SetActive(covered);
  covers_ = covered;
}

// ---- On the card

void CheckQuestionController::ShowQuestion() {
  currentQuestion_ = std::move(nextQuestion_);
  // A moved-from optional still counts as filled. Without the reset, cardIsAway() would take the
  // emptied question for the next one.
  nextQuestion_.reset();
  const auto& question = *currentQuestion_;
  // Takes the category of the question itself, since categoryId_ may be 0 for any. The page for
  // writing questions starts with this one.
  Preferences::setInt("SelectedCategory", question.categoryId);
  const auto category = CategoryTable().GetDataById(question.categoryId);
  questionCard->Setup({.question = question.question,
                       .writer = GetText("Question_Creator", {{"$$username", question.createdBy}}),
                       .category = category ? category->title : "",
                       .picture = question.image ? question.image->imageUrl : ""});
  questionCard->ShowQuestion(false, {});
  cardIsAway_ = false;
  verdicts->node().setActive(false);
  // correctAnswer counts from 1 and the panel from 0: a correctAnswer of 3 is choice 2.
  answers->Setup(question.answers, question.correctAnswer - 1, {this, &CheckQuestionController::CheckAnswer});
  answers->ShowChoicePanel();
  tutorialManager->SelectTutorial({{"18", {}}});
}

// The right choice turns green in any case, a wrong one red as well. With correctAnswer 3, a tap
// on choice 0 colours 0 red and 2 green, and chosenAnswer_ becomes 1, which is sent later with the
// verdict.
void CheckQuestionController::CheckAnswer(int choice) {
  const int right = currentQuestion_->correctAnswer - 1;
  chosenAnswer_ = choice + 1;
  answers->SetChoicesInteractable(false);
  if (choice != right) answers->ChangeColor(choice, ThemeColors::GetRed(1));
  answers->ChangeColor(right, ThemeColors::GetGreen(1));
  answers->HideChoicePanel(kAnswerSeen, {});
  ShowVerdictButtons();
}

void CheckQuestionController::ShowVerdictButtons() {
  rightAnswer->setText(
      currentQuestion_->answers.at(static_cast<size_t>(currentQuestion_->correctAnswer - 1)));
  // The fade-out of the last verdict could still be running, and its end would switch the panel
  // off again.
  Tweens::killOn(*verdicts);
  verdicts->node().setActive(true);
  verdicts->setAlpha(0);
  Tween::fade(*verdicts, 1, kFade).delay(kAnswerSeen);
  const Ref<Button> buttons[] = {correctResponseButton, unknownResponseButton, negativeResponseButton};
  for (size_t i = 0; i < std::size(buttons); ++i) {
    buttons[i]->setInteractable(true);
    Node& button = buttons[i]->node();
    // Only x is moved aside; each button keeps its own height.
    button.setPosition({kVerdictAside, button.position().y});
    Tween::moveX(button, 0, kVerdictSlides[i]).delay(kVerdictDelay);
  }
}

void CheckQuestionController::HideVerdictButtons() {
  // Keeps a second verdict from being given during the fade. ShowVerdictButtons() makes them
  // usable again.
  for (const auto& button : {correctResponseButton, unknownResponseButton, negativeResponseButton})
    button->setInteractable(false);
  Tween::fade(*verdicts, 0, kFade).then({this, [](CheckQuestionController& page) {
                                           page.verdicts->node().setActive(false);
                                         }});
}

// ---- The verdict

void CheckQuestionController::ShowReasonPopup() {
  auto& original = SceneFile::shared("report_reasons").need<ReasonPopupController>();
  // Kept, so that AcceptReason() can close this popup once the player has confirmed.
  reasons_ = SceneNavigator::OpenClonedPopup(original, nullptr);
  if (!reasons_) return;
  reasons_->Setup({this, &CheckQuestionController::AcceptReason}, currentQuestion_->categoryId);
  // Changes the label on this clone only; the shared original keeps its own.
  reasons_->confirmButton->node().inChildren<Label>()->setKey("Reject");
}

// The reasons stay open below: "No" leads back to them.
void CheckQuestionController::AcceptReason(int position, const std::string& title) {
  PopupView::Open({.title = title,
                   .message = GetText("Sure_You_Want_Choose_This_Reason", {{"$$message", title}}),
                   .buttons = {GetText("Yes"), GetText("No")},
                   .actions = {{this, [position](CheckQuestionController& page) {
                                  // The reasons may be gone by now. They are closed before
                                  // sending, as the confirmation only covered them.
                                  if (page.reasons_) SceneNavigator::BackFrom(*page.reasons_);
                                  page.SendReview(QuestionVerdict::Rejected, position);
                                }}}});
}

// `reason` comes only with Rejected; the buttons for the other two verdicts pass none.
void CheckQuestionController::SendReview(QuestionVerdict verdict, std::optional<int> reason) {
  const Waiting wait(*this);
  FactoryQuestion::ReviewQuestion(*currentQuestion_, chosenAnswer_, verdict, reason,
                                  wait.then([=](CheckQuestionController& page, const Json& reply) {
                                    page.reviewed(verdict, reason, reply);
                                  }),
                                  wait.then(&CheckQuestionController::reviewFailed));
}

void CheckQuestionController::reviewed(QuestionVerdict verdict, std::optional<int> reason,
                                       const Json& reply) {
  // A reply without a new amount leaves the coins as they are. This comes before the event, so
  // that PlayerCoins includes what the review has earned.
  me().coin->SetAmount(reply["data"]["new_coin"].toInt(me().coin->amount));
  AnalyticsManager::LogParamedEvent("QF_ReviewQuestionSuccess", {{"UserID", me().id},
                                                                 {"CategoryID", categoryId_},
                                                                 {"PlayerLVL", me().level},
                                                                 {"PlayerCoins", me().coin->amount},
                                                                 {"Status", static_cast<int>(verdict)},
                                                                 {"IncorrectReasonCode", reason.value_or(-1)},
                                                                 {"FromScene", sourceState_},
                                                                 {"QuestionID", currentQuestion_->id}});
  // Coins and event concern the player and are dealt with even if the page has been left. What
  // follows concerns only the page.
  if (!live()) return;
  showCoins();
  if (verdict != QuestionVerdict::Ignored) UiAnimations::Pop(coins->node());
  HideVerdictButtons();
  // A reply that comes before the card reports itself gone is only stored, so both can be started
  // together.
  questionCard->HideQuestionCard({this, &CheckQuestionController::cardIsAway});
  GetQuestion();
}

// The player learns of the failure even if the page was left before the reply came.
void CheckQuestionController::reviewFailed(const Json& reply) {
  if (live()) SceneNavigator::Back();
  LinkPopup::Setup(reply, {}, false);
}

// ---- Beside them

void CheckQuestionController::LogReviewInfoButtonAnalyticsEvent() {
  LogFactoryEvent("QF_ReviewQuestionInfoClick", sourceState_, {{"CategoryID", categoryId_}});
}

void CheckQuestionController::showCoins() { coins->setText(std::to_string(me().coin->amount)); }

void CheckQuestionController::describe(Describe& t) {
  using C = CheckQuestionController;
  t.members<&C::questionCard, &C::answers, &C::verdicts, &C::rightAnswer, &C::correctResponseButton,
            &C::unknownResponseButton, &C::negativeResponseButton, &C::coins, &C::infoButton,
            &C::tutorialManager>()
      .handlers<&C::AcceptButtonOnClicked, &C::IgnoreButtonOnClicked, &C::ShowReasonPopup>();
}

}  // namespace velmora
