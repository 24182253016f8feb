#pragma once
#include "model/abstract_player.h"
#include "ui/popup_view.h"

namespace velmora {

// What a tap on a player leads to, wherever one is shown: their profile, a friendship, a game, an
// invitation to one's own clan. What the game has no page for isn't offered. Screens with players on them
// have one:
//
//   <UserPopup gameLimitController="template:game_limits"/>
//   userPopup->ShowPopup(player, node().parent(), true, false);
class UserPopup : public Component {
 public:
  Ref<Node> gameLimitController;  // template

  // The popups and the profile lie on `popupParent`; without one, where they lay the last time. `forceOpen`
  // opens a profile over another one. The signed-in player's opens at once.
  void ShowPopup(const AbstractPlayer& player, Ref<Node> popupParent, bool offerClanInvite, bool forceOpen);

  // One of its actions alone, for screens that offer more than these.
  void AddFriend(const AbstractPlayer& player, Action onAdded = {});
  void GameInvite(const AbstractPlayer& player, Ref<Node> popupParent);

  static bool isCurrentUser(int64_t playerId);
  static bool CanInviteToClan(const AbstractPlayer& player);
  static void InviteToClan(const AbstractPlayer& player, Action onSent = {});
  static void describe(Describe& t);

 private:
  void ShowUserPopup(bool offerClanInvite);
  void SeeProfile();
  void Befriend() { AddFriend(player_); }
  void Challenge() { GameInvite(player_, popupParent_); }
  void StartGame();
  void Invite() { InviteToClan(player_); }

  AbstractPlayer player_;
  Ref<Node> popupParent_;
  bool forceOpen_ = false;
};

}  // namespace velmora
