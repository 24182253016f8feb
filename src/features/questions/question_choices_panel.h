#pragma once
#include <functional>
#include <optional>
#include <vector>

#include "features/questions/choices.h"
#include "features/questions/question_timer.h"

namespace velmora {

// What lies below a question: its answers, the hints and the time. It shows what its screen decides, and
// reports taps. Choices are counted from 0 here, from 1 in questions and answers.
class QuestionChoicesPanel : public Component {
 public:
  std::vector<Ref<Choice>> choices;
  std::vector<Ref<GameplayHint>> hints;
  Ref<FadeGroup> canvasGroup;
  Ref<Node> hintRow;
  Ref<QuestionTimer> timer;

  // The right answer changes places with another one, so that nobody learns where it stands. -1: not known.
  void Setup(const std::vector<std::string>& answers, int right, Callback<int> onChoice);
  // Shows the hints that have a cost. One that costs more than the player has can't be used.
  using HintCost = std::function<std::optional<int>(HintType)>;
  void SetupHints(const HintCost& costOf, Callback<HintType> onHint, int usedCoins = 0);

  void ShowChoicePanel();
  void HideChoicePanel(float delay, Action onComplete);  // ends the countdown
  void SetActive(bool active) { node().setActive(active); }
  void SetChoicesInteractable(bool interactable);
  void SetHintsActive(bool active);

  void ChangeColor(int choice, Color color) {
    choices.at(static_cast<size_t>(choice))->ChangeChoiceColor(color);
  }
  std::vector<int> FromAbove() const;  // the choices as they stand on the screen
  Routine ExplodeChoice(int index, float delay);
  void ReasetView();  // undoes what hints have done; colours stay
  // What a hint does to the choices: takes some away, or tells how many players took each.
  void ShowHint(HintType hint, const std::vector<int>& removed, const std::vector<int>& percentages);
  // The question with all answers in the colours that they have got, as a picture for others. `others`: what
  // the screen shows besides. `onShare` runs when the player has it to send.
  void ShareScreenShot(const std::vector<Ref<Node>>& others, Action onShare);

  static void describe(Describe& t);

 private:
  void setScreenshotMode(bool on, const std::vector<Ref<Node>>& others);
};

}  // namespace velmora
