#include "features/questions/question_choices_panel.h"

#include <algorithm>
#include <random>

#include "core/clock.h"
#include "engine/tween.h"
#include "model/local_player.h"

namespace velmora {
namespace {

const Registered<QuestionChoicesPanel> type("QuestionChoicesPanel");

constexpr auto HIDE_CHOICE_PANEL_TWEEN_ID = "HideChoicePanel";
constexpr float kFadeTime = 0.3f;

}  // namespace

void QuestionChoicesPanel::Setup(const AbstractQuestion& question, Callback<int> onChoice) {
  for (size_t i = 0; i < choices.size(); ++i) {
    const bool used = i < question.answers.size();
    choices[i]->Setup(static_cast<int>(i), used ? question.answers[i] : "", onChoice);
    choices[i]->node().setActive(used);
  }
  correct_ = question.correctAnswer - 1;
  const size_t count = std::min(choices.size(), question.answers.size());
  if (correct_ < 0 || static_cast<size_t>(correct_) >= count) return;
  std::minstd_rand random(static_cast<unsigned>(Clock::unixMilliseconds()));
  Node& right = choices[static_cast<size_t>(correct_)]->node();
  Node& other = choices[std::uniform_int_distribution<size_t>(0, count - 1)(random)]->node();
  const Vec2 place = right.position();
  right.setPosition(other.position());
  other.setPosition(place);
}

void QuestionChoicesPanel::SetupHints(const HintCosts& costs, Callback<HintType> onHint, int usedCoins) {
  const int coins = LocalPlayer::GetInstance().coin->amount - usedCoins;
  for (const auto& [type, price] : costs) {
    const auto hint = std::ranges::find_if(hints, [type = type](const auto& h) { return h->type == type; });
    if (hint == hints.end()) continue;
    (*hint)->Setup(onHint, price);
    (*hint)->SetHintInteractable(coins >= price);
  }
}

void QuestionChoicesPanel::ShowChoicePanel() {
  Tweens::kill(HIDE_CHOICE_PANEL_TWEEN_ID);
  SetActive(true);
  canvasGroup->setAlpha(0);
  Tween::fade(*canvasGroup, 1, kFadeTime);
}

void QuestionChoicesPanel::HideChoicePanel(float delay, Action onComplete) {
  timer->StopCountdown();
  Tween::fade(*canvasGroup, 0, kFadeTime)
      .delay(delay)
      .named(HIDE_CHOICE_PANEL_TWEEN_ID)
      .then({this, [onComplete](QuestionChoicesPanel& panel) {
               panel.SetActive(false);
               onComplete();
             }});
}

void QuestionChoicesPanel::SetChoicesInteractable(bool interactable) {
  for (auto& choice : choices) choice->SetInteractable(interactable);
}

void QuestionChoicesPanel::SetHintsActive(bool active) {
  for (auto& hint : hints) hint->SetHintInteractable(active);
}

std::vector<int> QuestionChoicesPanel::TwoWrongChoices() const {
  std::vector<int> wrong;
  for (int i = 0; i < static_cast<int>(choices.size()); ++i)
    if (i != correct_) wrong.push_back(i);
  std::ranges::sort(wrong, std::greater(),
                    [this](int i) { return choices[static_cast<size_t>(i)]->node().position().y; });
  wrong.resize(std::min<size_t>(wrong.size(), 2));
  return wrong;
}

Routine QuestionChoicesPanel::ExplodeChoice(int index, float delay) {
  if (index < 0 || static_cast<size_t>(index) >= choices.size()) co_return;
  Choice& choice = *choices[static_cast<size_t>(index)];
  choice.SetInteractable(false);
  if (delay > 0) co_await seconds(delay);
  choice.Explode();
}

void QuestionChoicesPanel::ReasetView() {
  for (auto& choice : choices) choice->ReloadView();
}

void QuestionChoicesPanel::ShowPopularAnswers(const std::vector<int>& percentages) {
  for (size_t i = 0; i < std::min(choices.size(), percentages.size()); ++i)
    choices[i]->ShowAnswerPercentage(percentages[i]);
}

void QuestionChoicesPanel::describe(Describe& t) {
  using Q = QuestionChoicesPanel;
  t.members<&Q::choices, &Q::hints, &Q::canvasGroup, &Q::timer>();
}

}  // namespace velmora
