/*
 * Extends the friends editor with refreshing and with icons that depend on its mode, and opens it
 * as the Party tab. The tab makes the list its default sub-state and uses the list's Setup both
 * for the first showing and as the back action. The overrides run inside the base class's search
 * and edit steps, so the extra buttons stay in line with edit mode.
 */
#include "features/friends/friends_list.h"

#include "engine/describe.h"
#include "model/local_player.h"
#include "ui/pages.h"
#include "ui/popup_view.h"
#include "ui/scene_navigator.h"
#include "ui/waiting.h"

namespace velmora {
namespace {

const Registered<FriendsListController> listType("FriendsListController");
const Registered<PartyTabController> partyType("PartyTabController");
const Pages::Registered<PartyTabController> page(Page::Friends, "party", [](auto& party) { party.Setup(); });

}  // namespace

void FriendsListController::Setup() {
  // Comes before the search, so the rows are rebuilt without tick buttons and the two buttons
  // hidden by editing return.
  if (editMode_) CancelEditFriends();
  searchField->setText("");
  Search("");
}

void FriendsListController::AddFriendToList() {
  FriendsEditor::AddFriendToList();
  // A search ends in this method, so the icon is judged again whenever the text has led to a new
  // list.
  placeholderIcon->setActive(searchField->text().empty());
}

void FriendsListController::EditFriendsOnClick() {
  refreshButton->setActive(false);
  searchPlayerButton->setActive(false);
  FriendsEditor::EditFriendsOnClick();
}

void FriendsListController::CancelEditFriends() {
  // This override also runs when the base class leaves edit mode because no friends are left, so
  // the buttons come back then too.
  refreshButton->setActive(true);
  searchPlayerButton->setActive(true);
  FriendsEditor::CancelEditFriends();
}

void FriendsListController::RefreshFriendsOnClick() {
  const Waiting wait(*this);
  LocalPlayer::GetInstance().FetchFriends(wait.then(&FriendsListController::OnFriendsRefreshed),
                                          wait.then(&FriendsListController::requestFailed));
}

// Searches with the text still in the field, so a refresh keeps the filter. After a deletion edit
// mode stays on, unless the last friend has gone; the ticks are dropped either way.
void FriendsListController::OnFriendsRefreshed() { Search(searchField->text()); }

// Nothing here is worth a call to the support.
void FriendsListController::requestFailed(const Json& reply) { tell("Error", LinkPopup::MessageOf(reply)); }

void FriendsListController::describe(Describe& t) {
  using F = FriendsListController;
  // The base description adds the inherited fields and handlers, without which the scene could not
  // fill or call them.
  FriendsEditor::describe(t);
  t.members<&F::refreshButton, &F::searchPlayerButton, &F::placeholderIcon>()
      .handlers<&F::RefreshFriendsOnClick>();
}

// ---- The tab

void PartyTabController::Setup() {
  // Back returns to a fresh list, without edit mode or search text. The direct call below does the
  // same for the first showing.
  SceneNavigator::OpenSubState(
      friendsListController,
      {.isDefaultView = true, .onBackAction = {friendsListController.get(), &FriendsListController::Setup}});
  friendsListController->Setup();
}

void PartyTabController::describe(Describe& t) { t.members<&PartyTabController::friendsListController>(); }

}  // namespace velmora
