/*
 * Lets a row of tabs choose among pages. A tap runs the tab's own action and then SelectTab, which
 * resets the look of all tabs, marks the chosen one and has MoveToTab swap the pages, at once or
 * by a slide. Tabs and pages are matched by index, so both lists need the same order. Touches are
 * switched off for the change and come back when an outgoing page is done or the controller is
 * disabled.
 */
#include "ui/bars/tab_controller.h"

#include <algorithm>

#include "core/localization.h"
#include "engine/describe.h"
#include "engine/image.h"
#include "engine/label.h"
#include "engine/tween.h"
#include "ui/ui_animations.h"

namespace velmora {

static const Registered<TabButton> buttonType("TabButton");
static const Registered<TabController> controllerType("TabController");

namespace {

constexpr float kPageOffset = 1200;
constexpr float kLabelTime = 0.2f;
constexpr float kFaint = 0.5f;

void showLabel(TabButton& button, float alpha, float scale) {
  auto* label = button.node().inChildren<Label>();
  if (!label) return;
  Tween::fade(*label, alpha, kLabelTime);
  Tween::scale(label->node(), {scale, scale}, kLabelTime);
}

void showMark(TabButton& button, bool shown) {
  if (Node* mark = button.node().child(1)) mark->setActive(shown);
}

}  // namespace

void TabButton::OnPointerClick() {
  // Runs even if this tab is chosen already, since SelectTab finds that out only afterwards.
  onTabClick_();
  tabController->SelectTab(*this);
}

void TabButton::describe(Describe& t) { t.optional<&TabButton::tabController>(); }

void TabController::started() {
  // Takes only x from the tab, so the bar keeps its own height.
  if (tabControllerBar && defaultTab)
    tabControllerBar->setLocalPosition({defaultTab->localPosition().x, tabControllerBar->localPosition().y});
}

// A slide that is cut off here might not reach the end that gives the touches back.
void TabController::disabled() { SetInputEnabled(true); }

void TabController::SetInputEnabled(bool enabled) {
  if (auto* canvas = node().inParents<Canvas>()) canvas->touchable = enabled;
}

void TabController::SelectTab(TabButton& button) {
  if (selectedTab_ == &button) return;
  const bool first = !selectedTab_;
  // The former tab is kept because MoveToTab derives the direction of the slide from it. At the
  // first choice it is empty.
  previousTab_ = std::exchange(selectedTab_, &button);
  // The scene shows this one already.
  if (first && defaultTab && defaultTab->name == button.node().name) return;
  // Dims the chosen tab too, so this must come before the steps that highlight it.
  AnimationReset();
  if (tabControllerBar) {
    Tween::moveLocalX(*tabControllerBar, button.node().localPosition().x, 0.2f);
  } else if (auto* ground = button.node().get<Image>()) {
    if (isShade)
      ground->setAlpha(1);
    else
      ground->setOn(true);
  }
  showMark(button, true);
  MoveToTab(button);
}

void TabController::AnimationReset() {
  for (auto& button : tabButtons) {
    showLabel(*button, kFaint, 1);
    auto* ground = button->node().get<Image>();
    if (!tabControllerBar && ground) {
      if (isShade)
        ground->setAlpha(kFaint);
      else
        ground->setOn(false);
    }
    showMark(*button, false);
  }
}

void TabController::MoveToTab(TabButton& button) {
  // Out of sight, as when a reply comes late, nothing might ever give the touches back.
  SetInputEnabled(objectsToSwap.size() < 2 || !node().shown());
  showLabel(button, 1, 1.1f);
  auto place = [&](const Ref<TabButton>& tab) {
    return std::ranges::find(tabButtons, tab) - tabButtons.begin();
  };
  // Without a former tab its place is -1, so the first choice counts as a move forward.
  const auto now = place(&button), before = previousTab_ ? place(previousTab_) : -1;
  // Left to right, going from tab 0 to tab 2 brings the page in from 1200, and going from 2 to 0
  // from -1200. In right-to-left languages the signs are swapped.
  const float from = (now > before) == Localization::IsLeftToRight() ? kPageOffset : -kPageOffset;
  for (size_t i = 0; i < objectsToSwap.size(); ++i) {
    Node& page = *objectsToSwap[i];
    // Each page but the chosen one counts as outgoing, not just the former tab's, so no other page
    // is left active.
    const bool in = static_cast<ptrdiff_t>(i) == now;
    if (in) page.setActive(true);
    if (isSlide) {
      slidePage(page, in, from, &button.node());
    } else if (!in) {
      page.setActive(false);
      SetInputEnabled(true);
    }
  }
}

void TabController::slidePage(Node& page, bool in, float from, Ref<Node> chosen) {
  Tweens::killOn(page);  // a slide that still runs would hide it at its end
  // Only the incoming page is put at the edge. The others leave from where they are, even if an
  // earlier slide stopped halfway.
  if (in) page.setX(from);
  // With from at 1200 the new page runs from 1200 to 0 and the others to -1200, so they move the
  // same way.
  Tween slide = Tween::moveX(page, in ? 0 : -from, slideDuration_);
  slide.named(kTransition).then({this, [in, chosen, moved = Ref<Node>(page)](TabController& tabs) {
                                   if (!in) {
                                     tabs.SetInputEnabled(true);
                                     moved->setActive(false);
                                   }
                                   tabs.onSlideFinished(chosen);
                                 }});
  UiAnimations::EndsAnyway(slide);
}

void TabController::describe(Describe& t) {
  using T = TabController;
  t.members<&T::tabButtons, &T::objectsToSwap, &T::isSlide, &T::isShade>()
      .optional<&T::tabControllerBar, &T::defaultTab>()
      .events<&T::onSlideFinished>();
}

}  // namespace velmora
