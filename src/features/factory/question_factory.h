#pragma once
#include <string>

#include "features/factory/category_list.h"
#include "features/factory/factory_rules.h"
#include "features/factory/my_questions.h"
#include "ui/tutorial_manager.h"

namespace velmora {

// What players can do with questions of their own and of others.
class QuestionFactoryMenuController : public Component {
 public:
  Ref<TutorialManager> tutorialManager;
  Ref<CategoryListController> categoryList;
  Ref<MyQuestionController> myQuestion;

  void Setup(Callback<Action> showRules, const std::string& sourceState);
  void CheckQuestionCategoryListOnClick() { OpenCategoryList(true); }
  void SubmitQuestionCategoryListOnClick() { OpenCategoryList(false); }
  void OpenMyQuestions();
  void ShowTutorials();

  static void describe(Describe& t);

 private:
  void OpenCategoryList(bool isCheckQuestion);

  std::string sourceState_;
};

// Where players write questions for the game and review those of others.
//
//   if (auto* factory = QuestionFactoryController::Open(node().parent())) factory->Setup("SettingScene");
class QuestionFactoryController : public Component {
 public:
  Ref<QuestionFactoryMenuController> questionFactoryMenu;
  Ref<CategoryListController> categoryList;
  Ref<QuestionFactoryRulesPopupController> rulePopup;

  // Over the pages that lie in `parent`; none when it is open already. One of the three below follows, with
  // the name of the screen that it is entered from.
  static QuestionFactoryController* Open(Ref<Node> parent);
  void Setup(const std::string& sourceState);  // with its menu
  void SetupSubmitQuestion(const std::string& sourceState) { OpenCategoryList(false, sourceState); }
  void SetupReviewQuestion(const std::string& sourceState) { OpenCategoryList(true, sourceState); }

  void ShowRulesPopup(Action next);  // runs it once the rules are accepted

  static void describe(Describe& t);

 private:
  void OpenCategoryList(bool isCheckQuestion, const std::string& sourceState);
};

}  // namespace velmora
