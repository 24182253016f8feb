#include "features/new_game/invite_popup.h"

#include "analytics/analytics_manager.h"
#include "core/localization.h"
#include "engine/preferences.h"
#include "features/settings/invitation.h"
#include "model/local_player.h"
#include "ui/popup_view.h"

namespace velmora {
namespace {

constexpr auto kCounter = "invitePopupCounter";  // of the rounds played
constexpr int64_t kEvery = 20;

Form playerData() {
  const auto& me = LocalPlayer::GetInstance();
  return {{"PlayerID", me.id}, {"PlayerLVL", me.level}, {"PlayerCurrentCoins", me.coin->amount}};
}

void invite() {
  AnalyticsManager::LogParamedEvent("PressIviteFromPopup", {{"sceneName", "PopUp"}});
  AnalyticsManager::LogParamedEvent("InviteNewPlayersPopUpClicked", playerData());
  Invitation::Share();
}

}  // namespace

bool InvitePopup::IsDue() {
  const int64_t rounds = Preferences::getInt(kCounter);
  return rounds != 0 && rounds % kEvery == 0;
}

void InvitePopup::Show() {
  Preferences::setInt(kCounter, Preferences::getInt(kCounter) + 1);
  AnalyticsManager::LogParamedEvent("InviteNewPlayersPopUpShown", playerData());
  const std::string& code = LocalPlayer::GetInstance().invitationCode;
  auto* popup =
      PopupView::Open({.message = Localization::GetText("Get_Coin_By_Inviting_New", {{"$$code", code}}),
                       .namesPlayer = true,
                       .buttons = {Localization::GetText("Invite")},
                       .actions = {invite},
                       .shine = true,
                       .titleSprite = "Images/popup/invite"});
  if (popup) popup->SetForceClose();
}

}  // namespace velmora
