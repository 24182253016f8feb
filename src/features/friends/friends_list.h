#pragma once
#include "features/friends/friends_editor.h"

namespace velmora {

// The page of the player's friends, with the ways to more of them.
class FriendsListController : public FriendsEditor {
 public:
  Ref<Node> refreshButton, searchPlayerButton;  // while nobody is to be removed
  Ref<Node> placeholderIcon;                    // while nobody is looked for

  void Setup();  // each time that the player is here again
  void EditFriendsOnClick() override;
  void CancelEditFriends() override;
  void RefreshFriendsOnClick();

  static void describe(Describe& t);

 private:
  void AddFriendToList() override;
  void OnFriendsDeleted() override { OnFriendsRefreshed(); }  // and more can be removed
  void OnFriendsRefreshed();
  void requestFailed(const Json& reply) override;
};

// What the main screen's Party tab opens: the friends.
class PartyTabController : public Component {
 public:
  Ref<FriendsListController> friendsListController;

  void Setup();
  static void describe(Describe& t);
};

}  // namespace velmora
