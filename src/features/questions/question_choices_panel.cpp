/*
 * Runs the panel of answers, hints and timer for a question screen. Setup and SetupHints fill it
 * for each question, ShowChoicePanel and HideChoicePanel fade it in and out, and ShowHint plays
 * what a hint does. Choices are known by their index in `choices` throughout; only their places on
 * the screen are shuffled. ShareScreenShot rearranges the screen for a moment, takes the picture
 * and then offers it for sharing.
 */
#include "features/questions/question_choices_panel.h"

#include <algorithm>
#include <random>

#include "config/market_links.h"
#include "core/clock.h"
#include "core/localization.h"
#include "engine/tween.h"
#include "model/local_player.h"
#include "platform/share_sheet.h"
#include "ui/screenshot.h"
#include "ui/ui_animations.h"

namespace velmora {
namespace {

const Registered<QuestionChoicesPanel> type("QuestionChoicesPanel");

constexpr auto HIDE_CHOICE_PANEL_TWEEN_ID = "HideChoicePanel";
constexpr float kFadeTime = 0.3f, kScreenshotDelay = 0.1f;

}  // namespace

void QuestionChoicesPanel::Setup(const std::vector<std::string>& answers, int right, Callback<int> onChoice) {
  for (size_t i = 0; i < choices.size(); ++i) {
    const bool used = i < answers.size();
    choices[i]->Setup(static_cast<int>(i), used ? answers[i] : "", onChoice);
    // Must come after the choice's Setup, which turns the node on again. Choices without an answer
    // are hidden here.
    choices[i]->node().setActive(used);
  }
  const size_t count = std::min(choices.size(), answers.size());
  if (right < 0 || static_cast<size_t>(right) >= count) return;
  std::minstd_rand random(static_cast<unsigned>(Clock::unixMilliseconds()));
  Node& shown = choices[static_cast<size_t>(right)]->node();
  // Only the places are swapped: if choice 2 is right and 0 is drawn, 2 moves to where 0 stood but
  // still reports 2 when tapped. The draw can hit the right answer itself, which then stays. It is
  // limited to the used choices, so none lands in a hidden one's place.
  Node& other = choices[std::uniform_int_distribution<size_t>(0, count - 1)(random)]->node();
  const Vec2 place = shown.position();
  shown.setPosition(other.position());
  other.setPosition(place);
}

void QuestionChoicesPanel::SetupHints(const HintCost& costOf, Callback<HintType> onHint, int usedCoins) {
  // With 100 coins of which 30 are used, a hint for 70 can still be taken, one for 80 can't.
  const int coins = LocalPlayer::GetInstance().coin->amount - usedCoins;
  for (auto& hint : hints) {
    const auto cost = costOf(hint->type);
    hint->node().setActive(cost.has_value());
    if (!cost) continue;
    hint->Setup(onHint, *cost);
    hint->SetHintInteractable(coins >= *cost);
  }
}

void QuestionChoicesPanel::ShowChoicePanel() {
  // A hide that is still fading would otherwise switch the panel off under the next question.
  Tweens::kill(HIDE_CHOICE_PANEL_TWEEN_ID);
  SetActive(true);
  canvasGroup->setAlpha(0);
  Tween::fade(*canvasGroup, 1, kFadeTime);
}

void QuestionChoicesPanel::HideChoicePanel(float delay, Action onComplete) {
  timer->StopCountdown();
  Tween fading = Tween::fade(*canvasGroup, 0, kFadeTime);
  fading.delay(delay)
      .named(HIDE_CHOICE_PANEL_TWEEN_ID)
      .then({this, [onComplete](QuestionChoicesPanel& panel) {
               panel.SetActive(false);
               onComplete();
             }});
  UiAnimations::EndsAnyway(fading);
}

void QuestionChoicesPanel::SetChoicesInteractable(bool interactable) {
  for (auto& choice : choices) choice->SetInteractable(interactable);
}

void QuestionChoicesPanel::SetHintsActive(bool active) {
  for (auto& hint : hints) hint->SetHintInteractable(active);
}

std::vector<int> QuestionChoicesPanel::FromAbove() const {
  std::vector<int> shown;
  for (size_t i = 0; i < choices.size(); ++i)
    if (choices[i]->node().active()) shown.push_back(static_cast<int>(i));
  // The greatest y comes first, as y grows upwards.
  std::ranges::sort(shown, std::greater(),
                    [this](int i) { return choices[static_cast<size_t>(i)]->node().position().y; });
  return shown;
}

Routine QuestionChoicesPanel::ExplodeChoice(int index, float delay) {
  if (index < 0 || static_cast<size_t>(index) >= choices.size()) co_return;
  Choice& choice = *choices[static_cast<size_t>(index)];
  // Before the wait, so that the choice can't be tapped again while it is still to explode.
  choice.SetInteractable(false);
  if (delay > 0) co_await seconds(delay);
  choice.Explode();
}

void QuestionChoicesPanel::ReasetView() {
  for (auto& choice : choices) choice->ReloadView();
}

void QuestionChoicesPanel::ShowHint(HintType hint, const std::vector<int>& removed,
                                    const std::vector<int>& percentages) {
  // One hint rules out the others, whichever it was. For freezeTime and answerTwice nothing more
  // happens here; the screen sees to them.
  SetHintsActive(false);
  if (hint == HintType::removeTwoWrong)
    for (int choice : removed) start(ExplodeChoice(choice, 0));
  if (hint == HintType::popularAnswers)
    for (size_t i = 0; i < std::min(choices.size(), percentages.size()); ++i)
      choices[i]->ShowAnswerPercentage(percentages[i]);
}

void QuestionChoicesPanel::ShareScreenShot(const std::vector<Ref<Node>>& others, Action onShare) {
  const std::string path = Screenshot::NewFile();
  setScreenshotMode(true, others);
  Screenshot::CaptureScreenshot(
      *this, kScreenshotDelay, path,
      {this, [=](QuestionChoicesPanel& panel) {
         // The screen is put back before the share sheet opens.
         panel.setScreenshotMode(false, others);
         ShareSheet::share(
             Localization::GetText("Share_Question_Message", {{"$$appLink", MarketLinks::ShareLink}}), path);
         onShare();
       }});
}

void QuestionChoicesPanel::setScreenshotMode(bool on, const std::vector<Ref<Node>>& others) {
  for (const auto& node : others) node->setActive(!on);
  hintRow->setActive(!on);
  timer->node().setActive(!on);
  // Turning the mode off doesn't restore an earlier state: the panel ends hidden and the hint row,
  // the timer and `others` end visible, whatever they were before. So it suits the time after a
  // question, not during one.
  SetActive(on);
  canvasGroup->setAlpha(on ? 1 : 0);
  // Exploded choices come back whole for the picture, and the percentages go; neither is undone
  // afterwards.
  if (on) ReasetView();
}

void QuestionChoicesPanel::describe(Describe& t) {
  using Q = QuestionChoicesPanel;
  t.members<&Q::choices, &Q::hints, &Q::canvasGroup, &Q::hintRow, &Q::timer>();
}

}  // namespace velmora
