/*
 * Keeps a searchable list of friends and lets the player tick and remove some. A search filters
 * the player's friends into shownFriends_, drops the selection and rebuilds the rows; the rows
 * report taps and ticks back here. Edit mode decides whether rows show their tick buttons, and the
 * remove button follows the set of chosen ids. Subclasses hook into the virtual steps, so the
 * calls between these methods may run their versions.
 */
#include "features/friends/friends_editor.h"

#include "config/server_flags.h"
#include "core/localization.h"
#include "engine/describe.h"
#include "features/new_game/opponent_search_by_name.h"
#include "features/settings/invite_friends_page.h"
#include "model/local_player.h"
#include "ui/hierarchy_utils.h"
#include "ui/popup_view.h"
#include "ui/scene_navigator.h"
#include "ui/ui_animations.h"
#include "ui/waiting.h"

namespace velmora {

using Localization::GetText;

static LocalPlayer& me() { return LocalPlayer::GetInstance(); }

void FriendsEditor::created() { searchField->changed.add({this, &FriendsEditor::Search}); }

void FriendsEditor::enabled() { inviteRewardText->setText(std::to_string(ServerFlags::inviteRewardCoins)); }

// New rows have no ticks, so nobody is chosen any more.
void FriendsEditor::Search(const std::string& text) {
  shownFriends_.clear();
  for (const auto& one : me().friends)
    if (nameHasLetters(one.username, text)) shownFriends_.push_back(one);
  selectNobody();
  AddFriendToList();
}

void FriendsEditor::AddFriendToList() {
  // The old references are dropped before FillList builds new rows, and the callback collects the
  // new ones in the order shown. Switching edit mode later works through cells_, so it has to
  // match the rows on screen.
  cells_.clear();
  HierarchyUtils::FillList<FriendCellScript>(*cellParent, *cell, shownFriends_, [this](auto& row, auto& one) {
    row.Setup(one, {this, &FriendsEditor::ShowUserPopup}, {this, &FriendsEditor::ToggleSelect},
              animateBackground);
    cells_.push_back(row);
  });
  // Judged by the player's whole list and not by the matches, so a search without hits neither
  // shows the view for players without friends nor hides the tools.
  const bool any = !me().friends.empty();
  noFriends->setActive(!any);
  for (auto& tool : friendTools) tool->setActive(any);
  // With the last friend gone there is nothing left to remove, so edit mode ends by itself.
  if (editMode_ && !any) CancelEditFriends();
  // Rebuilt rows know nothing of edit mode and must be told to show their buttons again.
  if (editMode_)
    for (auto& row : cells_) row->ShowSelectButton();
}

void FriendsEditor::ShowUserPopup(const AbstractPlayer& player) {
  userPopup->ShowPopup(player, node().parent(), true, false);
}

void FriendsEditor::OpenSearchUser_OnClick() {
  if (auto* search = SceneNavigator::OpenClonedState<FindOpponentScript>(userSearchPage, node().parent(),
                                                                         {.bars = NoBars}))
    search->Setup();
}

void FriendsEditor::OpenInviteFriendPage() { InviteFriendsPage::Open(node().parent()); }

// ---- Removing some

void FriendsEditor::EditFriendsOnClick() {
  editMode_ = true;
  removeFriendsButton->setActive(true);
  cancelButton->setActive(true);
  editFriendsButton->setActive(false);
  // CancelEditFriends does not empty the set, so ids from an earlier round of editing are dropped
  // here, and the remove button starts disabled.
  selectNobody();
  // Ends tweens from a previous switch before the rows start their own.
  if (animateBackground) UiAnimations::KillAllTweens();
  for (auto& row : cells_) row->ShowSelectButton();
}

void FriendsEditor::CancelEditFriends() {
  editMode_ = false;
  removeFriendsButton->setActive(false);
  cancelButton->setActive(false);
  editFriendsButton->setActive(true);
  if (animateBackground) UiAnimations::KillAllTweens();
  for (auto& row : cells_) row->HideSelectButton();
}

void FriendsEditor::selectNobody() {
  selectedFriendIds_.clear();
  // Keeps the rule that the remove button can be pressed only while at least one id is chosen;
  // ToggleSelect keeps it for single ticks.
  removeFriendsButton->need<Button>().setInteractable(false);
}

void FriendsEditor::ToggleSelect(int64_t id, bool selected) {
  // Ids are kept in a set, so ticking the same friend twice counts once, and one untick is enough
  // to remove it.
  if (selected)
    selectedFriendIds_.insert(id);
  else
    selectedFriendIds_.erase(id);
  removeFriendsButton->need<Button>().setInteractable(!selectedFriendIds_.empty());
}

void FriendsEditor::RemoveSelectedFriends() {
  ask("Delete_Friends", GetText("Delete_Friends_Confirmation"),
      {this, &FriendsEditor::DeleteSelectedFriends});
}

void FriendsEditor::DeleteSelectedFriends() {
  const Waiting wait(*this);
  // The ids are copied into the call, so later changes to the selection do not alter what is being
  // deleted.
  me().DeleteFriends({selectedFriendIds_.begin(), selectedFriendIds_.end()},
                     wait.then(&FriendsEditor::OnFriendsDeleted), wait.then(&FriendsEditor::requestFailed));
}

void FriendsEditor::OnFriendsDeleted() {
  // Edit mode ends before the rebuild, since AddFriendToList would otherwise give the new rows
  // tick buttons.
  CancelEditFriends();
  searchField->setText("");
  // Called directly, so the list is rebuilt from the remaining friends whether or not setting the
  // text reports a change.
  Search("");
}

void FriendsEditor::requestFailed(const Json& reply) { LinkPopup::Setup(reply); }

void FriendsEditor::describe(Describe& t) {
  using F = FriendsEditor;
  t.members<&F::cellParent, &F::noFriends, &F::friendTools, &F::cell, &F::animateBackground, &F::userPopup,
            &F::editFriendsButton, &F::cancelButton, &F::removeFriendsButton, &F::userSearchPage,
            &F::searchField, &F::inviteRewardText>()
      .handlers<&F::EditFriendsOnClick, &F::CancelEditFriends, &F::RemoveSelectedFriends,
                &F::OpenSearchUser_OnClick, &F::OpenInviteFriendPage>();
}

}  // namespace velmora
