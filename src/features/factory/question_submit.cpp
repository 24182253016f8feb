/*
 * Fills the form, checks and sends it, and leads back once a mended question has gone out.
 * EditedQuestion is shared with other pages and tells Setup() which question to mend, while
 * corrected_ is this page's own hold on it. The shared one is emptied whenever the page is hidden
 * and restored from corrected_ when the player comes back to it. A page opened without one is for
 * a new question.
 */
#include "features/factory/question_submit.h"

#include <algorithm>
#include <utility>

#include "analytics/analytics_manager.h"
#include "core/localization.h"
#include "core/question_rules.h"
#include "engine/describe.h"
#include "engine/preferences.h"
#include "engine/tween.h"
#include "features/factory/category_picker.h"
#include "features/factory/factory_events.h"
#include "features/factory/factory_question.h"
#include "model/local_player.h"
#include "platform/links.h"
#include "storage/category_table.h"
#include "ui/fault_list.h"
#include "ui/hierarchy_utils.h"
#include "ui/popup_view.h"
#include "ui/scene_navigator.h"
#include "ui/waiting.h"

namespace velmora {

using EditedQuestionHolder::EditedQuestion;
using Localization::GetText;

static const Registered<QuestionSubmitController> type("QuestionSubmitController");

void QuestionSubmitController::Open(const Ref<QuestionSubmitController>& form,
                                    const std::string& sourceState) {
  const Action goOn{form.get(), &QuestionSubmitController::GoOn};
  if (auto* page = SceneNavigator::OpenSubState(form, {.onBackAction = goOn})) page->Setup(sourceState);
}

// What is opened over it, such as a friend's gift, hides it, ends the correction until then, and drops the
// popup that says it has been sent.
void QuestionSubmitController::GoOn() {
  // disabled() has emptied the holder, but corrected_ still has the question. The typed text isn't
  // touched.
  EditedQuestion = corrected_;
  LeaveAfterCorrection();
}

void QuestionSubmitController::created() {
  question->characterLimit = kQuestionLength;
  for (auto& answer : answers) answer->characterLimit = kChoiceLength;
  infoButton->click.add({this, &QuestionSubmitController::LogSubmitInfoButtonAnalyticsEvent});
}

// Otherwise a later opening for a new question would start with this correction. corrected_ stays,
// both for GoOn() and for the next Setup().
void QuestionSubmitController::disabled() { EditedQuestion = nullptr; }

void QuestionSubmitController::Setup(const std::string& sourceState) {
  sourceState_ = sourceState;
  canvasGroup->setAlpha(0);
  Tween::fade(*canvasGroup, 1, 0.5f);
  // A question to mend is filled in. If there is none now but the last visit was a correction, its
  // text is cleared away. If neither holds, what was typed stays. This has to come before
  // corrected_ is overwritten, as it needs the old value.
  if (EditedQuestion || corrected_) Fill(EditedQuestion ? *EditedQuestion : RoundQuestion());
  corrected_ = EditedQuestion;
  isCorrectionSent_ = false;
  const auto selected = Preferences::getInt("SelectedCategory");
  // A correction keeps the category of its question; a new question takes the one selected last.
  ShowCategory(corrected_ ? corrected_->categoryId : static_cast<int>(selected));
}

void QuestionSubmitController::Fill(const RoundQuestion& shown) {
  question->setText(shown.question);
  // Fields without an answer are emptied: two answers leave the third and fourth blank, and an
  // empty question clears the whole form.
  for (size_t i = 0; i < answers.size(); ++i)
    answers[i]->setText(i < shown.answers.size() ? shown.answers[i] : "");
}

// One that this device or the server knows is also kept as the selected one, which other pages change, too.
void QuestionSubmitController::ShowCategory(int id) {
  const auto category = CategoryTable().GetDataById(id);
  // For an unknown category the former one stays, so the title and the category that is sent still
  // agree.
  if (!category) return;
  categoryId_ = id;
  Preferences::setInt("SelectedCategory", id);
  categoryTitle->setText(GetText("Category_Title") + ": " + category->title);
}

// ---- Send

void QuestionSubmitController::SubimtQuestionButtonOnClick() {
  std::vector<std::string> choices;
  for (auto& answer : answers) choices.push_back(answer->text());
  // Collects both kinds of fault, to tell them in one popup. Empty choices count as one fault,
  // however many there are: three blanks give a count of 3 and a single entry.
  FaultList missing;
  missing.check(std::ranges::count(choices, "") > 0, "Fill_Your_Choices");
  missing.check(question->text().empty(), "Write_Your_Question");
  if (!missing.text().empty()) return tell("Error", missing.text());
  const Waiting wait(*this);
  // The form is cleared only on success, so after a failure the typed text is still there to be
  // sent again.
  FactoryQuestion::SubmitQuestion(categoryId_, question->text(), choices,
                                  wait.then(&QuestionSubmitController::OnQuestionSubmitted), wait.failed());
}

void QuestionSubmitController::OnQuestionSubmitted() {
  const auto& me = LocalPlayer::GetInstance();
  AnalyticsManager::LogParamedEvent("QF_SubmitQuestionSuccess", {{"UserID", me.id},
                                                                 {"PlayerLVL", me.level},
                                                                 {"CategoryID", categoryId_},
                                                                 {"PlayerCoins", me.coin->amount},
                                                                 {"FromScene", sourceState_}});
  // Set before the popup opens, because the popup's action reads it.
  isCorrectionSent_ = corrected_ != nullptr;
  tell("Report", GetText("Your_Question_Submited"), {this, &QuestionSubmitController::LeaveAfterCorrection});
  Fill({});
}

void QuestionSubmitController::LeaveAfterCorrection() {
  // Both the popup's action and GoOn() come here, and the exchange lets only the first of them
  // leave. live() is asked first: while the page is hidden the flag stays set, and GoOn() can
  // still leave later.
  if (live() && std::exchange(isCorrectionSent_, false)) SceneNavigator::Back();
}

// ---- Help

void QuestionSubmitController::ChangeCategoryOnClick() {
  // The popup gets a copy, so the template remains for the next time.
  auto& picker = HierarchyUtils::Duplicate(*categoryListPopupContent).need<CategroyListPopupController>();
  picker.onChosen = {this, &QuestionSubmitController::ChangeCategory};
  PopupView::Open({.title = GetText("Choose_Category"), .content = picker.node()});
}

void QuestionSubmitController::ChangeCategory(int id) {
  // Logged first, since ShowCategory() overwrites categoryId_, which is the old category here.
  LogFactoryEvent("QF_ChangeCategoryInSubmitQuestionClick", sourceState_,
                  {{"OldCategoryID", categoryId_}, {"NewCategoryID", id}});
  ShowCategory(id);
}

void QuestionSubmitController::OpenRandomTopicWikipedia() {
  LogGuideEvent("QF_SubmitQuestionGuideClick");
  Links::open("https://en.wikipedia.org/wiki/Special:Random");
}

void QuestionSubmitController::LogGuideEvent(const char* event) const {
  LogFactoryEvent(event, sourceState_, {{"CategoryID", categoryId_}});
}

void QuestionSubmitController::describe(Describe& t) {
  using Q = QuestionSubmitController;
  t.members<&Q::question, &Q::answers, &Q::categoryTitle, &Q::canvasGroup, &Q::infoButton,
            &Q::categoryListPopupContent>()
      .handlers<&Q::SubimtQuestionButtonOnClick, &Q::ChangeCategoryOnClick, &Q::OpenRandomTopicWikipedia>();
}

}  // namespace velmora
