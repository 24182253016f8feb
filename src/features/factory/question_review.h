#pragma once
#include <optional>
#include <string>

#include "features/factory/factory_question.h"
#include "features/questions/question_card.h"
#include "features/questions/question_choices_panel.h"
#include "ui/tutorial_manager.h"

namespace velmora {

class ReasonPopupController;

// Where a player judges questions of others, one card after the other: answer first, then say whether the
// question is good. The next one is asked for while the last card flies out.
class CheckQuestionController : public Component {
 public:
  Ref<QuestionCard> questionCard;
  Ref<QuestionChoicesPanel> answers;
  Ref<FadeGroup> verdicts;  // the three buttons, and above them the right answer
  Ref<Label> rightAnswer;
  Ref<Button> correctResponseButton, unknownResponseButton, negativeResponseButton;
  Ref<Label> coins;
  Ref<Button> infoButton;
  Ref<TutorialManager> tutorialManager;

  // Over the page that lies in `parent`. Category 0 is any. `sourceState` names the screen from which the
  // player came to the factory.
  static void Open(Ref<Node> parent, int categoryId, const std::string& sourceState);
  void Setup(int categoryId, const std::string& sourceState);

  void AcceptButtonOnClicked() { SendReview(QuestionVerdict::Accepted, {}); }
  void IgnoreButtonOnClicked() { SendReview(QuestionVerdict::Ignored, {}); }
  void ShowReasonPopup();

  void enabled() override;
  void disabled() override;
  static void describe(Describe& t);

 private:
  // Asking for the next question.
  void GetQuestion();
  bool stillWaitsFor(int request);
  void OnQuestionFetched(int request, const Json& reply);
  void fetchFailed(int request, const Json& reply);
  void cardIsAway();
  void coverWhileWaiting(bool covered);

  // On the card.
  void ShowQuestion();
  void CheckAnswer(int choice);
  void ShowVerdictButtons();
  void HideVerdictButtons();

  // The verdict.
  void AcceptReason(int position, const std::string& title);
  void SendReview(QuestionVerdict verdict, std::optional<int> reason);
  void reviewed(QuestionVerdict verdict, std::optional<int> reason, const Json& reply);
  void reviewFailed(const Json& reply);

  void showCoins();
  void LogReviewInfoButtonAnalyticsEvent();

  int categoryId_ = 0;
  std::string sourceState_;
  std::optional<FactoryQuestion> currentQuestion_, nextQuestion_;
  int chosenAnswer_ = 0;  // from 1
  int request_ = 0;       // the one whose reply is awaited; 0: none
  bool isSetUp_ = false;
  bool cardIsAway_ = true;
  bool covers_ = false;
  Ref<ReasonPopupController> reasons_;
};

}  // namespace velmora
