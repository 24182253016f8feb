/*
 * Fills the inbox's request and news cells, puts cells into tabs and switches between those tabs
 * inside one popup. A tab is looked up by the name of its object, and EventTabBadges keeps its
 * seen flag under the same name. Opening the popup and pressing a tab's button both end in
 * ChangeTab, which moves currentTab_ on. created has to run before that, as it gives currentTab_
 * its first value.
 */
#include "features/events/event_scene_view.h"

#include <algorithm>

#include "engine/describe.h"
#include "engine/image.h"
#include "engine/layout.h"
#include "engine/tween.h"
#include "features/events/event_states.h"
#include "ui/hierarchy_utils.h"
#include "ui/scene_navigator.h"
#include "ui/theme_colors.h"
#include "ui/widgets/effects.h"

namespace velmora {
namespace {

const Registered<RequestCellView> requestType("RequestCellView");
const Registered<NewsCellView> newsType("NewsCellView");
const Registered<EventSceneTab> tabType("EventSceneTab");
const Registered<EventSceneView> viewType("EventSceneView");

// Derived from the cell's name so that RemoveCell finds both from one name: the cell "12" has the
// line "12Separator".
std::string separatorName(std::string_view cell) { return std::string(cell) + "Separator"; }

}  // namespace

void RequestCellView::SetValues(const RequestCellContent& content) {
  title->setText(content.title);
  description->setText(content.description);
  // A text wider than its parent gets a second line. The variable refers to the wished height
  // itself, so the cell must grow before it is doubled: a cell of 100 with a line of 20 becomes
  // 120 with 40, while the other order would make it 140. Each call with a wide text adds height
  // again, so a cell is to be filled once.
  if (description->preferredWidth() > description->node().parent()->width()) {  // a long name
    float& line = description->node().need<LayoutWish>().height;
    node().setHeight(node().height() + line);
    line *= 2;
  }
  note->setText(content.note);
  yesBtn->click = content.accept;
  noBtn->click = content.reject;
}

void RequestCellView::describe(Describe& t) {
  using R = RequestCellView;
  t.members<&R::title, &R::description, &R::note, &R::yesBtn, &R::noBtn>();
}

void NewsCellView::SetValues(const std::string& newTitle, Color titleColor,
                             const std::string& newDescription) {
  title->setText(newTitle);
  title->setColor(titleColor);
  description->setText(newDescription);
}

void NewsCellView::describe(Describe& t) { t.members<&NewsCellView::title, &NewsCellView::description>(); }

// ---- One tab

void EventSceneTab::Select() {
  node().setActive(true);
  showButton(ThemeColors::GetBlue(6));
}

void EventSceneTab::Deselect() {
  node().setActive(false);
  showButton(ThemeColors::GetBlue(7));
}

void EventSceneTab::showButton(Color color) {
  Tween::color(*tabButton->node().inChildren<Label>(), color, 0.1f);
}

float EventSceneTab::GetButtonX() const { return tabButton->node().localPosition().x; }

Node& EventSceneTab::InsertCell(Node& cellTemplate, const std::string& name) {
  noEventMsg->setActive(false);
  Node& separator = tabContent->add(separatorName(name));
  separator.add<Image>().setColor(ThemeColors::GetGray(2));
  separator.setHeight(1.5f);
  // Both go to index 0, the line first. The cell then pushes it down, which gives cell, line,
  // older cell, older line.
  separator.setIndex(0);
  Node& cell = HierarchyUtils::Duplicate(cellTemplate, *tabContent);
  cell.name = name;
  cell.setIndex(0);
  return cell;
}

void EventSceneTab::RemoveCell(std::string_view name) {
  for (const std::string& gone : {std::string(name), separatorName(name)})
    if (Node* node = tabContent->child(gone)) node->destroy();
  noEventMsg->setActive(tabContent->childCount() == 0);
}

void EventSceneTab::Clear() {
  tabContent->destroyChildren();
  noEventMsg->setActive(true);
}

void EventSceneTab::describe(Describe& t) {
  using E = EventSceneTab;
  t.members<&E::tabContent, &E::noEventMsg, &E::scrollRect>().optional<&E::tabButton>();
}

// ---- All of them

void EventSceneView::created() {
  // There must be at least one tab, here and for the fallback in GetTab. None is selected yet:
  // that waits for ChangeTab.
  currentTab_ = tabs.front();
  for (auto& tab : tabs)
    tab->tabButton->click.add(
        {this, [name = tab->node().name](EventSceneView& view) { view.ChangeTab(name); }});
}

EventSceneTab& EventSceneView::GetTab(std::string_view name) const {
  const auto found = std::ranges::find_if(tabs, [&](auto& tab) { return tab->node().name == name; });
  return found == tabs.end() ? **tabs.begin() : **found;
}

void EventSceneView::ChangeTab(std::string_view tab) {
  // Deselecting comes first, so that choosing the current tab again leaves its page active.
  currentTab_->Deselect();
  currentTab_ = GetTab(tab);
  // The name is taken from the tab that was found, not from the argument: an unknown name shows
  // the first tab, and then that one has been seen.
  EventTabBadges::SetTabSeen(currentTab_->node().name, true);
  currentTab_->Select();
  Tween::moveLocalX(*tabIndicator, currentTab_->GetButtonX(), 0.3f);
}

void EventSceneView::OpenPopup(std::string_view tab) {
  const auto& open = SceneNavigator::navigationStack;  // another popup may lie on this one
  // A popup that is already in the stack isn't pushed a second time; the call then just changes
  // the tab and resets the lists.
  if (std::ranges::none_of(open, [&](auto& entry) { return entry.component == this; }))
    SceneNavigator::OpenPopup(this, closed);
  ChangeTab(tab);
  for (auto& each : tabs) each->scrollRect->setPosition(1);
}

void EventSceneView::ClosePopup() { SceneNavigator::BackFrom(*this); }

void EventSceneView::HoldTouches() { node().inChildren<LateTouch>()->Begin(); }

void EventSceneView::describe(Describe& t) {
  t.members<&EventSceneView::tabs, &EventSceneView::tabIndicator>();
}

}  // namespace velmora
