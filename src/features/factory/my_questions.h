#pragma once
#include <memory>
#include <string>
#include <vector>

#include "core/json.h"
#include "engine/controls/recycling_list.h"
#include "engine/image.h"
#include "engine/label.h"
#include "features/factory/question_submit.h"

namespace velmora {

// A question that the player has sent in.
struct OwnQuestion {
  enum State { Checking, Declined, Accepted } state = Checking;
  std::shared_ptr<RoundQuestion> question;
  std::string note;  // its category, or why it was declined
};

// Those that have come equally far.
class OwnQuestionList : public RecyclingList {
 public:
  Ref<Node> noQuestions;  // seen when there are none
  std::vector<OwnQuestion> questions;

  void Clear();
  void Show(std::vector<OwnQuestion> shown);
  static void describe(Describe& t);
};

// One of them in its list.
class QuestionBoxController : public Component, public ListCell {
 public:
  Ref<Image> statusIcon;
  Ref<Node> status, editButton;
  Ref<Label> questionText, categroyText;

  void ScrollCellIndex(int index) override;
  void Open();
  void Edit();
  static void describe(Describe& t);

 private:
  void SetStatus(OwnQuestion::State state);

  OwnQuestion shown_;
};

// What has become of the player's questions. They are fetched each time that the page comes into view.
class MyQuestionController : public Component {
 public:
  Ref<OwnQuestionList> checkingScrollView, declinedScrollView, acceptedScrollView;
  Ref<QuestionSubmitController> questionSubmit;

  void Setup(const std::string& sourceState) { sourceState_ = sourceState; }
  void ShowQuestionPreview(const RoundQuestion& question, bool showActions);
  void OpenQuestionEditor() { QuestionSubmitController::Open(questionSubmit, sourceState_); }

  void enabled() override { RefreshQuestions(); }
  static void describe(Describe& t);

 private:
  void RefreshQuestions();
  void OnQuestionsReceived(const Json& reply);

  std::string sourceState_;
};

}  // namespace velmora
