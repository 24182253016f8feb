/*
 * Carries out on the nodes what the navigator has decided on its stack, whose front is the top
 * entry. The caller changes navigationStack first; showTop then works out from it which pages
 * appear, which go at once and which stay until the slide has ended. Pages on their way out are
 * kept in one shared list, which also tells callers where new content may still be attached.
 */
#include "ui/navigation_moves.h"

#include <algorithm>

#include "engine/graphic.h"
#include "ui/bars/navbar.h"
#include "ui/bars/tab_bar.h"
#include "ui/ui_animations.h"

namespace velmora::SceneNavigator::moves {
namespace {

using Type = NavigationEntryType;

bool isCopy(const NavigationEntry& entry) {
  return entry.type == Type::ClonedMainState || entry.type == Type::ClonedPopup;
}

// The popups on top, the page below them, and those over which that lies.
bool isSeen(const Ref<Component>& shown) {
  // With a popup, a default view and its page on top, the walk passes the first two and ends at
  // the page; what lies further down doesn't count.
  for (const auto& entry : navigationStack) {
    if (entry.component == shown) return true;
    if (!isPopup(entry) && !entry.isDefaultView) return false;
  }
  return false;
}

std::vector<Ref<Node>> leaving;

void setControls(Node& node, bool on) {
  auto* group = node.get<FadeGroup>();
  // Without a group the controls work already, so one is added only to switch them off.
  if (!group && on) return;
  (group ? *group : node.add<FadeGroup>()).interactable = on;
}

// What moves when a page makes way for another one: the outermost open page around it that doesn't hold the
// other.
Node& movingPage(const NavigationEntry& from, const NavigationEntry& to, const Entries& dropped) {
  // The node grows outwards: if `from` lies in an open page A and `to` lies outside A, the whole
  // of A moves; if A holds both, A stays and the inner page moves.
  Node* page = &nodeOf(from);
  auto widen = [&](const NavigationEntry& e) {
    if (e.component && page->within(nodeOf(e)) && !nodeOf(to).within(nodeOf(e))) page = &nodeOf(e);
  };
  std::for_each(dropped.begin(), dropped.end(), widen);
  std::for_each(navigationStack.begin(), navigationStack.end(), widen);
  return *page;
}

// The pages over which this entry lies: a default view comes without a slide, and leaves those in their
// place.
std::vector<Ref<Node>> underneath(size_t index) {
  std::vector<Ref<Node>> pages;
  for (; index + 1 < navigationStack.size() && navigationStack[index].isDefaultView; ++index)
    if (!isScene(navigationStack[index + 1])) pages.push_back(nodeOf(navigationStack[index + 1]));
  return pages;
}

}  // namespace

bool isPopup(const NavigationEntry& entry) {
  return entry.type == Type::Popup || entry.type == Type::ClonedPopup;
}
bool isScene(const NavigationEntry& entry) { return entry.type == Type::Scene; }
Node& nodeOf(const NavigationEntry& entry) { return entry.component->node(); }

NavigationEntry take(size_t index) {
  NavigationEntry entry = std::move(navigationStack[index]);
  navigationStack.erase(navigationStack.begin() + static_cast<std::ptrdiff_t>(index));
  return entry;
}

void dismiss(const NavigationEntry& entry) {
  // The entry has to be off the stack before this call, or it may find itself and stay. A popup
  // opened again while it was closing is found here and is kept.
  if (!entry.component || isSeen(entry.component)) return;
  if (isCopy(entry))
    nodeOf(entry).destroy();
  else
    nodeOf(entry).setActive(false);
}

void leaves(Node& node) {
  std::erase_if(leaving, [](auto& n) { return !n; });
  leaving.push_back(node);
  setControls(node, false);
}

void stays(Node& node) {
  std::erase(leaving, Ref<Node>(node));
  setControls(node, true);
}

bool isLeaving(Node* node) { return std::ranges::count(leaving, Ref<Node>(node)) > 0; }

Node* parentThatStays(Node* parent) {
  // Goes on to the root even after a hit, so the outermost leaving node decides: with B leaving in
  // A > B > C, C gives A.
  for (Node* at = parent; at; at = at->parent())
    if (isLeaving(at)) parent = at->parent();
  return parent;
}

void showBars(int direction) {
  const auto page = std::ranges::find_if(navigationStack, [](auto& e) { return e.bars.has_value(); });
  if (page == navigationStack.end()) return;
  if (auto* bar = Stage::get().find<Navbar>(true)) bar->Show(page->bars->upper, direction);
  if (auto* bar = TabBar::Find()) bar->Show(page->bars->tab);
}

void showTop(const NavigationEntry& from, Entries dropped, bool slide) {
  Tweens::complete("StateTransition");  // one that still runs has ended first
  const NavigationEntry to = navigationStack.front();
  Node& arriving = nodeOf(to);
  std::vector<Ref<Node>> shown = underneath(0), hidden = underneath(1);
  shown.push_back(arriving);
  // Copies the list before the pages around the arriving one are added to it, so those are not
  // taken for pages that come back.
  auto comesBack = [all = shown](const NavigationEntry& entry) {
    return entry.component && std::ranges::count(all, Ref<Node>(nodeOf(entry))) > 0;
  };
  std::erase_if(dropped, comesBack);
  Node& departing = movingPage(from, to, dropped);
  for (const auto& entry : navigationStack)
    if (entry.component && arriving.within(nodeOf(entry)))
      shown.push_back(nodeOf(entry));  // it is seen only with them
  std::erase_if(hidden, [&](auto& page) { return std::ranges::count(shown, page) > 0; });
  for (auto& page : shown) {
    page->setActive(true);
    stays(*page);
  }
  for (const auto& entry : dropped)
    if (entry.component && !nodeOf(entry).within(departing)) nodeOf(entry).setActive(false);
  // The closure below copies these entries and would hold their actions until the slide ends.
  for (auto& entry : dropped) entry.onBackAction = {};

  auto finish = [dropped, hidden] {
    for (const auto& entry : dropped) dismiss(entry);
    for (const auto& page : hidden)
      if (page) page->setActive(false);
  };
  slide = slide && !comesBack(from);
  // From order 3 back to 1 the pages slide to the right; a negative order never counts as reverse.
  const bool reverse = to.order >= 0 && to.order < from.order;
  showBars(!slide ? 0 : reverse ? 1 : -1);
  if (!slide) return finish();
  departing.setActive(true);
  // A page that holds the arriving one keeps its controls, as the switch would reach the new page
  // too.
  if (!arriving.within(departing)) leaves(departing);
  Ref<Node> left = departing;
  PopupAnimations::StateTransition(departing, arriving, reverse, Action([=] {
                                     // Comes first, because finish may destroy this node.
                                     stays(*left);
                                     finish();
                                   }));
}

}  // namespace velmora::SceneNavigator::moves
