/*
 * Offers the player to invite friends, in one of two pop-ups, after every twentieth step of a
 * stored counter. IsDue only reads the counter, and Show steps it on before it opens a pop-up. One
 * form shares the player's code straight away, the other leads to the page for invitations; both
 * report the press to the analytics.
 */
#include "features/new_game/invite_popup.h"

#include "analytics/analytics_manager.h"
#include "core/localization.h"
#include "engine/preferences.h"
#include "features/settings/invite_friends_page.h"
#include "model/local_player.h"
#include "ui/invitation.h"
#include "ui/popup_view.h"

namespace velmora {

using Localization::GetText;

namespace {

constexpr auto kCounter = "invitePopupCounter";  // of the rounds played
constexpr int64_t kEvery = 20;

Form playerData() {
  const auto& me = LocalPlayer::GetInstance();
  return {{"PlayerID", me.id}, {"PlayerLVL", me.level}, {"PlayerCurrentCoins", me.coin->amount}};
}

void pressed() { AnalyticsManager::LogParamedEvent("PressIviteFromPopup", {{"sceneName", "PopUp"}}); }

void offerCode() {
  AnalyticsManager::LogParamedEvent("InviteNewPlayersPopUpShown", playerData());
  const std::string& code = LocalPlayer::GetInstance().invitationCode;
  // Runs at the tap, so the player's data in the second report are those of that moment.
  const auto share = [] {
    pressed();
    AnalyticsManager::LogParamedEvent("InviteNewPlayersPopUpClicked", playerData());
    Invitation::Share();
  };
  auto* popup = PopupView::Open({.message = GetText("Get_Coin_By_Inviting_New", {{"$$code", code}}),
                                 .namesPlayer = true,
                                 .buttons = {GetText("Invite")},
                                 .actions = {share},
                                 .cross = true,
                                 .shine = true,
                                 .titleSprite = "Images/popup/invite"});
  if (popup) popup->SetForceClose();
}

void offerPage(Ref<Node> parent) {
  // The parent is copied into the action, as the tap comes long after this function has returned.
  const auto open = [parent] {
    pressed();
    InviteFriendsPage::Open(parent);
  };
  const auto refuse = [] { AnalyticsManager::LogEvent("PressNotNowInInvitePopup"); };
  PopupView::Open({.title = GetText("Do_You_Want_Coin"),
                   .message = GetText("Get_Coin_By_Inviting"),
                   .buttons = {GetText("Share"), GetText("Not_Now")},
                   .actions = {open, refuse}});
}

}  // namespace

bool InvitePopup::IsDue() {
  // 20 and 40 are due, 21 is not. 0 would pass the division as well, so it is ruled out by itself.
  const int64_t rounds = Preferences::getInt(kCounter);
  return rounds != 0 && rounds % kEvery == 0;
}

void InvitePopup::Show(Ref<Node> parent, bool withCode) {
  // From 20 the counter goes to 21, so the same offer isn't due again at once.
  Preferences::setInt(kCounter, Preferences::getInt(kCounter) + 1);
  withCode ? offerCode() : offerPage(parent);
}

}  // namespace velmora
