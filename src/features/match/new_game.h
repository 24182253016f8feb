#pragma once
#include <set>
#include <vector>

#include "engine/input_field.h"
#include "features/match/player_cell.h"
#include "model/friend.h"
#include "ui/tutorial_manager.h"

namespace velmora {

// Where the player starts a game: against whoever the server finds, or against a friend from the list.
// Friends can be looked for and removed here, too.
class SearchAndNewgameController : public Component {
 public:
  Ref<Node> cellParent;
  Ref<Node> noFriends;                 // what a player without friends sees
  std::vector<Ref<Node>> friendTools;  // and what only the others need
  Ref<Node> cell;                      // template of a FriendCellScript
  Ref<TutorialManager> tutorialManager;
  Ref<UserPopup> userPopup;
  Ref<Node> editFriendsButton, cancelButton, removeFriendsButton;
  Ref<Node> gameLimitController, userSearchPage, popUp;  // templates
  Ref<InputField> searchField;

  void Setup();
  void StartRandomGame();
  void Search(const std::string& text);
  void UpdateFriendList();

  void EditFriendsOnClick();
  void CancelEditFriends();
  void RemoveSelectedFriends();
  void OpenSearchUser_OnClick();

  void created() override;
  static void describe(Describe& t);

 private:
  void AddFriendToList();
  void ShowUserPopup(const AbstractPlayer& player);
  void ToggleSelect(int64_t id, bool selected);
  void DeleteSelectedFriends();
  void OnFriendsDeleted();
  void StartGame();
  void StartGameAfterAd();
  void RandomGameSuccess(const Json& reply);
  void requestFailed(const Json& reply);

  std::vector<Ref<FriendCellScript>> cells_;
  std::vector<Friend> shownFriends_;
  std::set<int64_t> selectedFriendIds_;
};

}  // namespace velmora
