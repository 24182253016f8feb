/*
 * Keeps the history of scenes, pages and popups in navigationStack, with the top at its front, and
 * decides what may open and where a step back leads. An opening first forgets destroyed entries,
 * then checks whether it has to be refused, and only then changes the stack. Pages go through push
 * and popups through pushPopup, while the helpers in moves show, slide and dismiss the nodes. A
 * default view is an entry of its own above its page, so much of the code looks one entry deeper
 * when one is on top. Scene entries hold a name and no component.
 */
#include "ui/scene_navigator.h"

#include <algorithm>
#include <typeinfo>
#include <vector>

#include "core/log.h"
#include "engine/controls/input.h"
#include "engine/describe.h"
#include "engine/graphic.h"
#include "engine/preferences.h"
#include "ui/hierarchy_utils.h"
#include "ui/loading.h"
#include "ui/navigation_moves.h"
#include "ui/popup_view.h"
#include "ui/ui_animations.h"

namespace velmora::SceneNavigator {
namespace {

using Type = NavigationEntryType;
using namespace moves;

// Above the bars of a page (up to 8) and first steps (9 to 11), below the loading overlay (100).
constexpr int kPopupOrder = 20;

// A page or popup can be destroyed by others than the navigator, with its parent for instance.
void forgetTheDead() {
  // Runs before the stack is searched, since nodeOf needs a live component. Scene entries have
  // none and are kept.
  std::erase_if(navigationStack, [](auto& e) { return !isScene(e) && !e.component; });
}

// Each is taken off before it is dismissed, as dismiss would otherwise find it still seen. There
// is no closing animation.
void CloseTopPopups() {
  while (!navigationStack.empty() && isPopup(navigationStack.front())) dismiss(take(0));
}

// A jump lands directly above the entry with its key.
Entries CollapseBelowJump() {
  Entries dropped;
  while (navigationStack.size() > 2) {
    // With a jump of key k above X, a page of key k and a scene, X goes and the other three
    // remain. Another jump is dropped even when its key matches.
    const auto& below = navigationStack[1];
    if (isScene(below) || (below.type != Type::JumpedState && below.jumpKey == navigationStack[0].jumpKey))
      break;
    dropped.push_back(take(1));
  }
  return dropped;
}

// The same page again is no more than a second tap.
bool IsAlreadyOpen(const Component& wanted) {
  // Under a default view the page itself is compared. Names count, because openCopy passes the
  // original while the stack holds its copy.
  const size_t at = !navigationStack.empty() && navigationStack[0].isDefaultView;
  if (at >= navigationStack.size() || isScene(navigationStack[at])) return false;
  const Component& open = *navigationStack[at].component;
  const std::string& name = wanted.node().name;
  if (open.node().name != name) return false;
  if (typeid(open) != typeid(wanted))
    Log::warning("'" + name + "' stays closed: another page of that name is open");
  return true;
}

// Nothing opens within a page that the player has left meanwhile, perhaps by a link while a reply was on its
// way.
bool hasBeenLeft(Node* place) {
  // A page covered by others can be inactive too, but it has an entry and will come back. A hidden
  // or leaving ancestor without one refuses the opening.
  auto isOpen = [](const Node& node) {
    return std::ranges::any_of(navigationStack, [&](auto& e) { return e.component && &nodeOf(e) == &node; });
  };
  for (; place; place = place->parent())
    if ((!place->active() || isLeaving(place)) && !isOpen(*place)) return true;
  return false;
}

NavigationEntry entryOf(Type type, Component& page, const PageOptions& options) {
  const auto& stack = navigationStack;
  // A default view takes the order of its page, which is still on top at this point. Above a page
  // of order 3 it has 3 too, so later slides compare the right numbers.
  const bool isPartOfPage = options.isDefaultView && !stack.empty() && !isScene(stack[0]);
  return {.type = type,
          .jumpKey = options.jumpKey,
          .component = page,
          .isDefaultView = options.isDefaultView,
          .order = isPartOfPage ? stack[0].order : options.order,
          .bars = options.bars,
          .onBackAction = options.onBackAction.pinned()};
}

Component* push(Type type, Component& page, const PageOptions& options) {
  navigationStack.push_front(entryOf(type, page, options));
  const bool overScene = navigationStack.size() < 2 || isScene(navigationStack[1]);
  if (overScene || options.isDefaultView) {
    // Ends the slide that is taking this page away, so that its last steps don't run after the
    // page has been shown again.
    if (isLeaving(&page.node())) Tweens::complete("StateTransition");
    if (!overScene) nodeOf(navigationStack[1]).setActive(true);
    page.node().setActive(true);
    stays(page.node());
    showBars(0);
  } else {
    // A copy, because CollapseBelowJump may take this very entry off the stack before showTop uses
    // it.
    const NavigationEntry before = navigationStack[1];
    showTop(before, type == Type::JumpedState ? CollapseBelowJump() : Entries(), true);
  }
  return &page;
}

// The copy's own component for the given one.
Component* copy(const Component& original, Node* parent) {
  Node& from = original.node();
  Node& made = parent ? HierarchyUtils::Duplicate(from, *parent) : HierarchyUtils::Duplicate(from);
  if (parent) {
    made.setLocalPosition({0, 0});
    made.setScale({1, 1});
  }
  const auto components = from.components();
  // The third component of the original is matched with the third of the copy, which needs both
  // lists in the same order.
  const auto index = std::find(components.begin(), components.end(), &original) - components.begin();
  return made.components()[static_cast<size_t>(index)];
}

// ---- Popups

// Over everything that was open before, wherever it hangs in the tree.
void raise(Node& popup) {
  // Has to run before the new entry is pushed, since it reads the popup below: the first gets 20,
  // one over it 21.
  int order = kPopupOrder;
  if (!navigationStack.empty() && isPopup(navigationStack[0]))
    if (auto* below = nodeOf(navigationStack[0]).get<Canvas>()) order = std::max(order, below->order() + 1);
  auto* canvas = popup.get<Canvas>();
  (canvas ? *canvas : popup.add<Canvas>()).setOrder(order);
}

Component* pushPopup(Type type, Component& popup, Ref<Node> content, const Action& onBackAction) {
  Node& node = popup.node();
  if (!content) content = node.child("Box");  // as the template "popup_frame" calls it
  Input::focus(nullptr);  // keys are no longer meant for what lies below, the back key least of all
  raise(node);
  stays(node);
  PopupAnimations::OpenPopup(content ? *content : node);
  node.setActive(true);
  navigationStack.push_front(
      {.type = type, .component = popup, .tweenContent = content, .onBackAction = onBackAction.pinned()});
  return &popup;
}

void closePopup(size_t index) {
  NavigationEntry entry = take(index);
  const Action onBackAction = std::exchange(entry.onBackAction, {});
  leaves(nodeOf(entry));
  PopupAnimations::ClosePopup(entry.tweenContent ? *entry.tweenContent : nodeOf(entry),
                              Action([entry] { dismiss(entry); }));
  // The entry is off the stack by now, so both callbacks may open the next popup while this one is
  // still closing.
  onBackAction();
  if (auto* view = nodeOf(entry).get<PopupView>()) view->closed();
}

// ---- Scenes

void RecordScene(const std::string& name) {
  if (Stage::get().sceneName() == name) return;
  // Only scene entries outlive a change, and the main scene starts the history afresh. The name on
  // top isn't added twice: on the way back the older entry is there already.
  std::erase_if(navigationStack, [](auto& e) { return !isScene(e); });
  if (name == MainSceneName) navigationStack.clear();
  if (navigationStack.empty() || navigationStack[0].sceneName != name)
    navigationStack.push_front({.sceneName = name});
}

// Lives above the scenes, so that it sees the next one arrive.
struct SceneChange : Component {
  Routine change(std::string name) {
    Loading::SetActive(true);
    const auto load = Stage::get().loadLater(name);
    // ready() may hold for several frames; repeated activation still leaves one entry, since the
    // name is then on top. A failed load ends the loop too, and the overlay goes.
    while (!load->done() && !load->failed()) {
      if (load->ready()) ActivateLoadedScene(*load, name);
      co_await nextFrame();
    }
    Loading::SetActive(false);
  }
};

// ---- The way back

bool loadingFreezes() {
  const auto& s = navigationStack;
  return (!s.empty() && s[0].jumpKey == LoadingFreezeKey) ||
         (s.size() > 1 && s[1].jumpKey == LoadingFreezeKey && s[0].type != Type::ClonedPopup);
}

bool atMainView() {
  const auto& s = navigationStack;
  return s.size() > 1 && s[0].isDefaultView && isScene(s[1]) && s[1].sceneName == MainSceneName;
}

// Each names its owner.
std::vector<Ref<Component>> locks;

// What a page says of shakes. Without a word, they count unless the player has jumped there, as to a tab.
struct Shake : Component {
  bool allowed = true;
  static void describe(Describe& t) { t.members<&Shake::allowed>(); }
};
const Registered<Shake> shakeType("Shake");

}  // namespace

Component* detail::openPage(Type type, Component* page, const PageOptions& options) {
  forgetTheDead();
  if (!page || IsAlreadyOpen(*page) || hasBeenLeft(page->node().parent())) return nullptr;
  CloseTopPopups();
  auto& stack = navigationStack;
  // The popups are gone by now, so the wanted page may be on top again or just below its default
  // view. It then keeps its node and gets a new entry.
  if (const size_t at = !stack.empty() && stack[0].isDefaultView;
      at < stack.size() && stack[at].component == page) {
    if (at) dismiss(take(0));
    stack[0] = entryOf(type, *page, options);  // it lay below those popups, and begins anew where it is
    showBars(0);
    return page;
  }
  if (!options.isDefaultView || stack.empty() || !stack[0].isDefaultView) return push(type, *page, options);
  const NavigationEntry before = take(0);  // a page shows one such view at a time
  push(type, *page, options);
  // Dismissed after the push: if the same view was opened again, it is found on the stack and
  // stays.
  dismiss(before);
  return page;
}

Component* detail::openCopy(Component* original, Ref<Node> parent, const PageOptions& options) {
  forgetTheDead();
  // A reference that was never set differs from one whose node has died.
  const bool isLate = !parent && parent != Ref<Node>();  // its scene has ended before the reply came
  if (!original || isLate || (!options.force && IsAlreadyOpen(*original))) return nullptr;
  Node* place = parentThatStays(parent.get());
  if (hasBeenLeft(place)) return nullptr;
  CloseTopPopups();
  return push(Type::ClonedMainState, *copy(*original, place), options);
}

Component* detail::openPopup(Component* popup, Ref<Node> tweenContent, Action onBackAction) {
  forgetTheDead();
  if (!popup || IsAlreadyOpen(*popup)) return nullptr;
  std::erase_if(navigationStack, [&](auto& e) { return e.component == popup; });  // it comes to the top
  return pushPopup(Type::Popup, *popup, tweenContent, onBackAction);
}

Component* detail::openPopupCopy(Component* original, Ref<Node> parent, Ref<Node> tweenContent,
                                 Action onBackAction) {
  forgetTheDead();
  if (!original || (parent.kept() && !parent) || IsAlreadyOpen(*original)) return nullptr;
  Node* place = parentThatStays(parent.get());
  Component* popup = copy(*original, place && place->shown() ? place : &Stage::get().root());
  const Node& node = popup->node();
  if (node.anchorMin() == Vec2{0, 0} && node.anchorMax() == Vec2{1, 1})
    HierarchyUtils::CoverScreen(popup->node());
  // The given node belongs to the original; its counterpart in the copy is looked up by name, and
  // without one pushPopup falls back to the box.
  Node* content = tweenContent ? popup->node().child(tweenContent->name) : nullptr;
  return pushPopup(Type::ClonedPopup, *popup, content, onBackAction);
}

void OpenScene(const std::string& sceneName) {
  RecordScene(sceneName);
  Stage::get().load(sceneName);
}

void OpenAsyncScene(const std::string& sceneName) {
  auto& change = Stage::get().single<SceneChange>("SceneNavigator");
  change.start(change.change(sceneName));
}

void ActivateLoadedScene(SceneLoad& load, const std::string& sceneName) {
  // Recorded before the scene may start, so that the old pages are cleared first and those that
  // the new scene opens land above its entry.
  RecordScene(sceneName);
  load.allow();
}

void ChangeBars(const Component& page, const Bars& bars) {
  for (auto& entry : navigationStack)
    if (entry.component && &nodeOf(entry) == &page.node()) {
      entry.bars = bars;
      return showBars(0);
    }
}

void ShowBars() { showBars(0); }

void LockBack(Component& owner, bool locked) {
  // Removed first in either case, so that locking twice leaves one lock and a single unlock is
  // enough.
  std::erase_if(locks, [&](auto& lock) { return !lock || lock == &owner; });
  if (locked) locks.push_back(owner);
}

bool IsBackLocked() {
  const auto& stack = navigationStack;
  const Node* popup = !stack.empty() && isPopup(stack[0]) && stack[0].component ? &nodeOf(stack[0]) : nullptr;
  // A lock counts while its owner is shown and not leaving. With a popup on top it must also lie
  // within that popup, so a locked page below doesn't keep the popup open.
  return std::ranges::any_of(locks, [&](auto& lock) {
    if (!lock || !lock->node().shown()) return false;
    Node* owner = &lock->node();
    return parentThatStays(owner) == owner && (!popup || owner->within(*popup));
  });
}

void Back() {
  forgetTheDead();
  auto& stack = navigationStack;
  if (stack.empty() || loadingFreezes() || stack[0].type == Type::FrozenState || atMainView() ||
      IsBackLocked())
    return;
  if (isPopup(stack[0])) return closePopup(0);

  // A default view goes together with the page or scene that shows it.
  const size_t at = stack[0].isDefaultView;
  // Default view, game scene and main scene, say: the first two go, and the scene whose name is
  // now on top is loaded.
  if (at && stack.size() > 2 && isScene(stack[2])) {
    take(0), take(0);
    return OpenAsyncScene(stack[0].sceneName);
  }
  if (stack.size() < at + 2) return;
  const NavigationEntry current = stack[at], below = stack[at + 1];
  if (isScene(below)) {  // no page to return to, but perhaps a scene
    // A page of another type directly over a scene has nowhere to go back to and stays.
    if (!isScene(current) && current.type != Type::SubState) return;
    for (size_t i = 0; i <= at; ++i) dismiss(take(0));
    return OpenAsyncScene(below.sceneName);
  }
  Entries dropped;
  // CollapseBelowJump expects the jump on top, so the default view goes first. Pages skipped by
  // the jump are dismissed at once; the view and the jump itself are left to showTop.
  if (at) dropped.push_back(take(0));
  if (current.type == Type::JumpedState)
    for (auto& entry : CollapseBelowJump()) dismiss(entry);
  dropped.push_back(take(0));
  // Belongs to the entry returned to, not to the one left. It is copied, as the action may itself
  // change the stack.
  const Action onBackAction = stack[0].onBackAction;
  showTop(current, std::move(dropped), true);
  onBackAction();
}

void BackTo(const std::string& jumpKey, bool immediate) {
  if (UiAnimations::IsStateTransitioning()) return;
  forgetTheDead();
  CloseTopPopups();
  if (jumpKey.empty()) return;
  auto& stack = navigationStack;
  const auto found = std::find_if(stack.begin(), stack.end(), [&](auto& e) {
    return e.type != Type::JumpedState && e.jumpKey == jumpKey;
  });
  if (found == stack.end()) return;
  // From the entry itself the way leads to the one below it.
  const size_t target = std::max<size_t>(static_cast<size_t>(found - stack.begin()), 1);
  if (target >= stack.size() || isScene(stack[target])) return;
  Entries dropped;
  for (size_t i = 0; i < target; ++i) dropped.push_back(take(0));
  const NavigationEntry current = dropped[0];
  const Action onBackAction = stack[0].onBackAction;
  showTop(current, std::move(dropped), !immediate);
  onBackAction();
}

void BackFrom(const Component& popup) {
  if (!popup.node().alive() || parentThatStays(&popup.node()) != &popup.node()) return;  // it has been closed
  forgetTheDead();
  const auto& stack = navigationStack;
  // A part of a popup closes that popup even when others lie over it; for anything else the
  // ordinary way back is taken.
  size_t at = 0;
  while (at < stack.size() && isPopup(stack[at]) && !popup.node().within(nodeOf(stack[at]))) ++at;
  if (at < stack.size() && isPopup(stack[at])) return closePopup(at);
  Back();
}

bool IsAtMainScreen() { return navigationStack.size() == 2 && atMainView() && !IsBackLocked(); }

bool IsOnTop(const Component& part) {
  const auto& stack = navigationStack;
  return !stack.empty() && stack[0].component && part.node().within(nodeOf(stack[0]));
}

std::string GetCurrentStateName() {
  if (navigationStack.empty() || !navigationStack[0].component) return "";
  return nodeOf(navigationStack[0]).name;
}

void ClearStack() { navigationStack.clear(); }

bool IsShakeAllowed() {
  if (Preferences::getText("shakeStatus", "on") != "on") return false;
  if (navigationStack.size() < 2) return true;
  const auto& top = navigationStack[0];
  if (Loading::IsActive() || loadingFreezes() || top.type == Type::FrozenState || IsBackLocked())
    return false;
  const auto* shake = top.component ? nodeOf(top).get<Shake>() : nullptr;
  return shake ? shake->allowed : !isPopup(top) && top.type != Type::JumpedState;
}

}  // namespace velmora::SceneNavigator
