/*
 * Lists the player's friends under a search field, removes chosen ones and starts random games.
 * Search copies the matching friends into shownFriends_, and UpdateFriendList builds the rows anew
 * from them. Ticks on the rows gather ids in selectedFriendIds_, which a confirmed removal sends
 * to the server. A random game passes the limits, then a request, and on success PVPController
 * takes it and opens it. Failed requests of both kinds end in requestFailed, which lifts the
 * loading screen.
 */
#include "features/match/new_game.h"

#include <algorithm>

#include "core/localization.h"
#include "engine/describe.h"
#include "features/match/game_limits.h"
#include "features/match/opponent_search_by_name.h"
#include "features/match/pvp_navigation.h"
#include "model/local_player.h"
#include "ui/hierarchy_utils.h"
#include "ui/link_popup.h"
#include "ui/loading.h"
#include "ui/pages.h"
#include "ui/popup_view.h"
#include "ui/scene_navigator.h"
#include "ui/ui_animations.h"

namespace velmora {
namespace {

const Registered<SearchAndNewgameController> type("SearchAndNewgameController");
const Pages::Registered<SearchAndNewgameController> page(Page::NewGame, "new_game",
                                                         [](auto& newGame) { newGame.Setup(); });

using Localization::GetText;

LocalPlayer& me() { return LocalPlayer::GetInstance(); }

}  // namespace

// Hooked up here and not in Setup, so that setting the page up again adds no further listener.
void SearchAndNewgameController::created() {
  searchField->changed.add({this, &SearchAndNewgameController::Search});
}

void SearchAndNewgameController::Setup() {
  tutorialManager->SelectTutorial({{"13", {}}});
  // The list is first filled by the same path that later typing takes.
  Search("");
}

// ---- Friends

void SearchAndNewgameController::Search(const std::string& text) {
  // These are copies, so a change to the player's friends shows only after another Search.
  shownFriends_.clear();
  for (const auto& one : me().friends)
    if (nameHasLetters(one.username, text)) shownFriends_.push_back(one);
  UpdateFriendList();
}

// New rows have no ticks, so nobody is chosen any more.
void SearchAndNewgameController::UpdateFriendList() {
  // cells_ still refers to the old rows until AddFriendToList clears it, so nothing may use it in
  // between.
  HierarchyUtils::DestroyChildren(*cellParent);
  selectedFriendIds_.clear();
  AddFriendToList();
}

void SearchAndNewgameController::AddFriendToList() {
  cells_.clear();
  for (const auto& one : shownFriends_) {
    auto& row = HierarchyUtils::Duplicate(*cell, *cellParent).need<FriendCellScript>();
    row.Setup(one, {this, &SearchAndNewgameController::ShowUserPopup},
              {this, &SearchAndNewgameController::ToggleSelect}, true);
    cells_.push_back(row);
  }
  // Asks about all friends, not just the ones found. With five friends and no match the list is
  // empty, yet noFriends stays hidden and the tools stay in reach.
  const bool any = !me().friends.empty();
  noFriends->setActive(!any);
  for (auto& tool : friendTools) tool->setActive(any);
}

void SearchAndNewgameController::ShowUserPopup(const AbstractPlayer& player) {
  userPopup->ShowPopup(player, node().parent(), true, false);
}

// Called by the rows. As the ids form a set, a repeated tick counts once and removing an absent id
// does nothing.
void SearchAndNewgameController::ToggleSelect(int64_t id, bool selected) {
  if (selected)
    selectedFriendIds_.insert(id);
  else
    selectedFriendIds_.erase(id);
}

void SearchAndNewgameController::EditFriendsOnClick() {
  removeFriendsButton->setActive(true);
  cancelButton->setActive(true);
  editFriendsButton->setActive(false);
  // CancelEditFriends leaves the ids as they are, so each round of editing has to begin by
  // dropping them.
  selectedFriendIds_.clear();
  UiAnimations::KillAllTweens();
  for (auto& row : cells_) row->ShowSelectButton();
}

void SearchAndNewgameController::CancelEditFriends() {
  removeFriendsButton->setActive(false);
  cancelButton->setActive(false);
  editFriendsButton->setActive(true);
  UiAnimations::KillAllTweens();
  for (auto& row : cells_) row->HideSelectButton();
}

void SearchAndNewgameController::RemoveSelectedFriends() {
  // With nobody ticked there is nothing to confirm, so no popup opens.
  if (selectedFriendIds_.empty()) return;
  // Two buttons but one action: the first, "Yes", deletes, and "No" has no action of its own. The
  // selection is read only on confirmation.
  if (auto* shown = SceneNavigator::OpenClonedPopup<PopupView>(popUp, node().parent()))
    shown->Setup({.title = GetText("Delete_Friends"),
                  .message = GetText("Delete_Friends_Confirmation"),
                  .buttons = {GetText("Yes"), GetText("No")},
                  .actions = {{this, &SearchAndNewgameController::DeleteSelectedFriends}}});
}

// The set is copied into the request, so the ids go out once each and in ascending order. Both
// callbacks lift the loading screen that is put up here.
void SearchAndNewgameController::DeleteSelectedFriends() {
  Loading::SetActive(true);
  me().DeleteFriends({selectedFriendIds_.begin(), selectedFriendIds_.end()},
                     {this, &SearchAndNewgameController::OnFriendsDeleted},
                     {this, &SearchAndNewgameController::requestFailed});
}

void SearchAndNewgameController::OnFriendsDeleted() {
  Loading::SetActive(false);
  // Editing ends while the rows still exist, since Search then destroys them. Searching for the
  // text still in the field keeps the player's filter.
  CancelEditFriends();
  Search(searchField->text());
}

void SearchAndNewgameController::OpenSearchUser_OnClick() {
  if (auto* search = SceneNavigator::OpenClonedState<FindOpponentScript>(userSearchPage, node().parent()))
    search->Setup();
}

// ---- A game against anybody

void SearchAndNewgameController::StartRandomGame() {
  // StartGame runs at once only if RoomForGame returns true; otherwise it is up to the actions
  // handed over.
  const Action start{this, &SearchAndNewgameController::StartGame};
  if (GameLimits::RoomForGame(node().parent(), gameLimitController, start, start,
                              {this, &SearchAndNewgameController::StartGameAfterAd}))
    StartGame();
}

void SearchAndNewgameController::StartGame() {
  // Checked here and not in StartRandomGame, so that it also holds when the limit's action calls
  // StartGame later.
  if (!GameLimits::RoomForTurn(node().parent(), popUp)) return;
  Loading::SetActive(true);
  me().StartRandomGame({this, &SearchAndNewgameController::RandomGameSuccess},
                       {this, &SearchAndNewgameController::requestFailed}, false);
}

void SearchAndNewgameController::StartGameAfterAd() {
  // The final true sets this request apart from StartGame's; the replies go to the same two
  // handlers.
  me().StartRandomGame({this, &SearchAndNewgameController::RandomGameSuccess},
                       {this, &SearchAndNewgameController::requestFailed}, true);
}

void SearchAndNewgameController::RandomGameSuccess(const Json& reply) {
  Loading::SetActive(false);
  // The game must be taken before the pages open, because they work on the one in
  // CurrentGameHolder.
  PVPController::TakeGame(reply["data"]["game"]);
  PVPController::OpenFromMain();
}

void SearchAndNewgameController::requestFailed(const Json& reply) {
  Loading::SetActive(false);
  LinkPopup::Setup(reply, node().parent());
}

// The names are strings of their own, so renaming a member does not rename its entry.
void SearchAndNewgameController::describe(Describe& t) {
  using S = SearchAndNewgameController;
  t.field<&S::cellParent>("cellParent")
      .field<&S::noFriends>("noFriends")
      .field<&S::friendTools>("friendTools")
      .field<&S::cell>("cell")
      .field<&S::tutorialManager>("tutorialManager")
      .field<&S::userPopup>("userPopup")
      .field<&S::editFriendsButton>("editFriendsButton")
      .field<&S::cancelButton>("cancelButton")
      .field<&S::removeFriendsButton>("removeFriendsButton")
      .field<&S::gameLimitController>("gameLimitController")
      .field<&S::userSearchPage>("userSearchPage")
      .field<&S::popUp>("popUp")
      .field<&S::searchField>("searchField")
      .handler<&S::StartRandomGame>("StartRandomGame")
      .handler<&S::EditFriendsOnClick>("EditFriendsOnClick")
      .handler<&S::CancelEditFriends>("CancelEditFriends")
      .handler<&S::RemoveSelectedFriends>("RemoveSelectedFriends")
      .handler<&S::OpenSearchUser_OnClick>("OpenSearchUser_OnClick");
}

}  // namespace velmora
