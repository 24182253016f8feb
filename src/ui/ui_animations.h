#pragma once
#include <string_view>

#include "engine/image.h"
#include "engine/label.h"
#include "engine/tween.h"

// The movements that all screens share. Each returns at once; `done`, where there is one, runs after its end.
namespace velmora::UiAnimations {

// A popup's box grows or shrinks in 0.1 s. Closing hides it after `done`; opening ends a closing that still
// runs.
void OpenPopup(Node& element, Action done = {});
void ClosePopup(Node& element, Action done = {});
// Up a little, then off the screen: down with direction -1, up with 1.
void ClosePopupYoyoAnimation(Node& element, int direction, Action done = {});
// The same without the rise.
void AnimateScreenYPosOutOfScreen(Node& element, int direction, Action done = {});

// One screen pushes the other out in 0.2 s: to the left, or to the right when `reverse`. The one that has
// left is hidden and back in its place. A page that lies inside the other one moves alone.
void StateTransition(Node& current, Node& next, bool reverse, Action done = {});

// What lies over both: it comes beside the next one or goes with the one before, to the left with direction
// -1, to the right with 1, at once with 0.
void ComeWithPage(Node& element, int direction);
void LeaveWithPage(Node& element, int direction);

void ShowQuestion(Node& card, Action done = {});  // flies in from the left
void HideQuestion(Node& card, Action done = {});  // and out to the right
void TweenPopularAnswerChoce(Node& bar, float width, Action done = {});
void ShowAnswerBoxes(FadeGroup& leftGroup, Node& leftContainer, Node& rightContainer, FadeGroup& rightGroup);

void ShowTabbar(Node& element, Action done = {});
void HideTabbar(Node& element, Action done = {});
void SlideAnchoredX(Node& element, float x, Action done, float duration);
// The cells of a list slide 90 aside to show what lies beside them. All cells share one rest position.
void SelectPlayerCell(Node& background, Action done = {});
void UnselectPlayerCell(Node& background, Action done = {});

void BeatUI(Node& element, Action done = {});  // one beat, after a second
void Pop(Node& element);                       // catches the eye once
void ScaleUpAndFadeAway(Node& element, FadeGroup& content, Action done, float duration, float scale);
void FadeIn(Graphic& image, Action done = {});
void FadeOut(Graphic& image, Action done = {});
void FadeCanvasGroup(FadeGroup& group, Action done = {});
void AnimateFillAmount(Image& image, float target);
void BlinkImage(Graphic& image);  // without end
// `degrees` further with every loop; -1: without end.
void RotateLoop(Node& element, float degrees, int loops, float duration);

bool IsPopupScaling();
bool IsStateTransitioning();
bool IsTweening(std::string_view id);

// Stops everything that moves where it is, without its `done`. Only pages, popups and questions on their way
// still come and go, at once.
void KillAllTweens();
void KillAllTweens(Node& element);
// For a tween whose end the game can't do without: KillAllTweens completes it.
void EndsAnyway(const Tween& tween);

}  // namespace velmora::UiAnimations

namespace velmora::PopupAnimations {

using UiAnimations::ClosePopup;
using UiAnimations::FadeCanvasGroup;
using UiAnimations::HideQuestion;
using UiAnimations::HideTabbar;
using UiAnimations::OpenPopup;
using UiAnimations::RotateLoop;
using UiAnimations::ScaleUpAndFadeAway;
using UiAnimations::ShowQuestion;
using UiAnimations::ShowTabbar;
using UiAnimations::SlideAnchoredX;
using UiAnimations::StateTransition;
using UiAnimations::TweenPopularAnswerChoce;
// Those of everything, whatever the element.
void KillAllTweens(Node& element);

}  // namespace velmora::PopupAnimations
