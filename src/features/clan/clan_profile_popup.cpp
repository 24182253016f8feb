/*
 * Fetches a clan and shows it in a popup cloned from a shared scene, with its facts, its members
 * and the ways onward. Open starts the fetch, and the popup comes into being only when that
 * succeeds. OpenPopup then stores the clan, the source and the parent node before it fills the
 * labels, because the button handlers and the member rows read them later. The row cells build on
 * ClanMemberRow and hand a tap back to the popup.
 */
#include "features/clan/clan_profile_popup.h"

#include "config/server_flags.h"
#include "core/localization.h"
#include "engine/describe.h"
#include "engine/scene_file.h"
#include "features/clan/clan_profile.h"
#include "features/profile/report_name_popup.h"
#include "model/local_player.h"
#include "ui/hierarchy_utils.h"
#include "ui/scene_navigator.h"
#include "ui/waiting.h"

namespace velmora {

using Localization::GetText;

namespace {

const Registered<ClanProfilePopup> popupType("ClanProfilePopup");
const Registered<ClanPopupMemberCell> cellType("ClanPopupMemberCell");

}  // namespace

void ClanProfilePopup::Open(const AbstractClanModel& clan, JoinRequestSource source, Ref<Node> parent,
                            Callback<const ClanModel&> onOpened) {
  auto show = [source, parent, opened = onOpened.pinned()](const std::shared_ptr<ClanModel>& fetched) {
    if (!parent) return;  // everything has begun anew meanwhile
    auto* popup =
        SceneNavigator::OpenClonedPopup<ClanProfilePopup>(SceneFile::shared("clan_profile_popup"), nullptr);
    if (!popup) return;
    // The popup is filled before the caller hears of it, so `opened` finds it complete.
    popup->OpenPopup(fetched, source, parent);
    opened(*fetched);
  };
  const Waiting wait;
  clan.ClanFetch(wait.then(show), wait.failed());
}

void ClanProfilePopup::OpenPopup(std::shared_ptr<ClanModel> clan, JoinRequestSource source,
                                 Ref<Node> parent) {
  clan_ = std::move(clan);
  source_ = source;
  parent_ = parent;
  clanName->setText(clan_->title);
  // Any type other than the public one is shown as "Private".
  clanType->setKey(clan_->type == ClanModel::CLAN_PUBLIC_TYPE ? "Public" : "Private");
  membersCount->setText(GetText("Members_Size", {{"$$members", std::to_string(clan_->size)}}));
  clanScore->setText(std::to_string(clan_->score));
  minLevel->setText(GetText("Required_Level") + ": " + std::to_string(clan_->minLevel));
  clanDescription->setText(clan_->desc);
  const bool hasClan = LocalPlayer::GetInstance().HasClan();
  // Whoever has a clan already gets no join button, and the profile button takes on the picture
  // "ui/button" instead. Without a clan it keeps the picture it has in the scene.
  joinButton->setActive(!hasClan);
  if (hasClan) profileButton->setPicture("ui/button");
  reportButton->setActive(ServerFlags::showReportUsernamePopup);
  int place = 0;
  HierarchyUtils::FillList<ClanPopupMemberCell>(
      *members, *memberCell, clan_->members, [&](auto& cell, auto& member) {
        // The place goes up before it is used, so the first row is number 1. Ranks follow the
        // order of `members` as it stands, without sorting here.
        cell.FillCell(*member, ++place);
        // The handler takes its own copy of `member`, since the reference passed to this lambda
        // belongs to the filling of the list and a tap comes later.
        cell.cellButton->click = {this, [member](ClanProfilePopup& popup) { popup.OpenUserPopup(*member); }};
      });
}

void ClanProfilePopup::OpenUserPopup(const AbstractPlayer& player) {
  userPopup->ShowPopup(player, parent_, true, true);  // a profile may be what led here
}

void ClanProfilePopup::SeeProfileOnClick() {
  ClosePopup();
  ClanProfileController::Open(clan_, source_, parent_);
}

// The popup stays open while a join request is under way and closes when joinClan reports that the
// player has read the answer.
void ClanProfilePopup::JoinClanOnClick() { joinClan(*clan_, source_, {this, &ClanProfilePopup::ClosePopup}); }

void ClanProfilePopup::OnNameClick() {
  // The same flag governs the report button, but the name can be tapped by itself, so it is
  // checked here as well.
  if (ServerFlags::showReportUsernamePopup)
    ReportNamePopup::OpenReportPopup(GetText("Report_ClanName"), GetText("Report_ClanName_Description"),
                                     clan_->id, &ClanModel::ReportClanName);
}

void ClanProfilePopup::ClosePopup() { SceneNavigator::BackFrom(*this); }

void ClanProfilePopup::describe(Describe& t) {
  using C = ClanProfilePopup;
  t.members<&C::clanName, &C::clanType, &C::membersCount, &C::clanScore, &C::minLevel, &C::clanDescription,
            &C::profileButton, &C::joinButton, &C::reportButton, &C::members, &C::memberCell, &C::userPopup>()
      .handlers<&C::SeeProfileOnClick, &C::JoinClanOnClick, &C::OnNameClick, &C::ClosePopup>();
}

void ClanPopupMemberCell::FillCell(const ClanMemberModel& member, int place) {
  ShowMember(member, place);
  score->setText(std::to_string(member.score));
  weeklyDonation->setText(std::to_string(member.weeklyDonation));
  // The player's own row is switched off, so the popup for other players does not open on oneself.
  cellButton->setOn(!member.IsLocalPlayer());
}

void ClanPopupMemberCell::describe(Describe& t) {
  using C = ClanPopupMemberCell;
  // The base describes its fields first. Without this call those inherited from ClanMemberRow
  // would be missing from the description.
  ClanMemberRow::describe(t);
  t.members<&C::score, &C::weeklyDonation, &C::cellButton>();
}

}  // namespace velmora
