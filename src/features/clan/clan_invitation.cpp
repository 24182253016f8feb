/*
 * Keeps the action that Setup was given and runs it after navigating back, so Setup has to come
 * before the first click.
 */
#include "features/clan/clan_invitation.h"

#include "engine/describe.h"
#include "ui/scene_navigator.h"

namespace velmora {

static const Registered<ClanInvitationPopup> type("ClanInvitationPopup");

void ClanInvitationPopup::OnClick() {
  OnClose();
  action_();
}

void ClanInvitationPopup::OnClose() { SceneNavigator::BackFrom(*this); }

void ClanInvitationPopup::describe(Describe& t) {
  t.handlers<&ClanInvitationPopup::OnClick, &ClanInvitationPopup::OnClose>();
}

}  // namespace velmora
