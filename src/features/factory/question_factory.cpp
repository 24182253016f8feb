/*
 * Opens the factory's pages as sub-states and hands each the name of the screen the player came
 * from, for the event log. After opening, a caller goes on to the menu or straight to a category
 * list. Both ways carry ShowRulesPopup along as a callback, so that what comes next can be held
 * back until the rules are agreed to.
 */
#include "features/factory/question_factory.h"

#include "engine/describe.h"
#include "engine/scene_file.h"
#include "features/factory/factory_events.h"
#include "ui/scene_navigator.h"

namespace velmora {
namespace {

const Registered<QuestionFactoryMenuController> menuType("QuestionFactoryMenuController");
const Registered<QuestionFactoryController> pageType("QuestionFactoryController");

// Shared by both classes, so that a list opened from the menu and one opened directly are logged
// under the same event names.
void LogEntry(bool isCheckQuestion, const std::string& sourceState) {
  LogFactoryEvent(isCheckQuestion ? "QF_ClickQuestionReviewButton" : "QF_ClickQuestionSubmitButton",
                  sourceState);
}

}  // namespace

// ---- The menu

void QuestionFactoryMenuController::Setup(Callback<Action> showRules, const std::string& sourceState) {
  sourceState_ = sourceState;
  // Hands over the next step instead of running it: the tutorials start at once, or after the
  // rules have been accepted.
  showRules({this, &QuestionFactoryMenuController::ShowTutorials});
}

void QuestionFactoryMenuController::OpenCategoryList(bool isCheckQuestion) {
  LogEntry(isCheckQuestion, sourceState_);
  // The click is logged even when no page is opened; Setup runs only on a page that was.
  if (auto* list = SceneNavigator::OpenSubState(categoryList)) list->Setup(isCheckQuestion, sourceState_);
}

void QuestionFactoryMenuController::OpenMyQuestions() {
  if (auto* page = SceneNavigator::OpenSubState(myQuestion)) page->Setup(sourceState_);
}

void QuestionFactoryMenuController::ShowTutorials() {
  tutorialManager->SelectTutorial({{"15", {}}, {"16", {}}});
}

void QuestionFactoryMenuController::describe(Describe& t) {
  using M = QuestionFactoryMenuController;
  t.members<&M::tutorialManager, &M::categoryList, &M::myQuestion>()
      .handlers<&M::CheckQuestionCategoryListOnClick, &M::SubmitQuestionCategoryListOnClick,
                &M::OpenMyQuestions>();
}

// ---- The whole

QuestionFactoryController* QuestionFactoryController::Open(Ref<Node> parent) {
  return SceneNavigator::OpenClonedState<QuestionFactoryController>(SceneFile::shared("question_factory"),
                                                                    parent, {.bars = NoBars});
}

void QuestionFactoryController::Setup(const std::string& sourceState) {
  // The back action goes straight to the tutorials, without the rules check that the menu's Setup
  // puts before them.
  const Action showTutorials{questionFactoryMenu.get(), &QuestionFactoryMenuController::ShowTutorials};
  if (auto* menu = SceneNavigator::OpenSubState(questionFactoryMenu,
                                                {.isDefaultView = true, .onBackAction = showTutorials}))
    menu->Setup({this, &QuestionFactoryController::ShowRulesPopup}, sourceState);
}

void QuestionFactoryController::OpenCategoryList(bool isCheckQuestion, const std::string& sourceState) {
  LogEntry(isCheckQuestion, sourceState);
  // Without the menu nothing has asked about the rules yet, so here the list gets the callback,
  // too.
  if (auto* list = SceneNavigator::OpenSubState(categoryList, {.isDefaultView = true}))
    list->Setup(isCheckQuestion, sourceState, {this, &QuestionFactoryController::ShowRulesPopup});
}

// When no agreement is needed, `next` runs before this returns.
void QuestionFactoryController::ShowRulesPopup(Action next) {
  if (QuestionFactoryRulesPopupController::NeedsRulesAgreement())
    rulePopup->OpenPopup(std::move(next));
  else
    next();
}

void QuestionFactoryController::describe(Describe& t) {
  using Q = QuestionFactoryController;
  t.members<&Q::questionFactoryMenu, &Q::categoryList, &Q::rulePopup>();
}

}  // namespace velmora
