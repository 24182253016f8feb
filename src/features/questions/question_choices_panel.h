#pragma once
#include <utility>
#include <vector>

#include "features/questions/choices.h"
#include "features/questions/question_timer.h"
#include "model/abstract_question.h"

namespace velmora {

// What lies below a question: its four answers, the hints and the time. It shows what its screen decides, and
// reports taps. Choices are counted from 0 here, from 1 in questions and answers.
class QuestionChoicesPanel : public Component {
 public:
  std::vector<Ref<Choice>> choices;
  std::vector<Ref<GameplayHint>> hints;
  Ref<FadeGroup> canvasGroup;
  Ref<QuestionTimer> timer;

  // The right answer changes places with another one, so that nobody learns where it stands.
  void Setup(const AbstractQuestion& question, Callback<int> onChoice);
  // A hint without a button is left out. One that costs more than the player has can't be used.
  using HintCosts = std::vector<std::pair<HintType, int>>;
  void SetupHints(const HintCosts& costs, Callback<HintType> onHint, int usedCoins = 0);

  void ShowChoicePanel();
  void HideChoicePanel(float delay, Action onComplete);  // ends the countdown
  void SetActive(bool active) { node().setActive(active); }
  void SetChoicesInteractable(bool interactable);
  void SetHintsActive(bool active);

  void ChangeColor(int choice, Color color) {
    choices.at(static_cast<size_t>(choice))->ChangeChoiceColor(color);
  }
  std::vector<int> TwoWrongChoices() const;  // those highest on the screen
  Routine ExplodeChoice(int index, float delay);
  void ReasetView();  // undoes what hints have done; colours stay
  void ShowPopularAnswers(const std::vector<int>& percentages);

  static void describe(Describe& t);

 private:
  int correct_ = 0;
};

}  // namespace velmora
