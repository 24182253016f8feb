/*
 * Opens the friends list as the default view of the Party tab and lends it the tab bar.
 */
#include "ui/party_tab.h"

#include "engine/describe.h"
#include "ui/scene_navigator.h"

namespace velmora {

static const Registered<PartyTabController> partyType("PartyTabController");

void PartyTabController::Setup() {
  SceneNavigator::OpenSubState(
      friendsListController,
      {.isDefaultView = true, .onBackAction = {this, &PartyTabController::BackButtonOnClick}, .order = 1});
  friendsListController->Setup(tabBar.get());
}

// The navigator runs this when the way back leads to the list again, not when the list is left;
// from then on the list works without the bar.
void PartyTabController::BackButtonOnClick() {
  tabBar->ShowTabBar();
  tabBar->SlideUpAnimation(MainTab::Party, false);
  friendsListController->Setup(nullptr);
}

void PartyTabController::describe(Describe& t) {
  t.field<&PartyTabController::friendsListController>("friendsListController")
      .field<&PartyTabController::tabBar>("tabBar");
}

}  // namespace velmora
