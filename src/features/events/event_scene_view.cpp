#include "features/events/event_scene_view.h"

#include <algorithm>

#include "engine/describe.h"
#include "engine/layout.h"
#include "features/events/event_states.h"
#include "ui/hierarchy_utils.h"
#include "ui/scene_navigator.h"

namespace velmora {
namespace {

const Registered<RequestCellView> requestType("RequestCellView");
const Registered<NewsCellView> newsType("NewsCellView");
const Registered<EventSceneTab> tabType("EventSceneTab");
const Registered<EventSceneView> viewType("EventSceneView");

}  // namespace

void RequestCellView::SetValues(const RequestCellContent& content) {
  picture->setPicture(content.picture);
  title->setText(content.title);
  description->setText(content.description);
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
  t.field<&RequestCellView::picture>("picture")
      .field<&RequestCellView::title>("title")
      .field<&RequestCellView::description>("description")
      .field<&RequestCellView::note>("note")
      .field<&RequestCellView::yesBtn>("yesBtn")
      .field<&RequestCellView::noBtn>("noBtn");
}

void NewsCellView::SetValues(const std::string& newTitle, Color titleColor,
                             const std::string& newDescription) {
  title->setText(newTitle);
  title->setColor(titleColor);
  description->setText(newDescription);
}

void NewsCellView::describe(Describe& t) {
  t.field<&NewsCellView::title>("title").field<&NewsCellView::description>("description");
}

// ---- One tab

Node& EventSceneTab::InsertCell(Node& cellTemplate, const std::string& name) {
  noEventMsg->setActive(false);
  Node& cell = HierarchyUtils::Duplicate(cellTemplate, *tabContent);
  cell.name = name;
  cell.setIndex(0);
  return cell;
}

void EventSceneTab::RemoveCell(std::string_view name) {
  if (Node* cell = tabContent->child(name)) cell->destroy();
  noEventMsg->setActive(tabContent->childCount() == 0);
}

void EventSceneTab::Clear() {
  tabContent->destroyChildren();
  noEventMsg->setActive(true);
}

void EventSceneTab::describe(Describe& t) {
  t.optional<&EventSceneTab::tabButton>("tabButton")
      .field<&EventSceneTab::tabContent>("tabContent")
      .field<&EventSceneTab::noEventMsg>("noEventMsg")
      .field<&EventSceneTab::scrollRect>("scrollRect");
}

// ---- All of them

void EventSceneView::created() {
  for (auto& tab : tabs)
    tab->tabButton->SetOnTabClick(
        {tab.get(), [](EventSceneTab& chosen) { EventTabBadges::SetTabSeen(chosen.node().name, true); }});
}

EventSceneTab& EventSceneView::GetTab(std::string_view name) const {
  const auto found = std::ranges::find_if(tabs, [&](auto& tab) { return tab->node().name == name; });
  return found == tabs.end() ? **tabs.begin() : **found;
}

void EventSceneView::ChangeTab(std::string_view tab) {
  EventSceneTab& chosen = GetTab(tab);
  EventTabBadges::SetTabSeen(chosen.node().name, true);
  chosen.tabButton->tabController->SelectTab(*chosen.tabButton);
}

void EventSceneView::OpenPopup(std::string_view tab) {
  const auto& open = SceneNavigator::navigationStack;  // another popup may lie on this one
  if (std::ranges::none_of(open, [&](auto& entry) { return entry.component == this; }))
    SceneNavigator::OpenPopup(this, popupBoxRect, closed);
  ChangeTab(tab);
  for (auto& each : tabs) each->scrollRect->setPosition(1);
}

void EventSceneView::ClosePopup() { SceneNavigator::BackFrom(*this); }

void EventSceneView::describe(Describe& t) {
  t.field<&EventSceneView::tabs>("tabs").field<&EventSceneView::popupBoxRect>("popupBoxRect");
}

}  // namespace velmora
