#pragma once
#include <deque>
#include <optional>
#include <string>
#include <type_traits>

#include "engine/stage.h"
#include "ui/bars/bars.h"

namespace velmora {

enum class NavigationEntryType {
  Scene,
  ClonedMainState,  // a copy of a page, destroyed when it is left
  MainState,        // this and the next two stand in the scene and are shown and hidden
  SubState,         // opened from within another page
  JumpedState,      // reached by a jump, such as a tab: what lay between it and its base is dropped
  FrozenState,      // the back key can't leave it
  ClonedPopup,
  Popup,
};

struct NavigationEntry {
  NavigationEntryType type = NavigationEntryType::Scene;
  std::string sceneName;     // of scenes
  std::string jumpKey;       // for BackTo and jumps
  Ref<Component> component;  // what is shown; none for scenes
  Ref<Node> tweenContent;    // a popup's box that grows and shrinks in place of the whole popup
  bool isDefaultView = false;
  int order = -1;
  std::optional<Bars> bars;
  Action onBackAction;
};

// How a page is opened. All of it may be left out.
struct PageOptions {
  // What its scene or page shows first: it comes without a slide, and back skips it.
  bool isDefaultView = false;
  std::string jumpKey;
  std::optional<Bars> bars;  // otherwise it keeps those of the page below
  Action onBackAction;       // each time that back returns to the page
  bool force = false;        // for copies: also when one is open
  // Its place in the row of tabs, from left to right. A default view has that of its page.
  int order = -1;
};

// The way between scenes, pages and popups, and what the back key undoes: one stack.
//
//   SceneNavigator::OpenSubState(friends, {.jumpKey = "Friends", .onBackAction = {this, &Party::Refresh}});
//   if (auto* popup = SceneNavigator::OpenClonedPopup(template_, parent)) popup->Setup(...);
//
// Openers take a component, a reference to one, or an object together with the wanted type:
// OpenPopup<PopupView>(node). They give back what they opened, or none when it is open already, or within a
// page that has been left: then the caller has nothing to set up. Opening a page drops the popups on top of
// the one before it; popups lie on each other.
namespace SceneNavigator {

inline constexpr const char* MainSceneName = "Main Scene";
inline constexpr const char* LoadingFreezeKey = "LOADING_FREEZ_KEY";

inline std::deque<NavigationEntry> navigationStack;  // the first is on top

// ---- Pages
template <class T = void, class Page>
auto* OpenMainState(Page&& page, const PageOptions& options = {});
template <class T = void, class Page>
auto* OpenSubState(Page&& page, const PageOptions& options = {});
template <class T = void, class Page>
auto* OpenJumpedState(Page&& page, const PageOptions& options = {});
template <class T = void, class Page>
auto* OpenFrozenState(Page&& page, const PageOptions& options = {});
template <class T = void, class Page>
auto* OpenClonedState(Page&& original, Ref<Node> parent, const PageOptions& options = {});
// For an open page that wants other bars for a while.
void ChangeBars(const Component& page, const Bars& bars);
void ShowBars();  // those of the page on top again, after something else has stood in their place

// ---- Popups. `tweenContent` is the box that moves; of a template, the copy's child of that name.
// `onBackAction` runs when the popup is closed. Without a parent that is seen, a copy lies directly on the
// stage.
template <class T = void, class Popup>
auto* OpenPopup(Popup&& popup, Ref<Node> tweenContent, Action onBackAction = {});
template <class T = void, class Popup>
auto* OpenPopup(Popup&& popup, Action onBackAction = {});
template <class T = void, class Popup>
auto* OpenClonedPopup(Popup&& original, Ref<Node> parent, Ref<Node> tweenContent, Action onBackAction = {});
template <class T = void, class Popup>
auto* OpenClonedPopup(Popup&& original, Ref<Node> parent, Action onBackAction = {});

// ---- Scenes
void OpenScene(const std::string& sceneName);
void OpenAsyncScene(const std::string& sceneName);  // behind the loading overlay
// For a scene that the caller loads: notes it and lets it take its place. May be repeated.
void ActivateLoadedScene(SceneLoad& load, const std::string& sceneName);

// ---- The way back. While it is locked, only the popups that lie over the owner of the lock close. A lock
// counts as long as its owner is seen.
void LockBack(Component& owner, bool locked = true);
bool IsBackLocked();
void Back();
// To the entry with that key. Without one only the popups on top are closed. `immediate`: without a slide.
void BackTo(const std::string& jumpKey, bool immediate = false);
// For a popup's own buttons: closes it, on which others may lie by now, also while the way back is locked, or
// nobody could answer it. Nothing when it is closed already.
void BackFrom(const Component& popup);
bool IsAtMainScreen();                // nothing to go back from: offer to leave the game
bool IsOnTop(const Component& part);  // the page or popup that it is part of, with nothing over it
std::string GetCurrentStateName();
void ClearStack();
bool IsShakeAllowed();  // it may offer the choice of games now

namespace detail {

template <class T>
struct Target {
  using Type = T;
};
template <class T>
struct Target<T*> {
  using Type = T;
};
template <class T>
struct Target<Ref<T>> {
  using Type = T;
};
template <class Given>
using TargetOf = typename Target<std::remove_cvref_t<Given>>::Type;

template <class T, class Given>
using Wanted = std::conditional_t<std::is_void_v<T>, TargetOf<Given>, T>;

// The component to show; none when it is gone or was never set.
template <class T, class Given>
Component* part(Given& given) {
  Ref<TargetOf<Given>> target(given);
  static_assert(!std::is_same_v<T, Node>, "say which component is wanted: OpenPopup<PopupView>(node)");
  if (!target) return nullptr;
  if constexpr (std::is_same_v<TargetOf<Given>, Node>)
    return &target->template need<T>();
  else
    return target.get();
}

Component* openPage(NavigationEntryType type, Component* page, const PageOptions& options);
Component* openCopy(Component* original, Ref<Node> parent, const PageOptions& options);
Component* openPopup(Component* popup, Ref<Node> tweenContent, Action onBackAction);
Component* openPopupCopy(Component* original, Ref<Node> parent, Ref<Node> tweenContent, Action onBackAction);

}  // namespace detail

template <class T, class Page>
auto* OpenMainState(Page&& page, const PageOptions& options) {
  using Wanted = detail::Wanted<T, Page>;
  return dynamic_cast<Wanted*>(
      detail::openPage(NavigationEntryType::MainState, detail::part<Wanted>(page), options));
}
template <class T, class Page>
auto* OpenSubState(Page&& page, const PageOptions& options) {
  using Wanted = detail::Wanted<T, Page>;
  return dynamic_cast<Wanted*>(
      detail::openPage(NavigationEntryType::SubState, detail::part<Wanted>(page), options));
}
template <class T, class Page>
auto* OpenJumpedState(Page&& page, const PageOptions& options) {
  using Wanted = detail::Wanted<T, Page>;
  return dynamic_cast<Wanted*>(
      detail::openPage(NavigationEntryType::JumpedState, detail::part<Wanted>(page), options));
}
template <class T, class Page>
auto* OpenFrozenState(Page&& page, const PageOptions& options) {
  using Wanted = detail::Wanted<T, Page>;
  return dynamic_cast<Wanted*>(
      detail::openPage(NavigationEntryType::FrozenState, detail::part<Wanted>(page), options));
}
template <class T, class Page>
auto* OpenClonedState(Page&& original, Ref<Node> parent, const PageOptions& options) {
  using Wanted = detail::Wanted<T, Page>;
  return dynamic_cast<Wanted*>(detail::openCopy(detail::part<Wanted>(original), parent, options));
}
template <class T, class Popup>
auto* OpenPopup(Popup&& popup, Ref<Node> tweenContent, Action onBackAction) {
  using Wanted = detail::Wanted<T, Popup>;
  return dynamic_cast<Wanted*>(
      detail::openPopup(detail::part<Wanted>(popup), tweenContent, std::move(onBackAction)));
}
template <class T, class Popup>
auto* OpenPopup(Popup&& popup, Action onBackAction) {
  return OpenPopup<T>(std::forward<Popup>(popup), Ref<Node>(), std::move(onBackAction));
}
template <class T, class Popup>
auto* OpenClonedPopup(Popup&& original, Ref<Node> parent, Ref<Node> tweenContent, Action onBackAction) {
  using Wanted = detail::Wanted<T, Popup>;
  return dynamic_cast<Wanted*>(
      detail::openPopupCopy(detail::part<Wanted>(original), parent, tweenContent, std::move(onBackAction)));
}
template <class T, class Popup>
auto* OpenClonedPopup(Popup&& original, Ref<Node> parent, Action onBackAction) {
  return OpenClonedPopup<T>(std::forward<Popup>(original), parent, Ref<Node>(), std::move(onBackAction));
}

}  // namespace SceneNavigator
}  // namespace velmora
