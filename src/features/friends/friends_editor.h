#pragma once
#include <set>
#include <vector>

#include "engine/controls/input_field.h"
#include "features/new_game/player_cell.h"
#include "model/friend.h"

namespace velmora {

// A page with the player's friends, who can be looked for by name, tapped, and ticked to be removed.
class FriendsEditor : public Component {
 public:
  Ref<Node> cellParent;
  Ref<Node> noFriends;                 // what a player without friends sees
  std::vector<Ref<Node>> friendTools;  // and what only the others need
  Ref<Node> cell;                      // template of a FriendCellScript
  bool animateBackground = false;      // of the rows, when they can be ticked
  Ref<UserPopup> userPopup;
  Ref<Node> editFriendsButton, cancelButton, removeFriendsButton;
  Ref<Node> userSearchPage;  // template
  Ref<InputField> searchField;
  Ref<Label> inviteRewardText;  // coins for each friend who comes by an invitation

  void Search(const std::string& text);
  virtual void EditFriendsOnClick();
  virtual void CancelEditFriends();
  void RemoveSelectedFriends();
  void OpenSearchUser_OnClick();
  void OpenInviteFriendPage();

  void created() override;
  void enabled() override;
  static void describe(Describe& t);

 protected:
  virtual void AddFriendToList();
  virtual void OnFriendsDeleted();
  virtual void requestFailed(const Json& reply);

  bool editMode_ = false;

 private:
  void ShowUserPopup(const AbstractPlayer& player);
  void selectNobody();
  void ToggleSelect(int64_t id, bool selected);
  void DeleteSelectedFriends();

  std::vector<Ref<FriendCellScript>> cells_;
  std::vector<Friend> shownFriends_;
  std::set<int64_t> selectedFriendIds_;
};

}  // namespace velmora
