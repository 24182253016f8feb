#pragma once
#include <array>
#include <memory>
#include <string>

#include "engine/controls/button.h"
#include "engine/controls/input_field.h"
#include "engine/label.h"
#include "model/games/round_question.h"

namespace velmora {

// Where a question is written, or a declined one mended: the one in EditedQuestionHolder. Another category
// takes nothing away from what has been typed, also when it is chosen on the page before.
class QuestionSubmitController : public Component {
 public:
  Ref<InputField> question;
  std::array<Ref<InputField>, 4> answers;  // the first is the right one
  Ref<Label> categoryTitle;
  Ref<FadeGroup> canvasGroup;
  Ref<Button> infoButton;              // its popup belongs to the page's header
  Ref<Node> categoryListPopupContent;  // template

  // Opens the page over the one that is seen.
  static void Open(const Ref<QuestionSubmitController>& form, const std::string& sourceState);

  void Setup(const std::string& sourceState);
  void SubimtQuestionButtonOnClick();
  void ChangeCategoryOnClick();
  void OpenRandomTopicWikipedia();
  void LogSubmitInfoButtonAnalyticsEvent() { LogGuideEvent("QF_SubmitQuestionInfoClick"); }

  void created() override;
  void disabled() override;
  static void describe(Describe& t);

 private:
  void Fill(const RoundQuestion& shown);
  void ShowCategory(int id);
  void ChangeCategory(int id);
  void OnQuestionSubmitted();
  void GoOn();
  void LeaveAfterCorrection();
  void LogGuideEvent(const char* event) const;

  std::string sourceState_;
  int categoryId_ = 0;  // the one that is seen
  std::shared_ptr<RoundQuestion> corrected_;
  bool isCorrectionSent_ = false;  // then the page is left as soon as it is seen without a popup
};

}  // namespace velmora
