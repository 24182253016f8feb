/*
 * Lists the members of the current clan and opens the popups and pages around that list. ShowClan
 * gives the recycling list its row count, and each cell then looks up its own member in the
 * current clan by row number. A click goes from the cell back to the tab, which opens the mini
 * profile with refresh as its callback. Cells and tab thus depend on the same clan and on the
 * order of its members.
 */
#include "features/clan/clan_members.h"

#include "analytics/analytics_manager.h"
#include "config/server_flags.h"
#include "core/localization.h"
#include "core/settings.h"
#include "engine/describe.h"
#include "features/clan/clan_invitation.h"
#include "features/clan/clan_main.h"
#include "features/clangame/clan_game_participants.h"
#include "model/games/current_game_holder.h"
#include "model/local_player.h"
#include "platform/links.h"
#include "ui/invitation.h"
#include "ui/scene_navigator.h"
#include "ui/screenshot.h"
#include "ui/theme_colors.h"

namespace velmora {

static const Registered<ClanMemberCell> cellType("ClanMemberCell");
static const Registered<ClanMemberTabController> tabType("ClanMemberTabController");

// ---- A row

void ClanMemberCell::ScrollCellIndex(int row) {
  // Found before anything is shown, because OnClick goes through it.
  memberTab_ = node().inParents<ClanMemberTabController>();
  const auto& clan = CurrentGameHolder::CurrentClan;
  // The clan may have shrunk since the list got its count: with a count of 20 and 19 members left,
  // row 19 is skipped and the cell keeps what it had. A negative row turns into a huge number in
  // the cast and is skipped too.
  if (clan && static_cast<size_t>(row) < clan->members.size())
    SetupCell(clan->members[static_cast<size_t>(row)], row);
}

// Rows count from 0 but places from 1, so row 0 shows "1". Cells are used again for other members,
// so the shade is set both ways, not just for the player's own row.
void ClanMemberCell::SetupCell(std::shared_ptr<ClanMemberModel> member, int row) {
  username->setText(member->username);
  avatar->CreateAvatar(*member->avatar);
  score->setText(std::to_string(member->score));
  weeklyDonation->setText(std::to_string(member->weeklyDonation));
  role->setText(Localization::GetText(nameOf(member->role)));
  index->setText(std::to_string(row + 1));
  userMemberShade->setColor(*ThemeColors::ByName(member->IsLocalPlayer() ? "mint" : "white"));
  // Moved last, since the pointer is null afterwards and the lines above still read from it.
  memberModel_ = std::move(member);
}

void ClanMemberCell::OnClick() { memberTab_->ShowUserMiniProfile(memberModel_); }

void ClanMemberCell::describe(Describe& t) {
  using C = ClanMemberCell;
  t.members<&C::avatar, &C::username, &C::score, &C::weeklyDonation, &C::role, &C::index,
            &C::userMemberShade>()
      .handlers<&C::OnClick>();
}

// ---- The tab

void ClanMemberTabController::enabled() {
  ClanView::enabled();
  clanMembersScroll->setNormalizedPosition(0);
}

void ClanMemberTabController::ShowClan(ClanModel& clan) {
  inviteFriendsButton->setActive(ServerFlags::clanHasFriendInvitation);
  const auto member = clan.Me();
  const bool leads = member && !member->IsMember();
  advertiseButton->setActive(leads);
  // All three have to hold: the build's setting, a rank above plain member and Fa as the current
  // language.
  giveAwayButton->setActive(AppConstants::giftShopButtons && leads &&
                            Localization::currentLanguage == Language::Fa);
  // The count goes in before the refresh, which should work with the new number of rows.
  clanMembersScroll->totalCount = static_cast<int>(clan.members.size());
  clanMembersScroll->RefreshCells();
}

void ClanMemberTabController::ShowUserMiniProfile(std::shared_ptr<ClanMemberModel> member) {
  userMiniProfile->ShowUserMiniProfile(std::move(member), {this, &ClanMemberTabController::refresh});
}

void ClanMemberTabController::ShowInvitePopup() {
  if (auto* popup = SceneNavigator::OpenClonedPopup<ClanInvitationPopup>(clanInvitationPopup, nullptr))
    popup->Setup({this, &ClanMemberTabController::CaptureAndShareInvitation});
}

void ClanMemberTabController::ShowGameParticipantsPopup() {
  SceneNavigator::OpenClonedPopup<ClanGameParticipantPopup>(clanGameParticipantPopup, nullptr);
}

// This tab has to lie below a WithClanController in the scene, for the result of the search is
// used directly.
void ClanMemberTabController::ShowAdsPage() { node().inParents<WithClanController>()->ShowAdsPage(); }

void ClanMemberTabController::OpenGiftShop() {
  const auto& me = LocalPlayer::GetInstance();
  AnalyticsManager::LogParamedEvent(
      "Vori Community Button",
      {{"PlayerID", me.id}, {"PlayerLVL", me.level}, {"PlayerCoins", me.coin->amount}});
  Links::open(Settings::link("giftShop") + "?utm_medium=gameclan&utm_source=tivolen_xel&utm_campaign=quiz");
}

// The popup has closed by then.
void ClanMemberTabController::CaptureAndShareInvitation() {
  const std::string file = Screenshot::NewFile();
  // The callback runs later and holds nothing but its own copy of the file name. It therefore
  // looks up the clan anew and shares nothing if the player has none by then. A failed capture
  // doesn't stop the sharing.
  Screenshot::CaptureScreenshot(*this, 0.3f, file, [file](bool taken) {
    if (const auto& clan = CurrentGameHolder::CurrentClan)
      Invitation::ShareClan(clan->title, taken ? file : "");
  });
}

void ClanMemberTabController::describe(Describe& t) {
  using C = ClanMemberTabController;
  t.members<&C::inviteFriendsButton, &C::advertiseButton, &C::giveAwayButton, &C::clanMembersScroll,
            &C::clanInvitationPopup, &C::clanGameParticipantPopup, &C::userMiniProfile>()
      .handlers<&C::ShowInvitePopup, &C::ShowGameParticipantsPopup, &C::ShowAdsPage, &C::OpenGiftShop>();
}

}  // namespace velmora
