/*
 * Picks a page's first undone step, waits until its target is in view and at rest, then raises it
 * over a cover, with a bubble and a shine if the step has them. SelectTutorial enters the id in
 * waiting_ and starts showTutorial, which moves the step on to shown_. From there it goes through
 * TutorialCompleted, which records it in TutorialProgressFile, or through postpone, which records
 * nothing. Both erase it from shown_ before they call takeOff, since the cover and the back lock
 * follow the steps that remain.
 */
#include "ui/tutorial_manager.h"

#include <algorithm>

#include "analytics/analytics_manager.h"
#include "core/clock.h"
#include "core/localization.h"
#include "engine/controls/input.h"
#include "engine/graphic.h"
#include "engine/image.h"
#include "engine/layout.h"
#include "model/local_player.h"
#include "ui/guide_view.h"
#include "ui/hierarchy_utils.h"
#include "ui/scene_navigator.h"
#include "ui/tutorial_progress_file.h"
#include "ui/ui_animations.h"
#include "ui/widgets/effects.h"

namespace velmora {
namespace {

const Registered<Tutorial> tutorialType("Tutorial");
const Registered<TutorialManager> managerType("TutorialManager");

// If the cover's order were the higher one, it would darken the target and take its taps.
constexpr int kCoverOrder = 9, kTargetOrder = 10;
constexpr Color kDark = Color::fromBytes(0, 0, 0, 150), kClear{0, 0, 0, 0};

struct ClickTrigger : Component, Touchable {
  Action action;
  void clicked(const Touch&) override { action(); }
};

struct SlowTurn : Component {
  void update() override { node().setTurn(node().turn() - 15 * static_cast<float>(Clock::frame())); }
};

// The longer side counts, but at least 300: a target of 400 by 120 gets a shine of 520 by 600, one
// of 100 by 80 gets 390 by 450.
Node& addShine(Node& target) {
  const Vec2 size = target.size();
  const float side = std::max({size.x, size.y, 300.0f});
  Node& shine = target.add("ShiningObject");
  shine.setSizeDelta({side * 1.3f, side * 1.5f});
  shine.add<LayoutWish>().ignored = true;
  auto& image = shine.add<Image>();
  image.setPicture("Images/tutorial/shine");
  image.setAlpha(0.3f);
  image.touchable = false;
  shine.add<SlowTurn>();
  return shine;
}

}  // namespace

void Tutorial::describe(Describe& t) {
  using T = Tutorial;
  t.members<&T::id, &T::dependentToId, &T::tutorialObjectName, &T::hasTrigger, &T::isShining, &T::hasGuide,
            &T::titleKey, &T::descriptionKey, &T::arrowDirection, &T::guideDirection, &T::isForce,
            &T::analyticEventName>();
}

void TutorialManager::describe(Describe& t) {
  t.members<&TutorialManager::sceneTutorialObjects, &TutorialManager::guideView>();
}

bool TutorialManager::PassedTut(const std::string& id) { return TutorialProgressFile::Passed(id); }

std::vector<Tutorial*> TutorialManager::sceneTutorials() const {
  std::vector<Tutorial*> all;
  for (auto* component : node().components())
    if (auto* step = dynamic_cast<Tutorial*>(component)) all.push_back(step);
  return all;
}

// Candidates that the page lacks or that are done are passed over, and the first one left decides.
// With "0" done, {"0", "1"} comes to "1"; if "1" depends on an undone "5", nothing is shown, even
// when a later candidate could be.
void TutorialManager::SelectTutorial(const Candidates& candidates, bool isAcceptor,
                                     const std::string& gameId) {
  currTutorial_ = nullptr;
  const auto all = sceneTutorials();
  for (const auto& [id, action] : candidates) {
    const auto step = std::find_if(all.begin(), all.end(), [&](auto* t) { return t->id == id; });
    if (step == all.end() || PassedTut(id)) continue;
    const std::string& before = (*step)->dependentToId;
    if (!before.starts_with('-') && !PassedTut(before)) return;
    const Ref<Node> target = targetOf(**step);
    if (target && target->shown()) currTutorial_ = *step;
    if (!node().shown()) return;  // whoever leads back to the page offers it again
    // Without this check, a step that is offered again while it is shown would be lifted a second
    // time.
    if (std::ranges::count(waiting_, id) ||
        std::ranges::any_of(shown_, [&](auto& s) { return s.step == *step; }))
      return;
    hasActiveTutorial_ = true;
    waiting_.push_back(id);
    start(showTutorial(*step, action, isAcceptor, gameId));
    return;
  }
}

Ref<Node> TutorialManager::targetOf(const Tutorial& step) const {
  for (const auto& object : sceneTutorialObjects)
    if (object && object->name == step.tutorialObjectName) return object;
  return {};
}

// Which is to be read first.
bool TutorialManager::liesUnderPopup() const {
  using enum NavigationEntryType;
  const auto& open = SceneNavigator::navigationStack;
  return !open.empty() && (open[0].type == Popup || open[0].type == ClonedPopup) && open[0].component &&
         !SceneNavigator::IsOnTop(*this);
}

// The arguments are taken by value because the routine sleeps over frames, when SelectTutorial's
// references may have ended.
Routine TutorialManager::showTutorial(Ref<Tutorial> step, Action done, bool isAcceptor, std::string gameId) {
  Shown shown{.step = step, .done = done, .target = targetOf(*step)};
  if (!shown.target) co_return;
  // The bubble's place depends on where its page comes to rest, and a page that opens or returns begins to
  // slide only after this.
  do co_await endOfFrame();
  while (shown.target &&
         (!shown.target->shown() || liesUnderPopup() || UiAnimations::IsStateTransitioning()));
  // Postpone and disabled() cancel a waiting step by taking its id out of waiting_, which is
  // noticed here. The id is erased before the other checks, so a step given up here can be offered
  // again.
  const bool wanted = std::erase(waiting_, step->id) > 0;
  if (!wanted || !shown.target || PassedTut(step->id)) co_return;

  shown.page =
      SceneNavigator::navigationStack.empty() ? nullptr : SceneNavigator::navigationStack[0].component;
  // lift fills in the parts it adds, so the copy goes into shown_ only afterwards. The lock and
  // the cover come later still because they read shown_.
  lift(shown);
  shown_.push_back(shown);
  currTutorial_ = step;
  SceneNavigator::LockBack(*this, forced());
  coverScreen();
  report(*step, isAcceptor, gameId);
}

// Over the cover, with a bubble and a shine of its own.
void TutorialManager::lift(Shown& shown) {
  Node& target = *shown.target;
  const Tutorial& step = *shown.step;
  if (step.hasTrigger) {
    auto& trigger = target.add<ClickTrigger>();
    trigger.action = {
        this, [id = step.id, done = shown.done](TutorialManager& self) { self.TutorialCompleted(id, done); }};
    shown.trigger = trigger;
  }
  // A target with a canvas of its own keeps it and its order. Only one added here is noted, so
  // takeOff doesn't remove what the target had before.
  if (!target.get<Canvas>()) {
    auto& canvas = target.add<Canvas>();
    canvas.setOrder(kTargetOrder);
    shown.canvas = canvas;
  }
  if (step.isShining) shown.shine = addShine(target);
  if (!step.hasGuide) return;
  shown.guide = HierarchyUtils::Duplicate(*guideView, target);
  auto text = [](const std::string& key) { return key.empty() ? "" : Localization::GetText(key); };
  auto& guide = shown.guide->need<GuideView>();
  guide.CreateGuide(text(step.titleKey), text(step.descriptionKey), step.arrowDirection);
  guide.PlaceBeside(step.guideDirection);
}

bool TutorialManager::forced() const {
  return std::ranges::any_of(shown_, [](auto& s) { return s.step->isForce; });
}

// One cover for all steps on the screen. It belongs to the page, and comes and goes with it.
void TutorialManager::coverScreen() {
  if (shown_.empty()) {
    if (cover_) cover_->destroy();
    return;
  }
  if (!cover_) {
    cover_ = node().add("FakeBkg");
    cover_->add<LayoutWish>().ignored = true;
    cover_->add<Canvas>().setOrder(kCoverOrder);
    cover_->add<CanvasCameraAsigner>();
    cover_->add<Image>();
    // A tap beside the targets completes the step that has been shown longest, so two steps take
    // two taps. One forced step among them blocks this for all.
    cover_->add<ClickTrigger>().action = {this, [](TutorialManager& self) {
                                            if (self.forced() || self.shown_.empty()) return;
                                            const Shown first = self.shown_[0];
                                            self.TutorialCompleted(first.step->id, first.done);
                                          }};
  }
  // Set on every call, as a forced step can come or go while the cover stays.
  cover_->need<Image>().setColor(forced() ? kDark : kClear);
}

// The step must be out of shown_ by now, or its isForce would still count. Parts that it never had
// are empty and skipped.
void TutorialManager::takeOff(const Shown& gone) {
  SceneNavigator::LockBack(*this, forced());
  coverScreen();
  for (const auto& part : {gone.guide, gone.shine})
    if (part) part->destroy();
  for (const auto& part : {gone.trigger, gone.canvas})
    if (part) part->node().remove(*part);
}

// What a step points at can go, with a game that has ended for instance. The step comes another time.
void TutorialManager::update() {
  // One step per frame at most; when there is none, postpone gets end() and returns.
  postpone(std::ranges::find_if(shown_, [](auto& s) { return !s.target || !s.target->shown(); }));
}

void TutorialManager::Postpone(const std::string& id) {
  std::erase(waiting_, id);
  postpone(std::ranges::find_if(shown_, [&](auto& s) { return s.step->id == id; }));
}

void TutorialManager::postpone(std::vector<Shown>::iterator step) {
  if (step == shown_.end()) return;
  const Shown gone = *step;
  shown_.erase(step);
  takeOff(gone);
  if (currTutorial_ == gone.step) currTutorial_ = nullptr;
}

void TutorialManager::TutorialCompleted(const std::string& id, Action action) {
  // Recorded first, so that an action that offers steps again finds this one done.
  TutorialProgressFile::Set(id, true);
  const auto all = sceneTutorials();
  const auto current = std::find(all.begin(), all.end(), currTutorial_.get());
  // Moves on by the order of the components on the page: from "1" among "0", "1", "2" to "2", and
  // from the last to none.
  currTutorial_ = current == all.end() || current + 1 == all.end() ? nullptr : *(current + 1);

  const auto found = std::ranges::find_if(shown_, [&](auto& s) { return s.step->id == id; });
  if (found != shown_.end()) {
    const Shown gone = *found;
    shown_.erase(found);
    takeOff(gone);
    // The tap that completed the step may have pressed that button, too.
    const bool stillThere =
        !SceneNavigator::navigationStack.empty() && SceneNavigator::navigationStack[0].component == gone.page;
    // Has to come after takeOff, which renews the back lock from the steps that are left.
    if (gone.step->tutorialObjectName == "Back Button" && stillThere) SceneNavigator::Back();
  }
  action();
}

// Whoever leads back to the page offers what suits it then.
void TutorialManager::disabled() {
  // Emptied first, so that routines still asleep find their step no longer wanted.
  waiting_.clear();
  while (!shown_.empty()) postpone(shown_.begin());
}

// IsAcceptor is sent only when true and GameID only when there is one. The event for "10- Info
// Button Highlight" is "Tutorial 10- Info Button Highlight".
void TutorialManager::report(const Tutorial& step, bool isAcceptor, const std::string& gameId) const {
  Form form{{"PlayerId", LocalPlayer::GetInstance().id}};
  if (isAcceptor) form.add("IsAcceptor", true);
  if (!gameId.empty()) form.add("GameID", gameId);
  AnalyticsManager::LogParamedEvent("Tutorial " + step.analyticEventName, form);
  if (step.analyticEventName == "1- Start First Game Highlight")
    AnalyticsManager::LogMilestone("TutorialStart", true);
  if (step.analyticEventName == "10- Info Button Highlight")
    AnalyticsManager::LogMilestone("TutorialEnd", true);
}

}  // namespace velmora
