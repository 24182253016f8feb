#pragma once
#include "model/abstract_player.h"
#include "ui/popup_view.h"

namespace velmora {

// What a tap on a player offers, wherever one is shown: a friendship and a game. Screens with players on them
// have one.
//
//   <UserPopup generalPopup="template:popup"/>       userPopup->ShowPopup(player, node().parent(), true,
//   false);
class UserPopup : public Component {
 public:
  Ref<Node> generalPopup;  // template

  // `popupParent`: what the popups lie on; without one, as last time.
  void ShowPopup(const AbstractPlayer& player, Ref<Node> popupParent, bool offerClanInvite, bool forceOpen);

  static bool isCurrentUser(int64_t playerId);
  static void describe(Describe& t);

 private:
  void ShowUserPopup();
  void AddFriend();
  void GameInvite();
  void StartGame();
  void tell(const char* title, const std::string& message);
  void requestFailed(const Json& reply);

  AbstractPlayer player_;
  Ref<Node> popupParent_;
};

}  // namespace velmora
