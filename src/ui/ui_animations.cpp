/*
 * Starts the shared tweens and keeps in endings those whose end must not be lost, because it hides
 * a page or popup or brings one into place. remember enters them, for EndsAnyway without a popup
 * and for ClosePopup with the one it closes. OpenPopup completes a closing of the same popup;
 * KillAllTweens without an element completes the whole list and kills the rest. IsPopupScaling and
 * IsStateTransitioning go by the tweens' names, so a movement without the name doesn't count.
 */
#include "ui/ui_animations.h"

#include <algorithm>

#include "core/localization.h"
#include "engine/stage.h"
#include "engine/wall.h"

namespace velmora {
namespace UiAnimations {
namespace {

constexpr Vec2 kPopupSmall{0.1f, 0.1f}, kFullSize{1, 1};
constexpr Vec2 kQuestionStart{-1500, -540}, kQuestionShown{0, -465}, kQuestionGone{1385, -465};
constexpr float kQuestionTilt = 10;
// StateTransition, ComeWithPage and LeaveWithPage share this distance and time, so that what lies
// over the pages moves in step with them.
constexpr float kTransitionOffset = 1080, kTransitionTime = 0.2f;
constexpr float kTabbarShown = 95, kTabbarHidden = -95;
constexpr float kYoyoRise = 300;
constexpr float kFadeTime = 0.3f;
constexpr float kSelectedCellOffset = 90;

constexpr const char* kPopupScaling = "PopupScaling";
constexpr const char* kStateTransition = "StateTransition";

// Of the cells' backgrounds, from the first one that was selected.
Vec2 unselectedCell, selectedCell;

// What must come to its end, and the popup that it closes, if any.
struct Ending {
  Tween tween;
  Ref<Node> closes;
};
std::vector<Ending> endings;

void remember(const Tween& tween, Ref<Node> closes) {
  std::erase_if(endings, [](const Ending& e) { return !e.tween.running(); });
  endings.push_back({tween, closes});
}

// The bar stays active when hidden, too: it only moves to y -95. A slide still running is stopped,
// and its done doesn't run.
void slideTabbar(Node& element, float y, Action done) {
  Tweens::killOn(element);
  element.setActive(true);
  Tween::moveY(element, y, 0.1f).then(std::move(done));
}

}  // namespace

void OpenPopup(Node& element, Action done) {
  // A copy, since completing a closing runs its done, which may add to endings. It has to happen
  // before setActive(true) below, because the closing's end hides the node.
  auto now = endings;
  for (auto& ending : now)
    if (ending.closes == &element) ending.tween.complete();
  element.setScale(kPopupSmall);
  element.setActive(true);
  Tween opening = Tween::scale(element, kFullSize, 0.1f).named(kPopupScaling);
  opening.then(std::move(done));
  EndsAnyway(opening);
}

void ClosePopup(Node& element, Action done) {
  element.setScale(kFullSize);
  Tween closing = Tween::scale(element, kPopupSmall, 0.1f).named(kPopupScaling);
  closing.then({&element, [done](Node& closed) {
                  Wall::around("popup closed", done);
                  closed.setActive(false);
                }});
  remember(closing, element);
}

void ClosePopupYoyoAnimation(Node& element, int direction, Action done) {
  const auto leave = [=](Node& risen) { AnimateScreenYPosOutOfScreen(risen, direction, done); };
  Tween::move(element, {0, element.position().y + kYoyoRise}, 0.15f).then({&element, leave});
}

void AnimateScreenYPosOutOfScreen(Node& element, int direction, Action done) {
  // From y 300 on a screen 1920 high, direction 1 gives 2220 and -1 gives -2220.
  const float target = (element.position().y + kScreen.y) * static_cast<float>(direction);
  Tween::moveY(element, target, 0.15f).then(std::move(done));
}

// Without reverse, next starts at x 1080 and comes to 0 while current goes to -1080; reverse swaps
// the signs. If current lies inside next, next isn't moved, as it would carry current along.
void StateTransition(Node& current, Node& next, bool reverse, Action done) {
  const float side = reverse ? -kTransitionOffset : kTransitionOffset;
  next.setActive(true);
  if (!current.within(next)) {
    next.setLocalPosition({side, 0});
    EndsAnyway(Tween::moveLocalX(next, 0, kTransitionTime).named(kStateTransition));
  }
  // With next inside it, current is sent to the x it already has: nothing moves, but done still
  // comes after 0.2 s. It isn't hidden either, as next would vanish with it.
  const bool stays = next.within(current);
  Tween leaving = Tween::moveLocalX(current, stays ? current.localPosition().x : -side, kTransitionTime);
  leaving.named(kStateTransition).then({&current, [=](Node& left) {
                                          if (!stays) {
                                            left.setActive(false);
                                            left.setLocalPosition({0, 0});
                                          }
                                          done();
                                        }});
  EndsAnyway(leaving);
}

// Stops a leaving still under way, whose end would hide the element again. Direction -1 starts it
// at x 1080, 1 at -1080, and 0 puts it in place with no tween.
void ComeWithPage(Node& element, int direction) {
  Tweens::killOn(element);
  element.setX(static_cast<float>(-direction) * kTransitionOffset);
  element.setActive(true);
  if (direction) EndsAnyway(Tween::moveX(element, 0, kTransitionTime).named(kStateTransition));
}

void LeaveWithPage(Node& element, int direction) {
  Tweens::killOn(element);
  if (!direction) return element.setActive(false);
  Tween leaving = Tween::moveX(element, static_cast<float>(direction) * kTransitionOffset, kTransitionTime);
  leaving.named(kStateTransition).then({&element, [](Node& left) {
                                          left.setActive(false);
                                          left.setX(0);
                                        }});
  EndsAnyway(leaving);
}

void ShowQuestion(Node& card, Action done) {
  card.setTurn(card.turn() + kQuestionTilt);
  card.setPosition(kQuestionStart);
  card.setActive(true);
  EndsAnyway(Tween::move(card, kQuestionShown, 0.5f).named("ShowQuestion"));
  // done hangs on the turn alone, so the move must not last longer than this.
  EndsAnyway(Tween::turn(card, 0, 0.5f).named("ShowQuestion").then(std::move(done)));
}

void HideQuestion(Node& card, Action done) {
  EndsAnyway(Tween::move(card, kQuestionGone, 0.5f).named("HideQuestion"));
  EndsAnyway(Tween::turn(card, kQuestionTilt, 0.5f).then(std::move(done)));
}

void TweenPopularAnswerChoce(Node& bar, float width, Action done) {
  bar.setWidth(0);
  Tween::width(bar, width, 0.15f).then(std::move(done));
}

void ShowAnswerBoxes(FadeGroup& leftGroup, Node& leftContainer, Node& rightContainer, FadeGroup& rightGroup) {
  for (FadeGroup* group : {&leftGroup, &rightGroup}) {
    group->setAlpha(0);
    Tween::fade(*group, 1, 0.05f);
  }
  for (Node* container : {&leftContainer, &rightContainer}) Tween::move(*container, {0, 0}, 0.05f);
}

void ShowTabbar(Node& element, Action done) { slideTabbar(element, kTabbarShown, std::move(done)); }
void HideTabbar(Node& element, Action done) { slideTabbar(element, kTabbarHidden, std::move(done)); }

void SlideAnchoredX(Node& element, float x, Action done, float duration) {
  Tweens::killOn(element);
  Tween::moveX(element, x, duration).then(std::move(done));
}

void SelectPlayerCell(Node& background, Action done) {
  // Zero means not measured yet, so the first cell must be at rest when it is selected. From x
  // 500, the selected place is 410 when left to right, otherwise 590.
  if (unselectedCell == Vec2{}) {
    unselectedCell = background.position();
    const float inwards = Localization::IsLeftToRight() ? -1 : 1;  // the rows are turned over
    selectedCell = unselectedCell + Vec2{inwards * kSelectedCellOffset, 0};
  }
  background.setActive(true);
  Tween::moveX(background, selectedCell.x, 0.5f).then(std::move(done));
}

// Goes back to the place that SelectPlayerCell measured, so a cell must have been selected before.
void UnselectPlayerCell(Node& background, Action done) {
  background.setActive(true);
  Tween::moveX(background, unselectedCell.x, 0.5f).then(std::move(done));
}

// done comes about 1.2 s after the call: a second's wait, 0.1 s up and 0.1 s down.
void BeatUI(Node& element, Action done) {
  Tween::inOrder({Tween::scale(element, {1.1f, 1.1f}, 0.1f).delay(1), Tween::scale(element, kFullSize, 0.1f)})
      .then(std::move(done));
}

void Pop(Node& element) {
  element.setScale({1.4f, 1.4f});
  Tween::scale(element, {1, 1}, 0.25f);
}

// The fade begins when the scaling is over and is 0.2 s shorter: a duration of 0.5 takes 0.8 s in
// all. The duration must be above 0.2.
void ScaleUpAndFadeAway(Node& element, FadeGroup& content, Action done, float duration, float scale) {
  Tween::inOrder({Tween::scale(element, {scale, scale}, duration), Tween::fade(content, 0, duration - 0.2f)})
      .then(std::move(done));
}

void FadeIn(Graphic& image, Action done) {
  image.setAlpha(0);
  Tween::fade(image, 1, kFadeTime).then(std::move(done));
}
void FadeOut(Graphic& image, Action done) { Tween::fade(image, 0, kFadeTime).then(std::move(done)); }
void FadeCanvasGroup(FadeGroup& group, Action done) {
  Tween::fade(group, 0, kFadeTime).then(std::move(done));
}

void AnimateFillAmount(Image& image, float target) { Tween::fill(image, target, 0.4f); }

void BlinkImage(Graphic& image) {
  Tween::fade(image, 0.1f, kFadeTime).ease(Ease::Linear).loop(-1, Loop::Yoyo);
}

// With Loop::Add, a loop starts where the last one ended: 90 degrees and 4 loops make a full turn.
void RotateLoop(Node& element, float degrees, int loops, float duration) {
  Tween::turn(element, degrees, duration).ease(Ease::Linear).loop(loops, Loop::Add);
}

bool IsPopupScaling() { return Tweens::running(kPopupScaling); }
bool IsStateTransitioning() { return Tweens::running(kStateTransition); }
bool IsTweening(std::string_view id) { return Tweens::running(id); }

// What an end leads to has only begun, and goes on.
void KillAllTweens() {
  // Listed before the endings are completed, so that tweens which those ends start aren't killed
  // below.
  auto moving = Tweens::moving();
  // The list is emptied before the loop, as the ends may enter new tweens in it.
  for (auto& ending : std::exchange(endings, {})) ending.tween.complete();
  for (auto& tween : moving) tween.kill();
}
void KillAllTweens(Node& element) { Tweens::killOn(element); }

void EndsAnyway(const Tween& tween) { remember(tween, {}); }

}  // namespace UiAnimations

void PopupAnimations::KillAllTweens(Node&) { UiAnimations::KillAllTweens(); }

}  // namespace velmora
