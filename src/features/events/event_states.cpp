/*
 * Decides whether the inbox opens, on which tab, and whether the main screen shows a badge. The
 * states share one record of seen tabs, written through SetTabSeen and read through
 * FirstUnseenTab. SelectState picks the state; its ShouldOpen gives the answer and its Open shows
 * the popup.
 */
#include "features/events/event_states.h"

#include <array>
#include <utility>

#include "config/players_own.h"
#include "core/localization.h"
#include "engine/preferences.h"
#include "features/events/event_scene_controller.h"
#include "ui/popup_view.h"

namespace velmora {
namespace {

constexpr std::array<std::pair<std::string_view, bool>, 3> kAllSeen{{{EventSceneView::TAB_EVENTS, true},
                                                                     {EventSceneView::TAB_REQUESTS, true},
                                                                     {EventSceneView::TAB_NEWS, true}}};
PlayersOwn tabSeen(kAllSeen);  // in the order in which the inbox opens them

std::string tabToOpen() {
  // With requests and news both unseen this gives requests; with all seen it gives events.
  const std::string unseen = EventTabBadges::FirstUnseenTab();
  return unseen.empty() ? EventSceneView::TAB_EVENTS : unseen;
}

}  // namespace

// A name that isn't in the record changes nothing.
void EventTabBadges::SetTabSeen(std::string_view tab, bool seen) {
  for (auto& [name, flag] : *tabSeen)
    if (name == tab) flag = seen;
}

std::string EventTabBadges::FirstUnseenTab() {
  for (const auto& [name, seen] : *tabSeen)
    if (!seen) return std::string(name);
  return "";
}

EventTabBadges& EventTabBadges::SelectState() const {
  // The count is tested first, so without events the preference has no say.
  if (controller_.GetTotalExistingEventsCount() == 0) return controller_.NoEventState();
  if (Preferences::getInt("minimalNotife") != 0) return controller_.SeparateState();
  return controller_.AggregateState();
}

void EventTabBadges::showBadge(bool on) {
  if (controller_.minimalNotificationBadge) controller_.minimalNotificationBadge->setActive(on);
}

void EventTabBadges::Close() { view_->ClosePopup(); }

// ---- No events

bool EventSceneNoEventState::ShouldOpen(bool, bool openedByPlayer) {
  if (openedByPlayer) tell("Error", Localization::GetText("there_is_no_event"));
  return false;
}

// ---- Separate

bool EventSceneSeparateState::ShouldOpen(bool afterLoad, bool openedByPlayer) {
  // This is false in one case: a load that the player didn't ask for, with all tabs seen.
  return openedByPlayer || !afterLoad || !FirstUnseenTab().empty();
}

void EventSceneSeparateState::Open() { view_->OpenPopup(tabToOpen()); }

// ---- Aggregate

bool EventSceneAggregateState::ShouldOpen(bool afterLoad, bool openedByPlayer) {
  // A live event comes with both flags false, so it falls through to the badge, as does a load
  // with all tabs seen.
  if (openedByPlayer || (afterLoad && !FirstUnseenTab().empty())) return true;
  UpdateBadge();
  return false;
}

// What has come into the tab before the player's eyes is seen.
void EventSceneAggregateState::UpdateBadge() {
  for (const auto& tab : view_->tabs)
    if (tab->node().shown()) SetTabSeen(tab->node().name, true);
  // Computed after the loop, so that news in a tab on view doesn't light the badge.
  showBadge(!FirstUnseenTab().empty());
}

void EventSceneAggregateState::Open() { view_->OpenPopup(tabToOpen()); }

}  // namespace velmora
