/*
 * Draws the buttons below a question: the answers and the hints. Setup gives each its callback and
 * its text or price, and the screen then calls the other methods to colour, explode, fill or dim
 * it. Nothing here judges an answer or spends coins; a tap just passes on the choice's id or the
 * hint's type.
 */
#include "features/questions/choices.h"

#include <algorithm>

#include "core/utils.h"
#include "ui/theme_colors.h"
#include "ui/ui_animations.h"

namespace velmora {
namespace {

const Registered<Choice> choiceType("Choice");
const Registered<GameplayHint> hintType("GameplayHint");

constexpr int kShortestBar = 15;  // per cent of its frame; its text needs that much
constexpr float kUnusableHint = 0.45f;

void stayBright(Button& button) {
  auto colors = button.colors();
  colors.disabled = Color();
  button.setColors(colors);
}

}  // namespace

// Right and wrong answers keep their colours when the buttons no longer work.
void Choice::created() { stayBright(*button); }

void Choice::Setup(int id, const std::string& answer, Callback<int> onClick) {
  id_ = id;
  onClick_ = std::move(onClick);
  text->setText(answer);
  buttonWhiteImage->setColor(ThemeColors::GetWhite(0));
  ground().setColor(ThemeColors::GetWhite(0));
  SetTextColor(ThemeColors::GetGray(1));
  SetInteractable(true);
  // Undoes what Explode or ShowAnswerPercentage did to this button in an earlier question. It also
  // turns the node on, so whoever wants the choice hidden must do that after Setup.
  ReloadView();
}

void Choice::ChangeChoiceColor(Color color) {
  buttonWhiteImage->setColor(color);
  SetTextColor(ThemeColors::GetWhite(0));
  // ShowAnswerPercentage leaves this text orange; on a coloured face it turns white like the
  // answer.
  popularAnswerPercentTxt->setColor(ThemeColors::GetWhite(0));
}

void Choice::ReloadView() {
  ground().setAlpha(1);
  buttonWhiteImage->setAlpha(1);
  popularAnswerParentRect->setActive(false);
  explosion->setActive(false);
  text->node().setActive(true);
  node().setActive(true);
}

void Choice::ShowAnswerPercentage(int percent) {
  popularAnswerPercentTxt->setText(Utils::FormatPercent(percent));
  popularAnswerPercentTxt->setColor(ThemeColors::GetOrange(1));
  popularAnswerParentRect->setActive(true);
  // Only the bar is clamped, the text keeps the true figure: 3 per cent is drawn as 0.15 of the
  // full width, 60 as 0.6.
  const float share = static_cast<float>(std::clamp(percent, kShortestBar, 100)) / 100;
  PopupAnimations::TweenPopularAnswerChoce(*popularAnswerRect, popularAnswerParentRect->width() * share);
}

// The node itself stays active, so the panel's FromAbove goes on counting an exploded choice.
void Choice::Explode() {
  SetInteractable(false);
  ground().setAlpha(0);
  buttonWhiteImage->setAlpha(0);
  popularAnswerParentRect->setActive(false);
  text->node().setActive(false);
  explosion->setActive(true);
}

void Choice::describe(Describe& t) {
  using C = Choice;
  t.members<&C::button, &C::buttonWhiteImage, &C::text, &C::popularAnswerRect, &C::popularAnswerParentRect,
            &C::popularAnswerPercentTxt, &C::explosion>()
      .handlers<&C::OnClick>();
}

void GameplayHint::created() { stayBright(*button); }  // it fades as a whole

void GameplayHint::Setup(Callback<HintType> onClick, int price) {
  onClick_ = std::move(onClick);
  cost->setText(std::to_string(price));
}

// Says by its looks, too, whether the hint can be used: the ground goes and the content fades to
// 0.45.
void GameplayHint::SetHintInteractable(bool interactable) {
  button->setInteractable(interactable);
  usableGround->setActive(interactable);
  content->setAlpha(interactable ? 1 : kUnusableHint);
}

void GameplayHint::describe(Describe& t) {
  using G = GameplayHint;
  t.members<&G::type, &G::cost, &G::button, &G::usableGround, &G::content>().handlers<&G::OnClick>();
}

}  // namespace velmora
