/*
 * Turns a tap on a player into a choice of actions and carries out the one chosen. ShowPopup keeps
 * the player, the parent node and forceOpen in fields, because the popup's buttons call methods
 * without arguments that read them back. Requests go through LocalPlayer, with both outcomes
 * wrapped by a Waiting.
 */
#include "features/profile/player_popup.h"

#include <algorithm>

#include "config/server_flags.h"
#include "core/localization.h"
#include "engine/describe.h"
#include "features/new_game/game_limits.h"
#include "features/profile/shown_profile.h"
#include "model/local_player.h"
#include "ui/scene_navigator.h"
#include "ui/waiting.h"

namespace velmora {

using Localization::GetText;

namespace {

const Registered<UserPopup> type("UserPopup");

LocalPlayer& me() { return LocalPlayer::GetInstance(); }

}  // namespace

bool UserPopup::isCurrentUser(int64_t playerId) { return playerId == me().id; }

bool UserPopup::CanInviteToClan(const AbstractPlayer& player) {
  // Plain members of a clan can't invite. A player whose id is already among the invited ones
  // isn't offered again.
  return ServerFlags::clanActive && me().HasClan() && ServerFlags::haveInviteToClan && player.HasNoClan() &&
         me().clanRole != ClanRole::MEMBER && std::ranges::count(me().clanInvitedPlayerIds, player.id) == 0;
}

void UserPopup::ShowPopup(const AbstractPlayer& player, Ref<Node> popupParent, bool offerClanInvite,
                          bool forceOpen) {
  forceOpen_ = forceOpen;
  if (popupParent) popupParent_ = popupParent;
  // A copy, since the buttons are pressed after this call, when the caller's object may be gone.
  player_ = player;
  isCurrentUser(player.id) ? SeeProfile() : ShowUserPopup(offerClanInvite);
}

void UserPopup::ShowUserPopup(bool offerClanInvite) {
  std::vector<std::string> labels;
  std::vector<Action> actions;
  // Adds label and action together or not at all, so that both lists keep the same order. For a
  // friend without a clan invitation they hold See_Profile and Game_Request, each at the index of
  // its method.
  auto offer = [&](bool offered, const char* key, void (UserPopup::*action)()) {
    if (!offered) return;
    labels.push_back(GetText(key));
    actions.emplace_back(this, action);
  };
  const bool isFriend = me().IsFriend(player_.id);
  offer(true, "See_Profile", &UserPopup::SeeProfile);
  offer(!isFriend, "+Friend", &UserPopup::Befriend);
  offer(true, "Game_Request", &UserPopup::Challenge);
  offer(offerClanInvite && CanInviteToClan(player_), "CLAN_SEND_INVITATION", &UserPopup::Invite);

  const char* question = isFriend ? "Do_You_Want_To_See_Profile" : "Do_You_Want_To_Be_Friend_See_Profile";
  PopupView::Open({.title = player_.username,
                   .message = GetText(question, {{"$$username", player_.username}}),
                   .namesPlayer = true,
                   .buttons = labels,
                   .actions = actions,
                   .cross = true,
                   .greenButtons = true});
}

void UserPopup::SeeProfile() { ShownProfile::Open(player_, popupParent_, forceOpen_); }

void UserPopup::AddFriend(const AbstractPlayer& player, Action onAdded) {
  const Waiting wait(*this);
  me().AddFriend(player, wait.then([onAdded] { onAdded(); }), wait.failed());
}

void UserPopup::GameInvite(const AbstractPlayer& player, Ref<Node> popupParent) {
  // StartGame reads the opponent from this field, also when it runs later as a callback. Challenge
  // passes player_ itself, so this can assign the field to itself.
  player_ = player;
  popupParent_ = popupParent;
  if (me().CountActiveGamesWithOpponent(player_.id) > 0)
    return tell("Error", GetText("have_unfinished_game"));
  const Action start{this, &UserPopup::StartGame};
  // A lack of room for a turn ends the check before RoomForGame is asked. RoomForGame also gets
  // StartGame as its callbacks; here the game starts only if both say yes.
  if (GameLimits::RoomForTurn("Error") &&
      GameLimits::RoomForGame(popupParent_, gameLimitController, start, start, start))
    StartGame();
}

void UserPopup::StartGame() {
  const Waiting wait(*this);
  me().GameInvite(player_.id, wait.then([] { SceneNavigator::BackTo("MainScene"); }), wait.failed(), false);
}

void UserPopup::InviteToClan(const AbstractPlayer& player, Action onSent) {
  const Waiting wait;
  // Calls onSent before the message, so a screen such as the profile has updated its invite button
  // by then.
  auto sent = [onSent] {
    onSent();
    tell("Success", GetText("CLAN_INVITATION_SENT"));
  };
  me().InviteToClan(player, wait.then(sent), wait.failed());
}

void UserPopup::describe(Describe& t) { t.members<&UserPopup::gameLimitController>(); }

}  // namespace velmora
