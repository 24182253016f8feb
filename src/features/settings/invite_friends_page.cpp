/*
 * Shows the player's code with the coins that the server flags promise, and passes each share
 * button on to Invitation. Open clones the page from its shared scene file and has Setup fill it,
 * which also logs the visit.
 */
#include "features/settings/invite_friends_page.h"

#include "analytics/analytics_manager.h"
#include "config/server_flags.h"
#include "engine/describe.h"
#include "engine/scene_file.h"
#include "model/local_player.h"
#include "ui/invitation.h"
#include "ui/scene_navigator.h"

namespace velmora {

static const Registered<InviteFriendsPage> type("InviteFriendsPage");

void InviteFriendsPage::Open(Ref<Node> parent) {
  // No page comes back when it couldn't be opened, so Setup, which uses the labels right away,
  // runs only on a real one.
  if (auto* page = SceneNavigator::OpenClonedState<InviteFriendsPage>(
          SceneFile::shared("invite_friends_page"), parent, {.bars = NoBars}))
    page->Setup();
}

void InviteFriendsPage::Setup() {
  coinAmountText->setText(std::to_string(ServerFlags::inviteRewardCoins));
  invitationCodeText->setText(LocalPlayer::GetInstance().invitationCode);
  AnalyticsManager::LogEvent("Visit Invite Scene");
}

void InviteFriendsPage::SocialMediaShareOnClick() { Invitation::Share(); }
void InviteFriendsPage::EmailShareOnClick() { Invitation::Mail(); }
void InviteFriendsPage::SmsShareOnClick() { Invitation::Sms(); }

void InviteFriendsPage::describe(Describe& t) {
  using P = InviteFriendsPage;
  t.members<&P::coinAmountText, &P::invitationCodeText>()
      .handlers<&P::SocialMediaShareOnClick, &P::EmailShareOnClick, &P::SmsShareOnClick>();
}

}  // namespace velmora
