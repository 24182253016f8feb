/*
 * Shows a clan member's small profile with the actions that the player may take on them.
 * MiniProfileManager opens the popup, remembers the member and the caller's action, and adds
 * buttons according to who is looking at whom. Changes to the clan go through ShowConfirmation,
 * which sends the request after a "Yes", and end in OnChanged. Friend requests and challenges are
 * passed to `userPopup` without that question.
 */
#include "features/clan/member_profile.h"

#include "core/localization.h"
#include "engine/describe.h"
#include "features/profile/shown_profile.h"
#include "model/games/current_game_holder.h"
#include "model/local_player.h"
#include "ui/scene_navigator.h"
#include "ui/waiting.h"

namespace velmora {
namespace {

using Localization::GetText;

const Registered<UserMiniProfile> profileType("UserMiniProfile");
const Registered<MiniProfileManager> managerType("MiniProfileManager");

LocalPlayer& me() { return LocalPlayer::GetInstance(); }

}  // namespace

void UserMiniProfile::Setup(const ClanMemberModel& member, Action onAvatarClick) {
  avatar->CreateAvatar(*member.avatar);
  avatarButton->click.add(std::move(onAvatarClick));
  titleUsername->setText(member.username);
  role->setText(GetText(nameOf(member.role)));
  level->setText(GetText("Level") + " " + std::to_string(member.level));
}

void UserMiniProfile::add(Ref<Button>& button, Action action) {
  // Showing the button and giving it its action go together, so a button that AddActions passes
  // over stays as the template has it.
  button->node().setActive(true);
  button->click.add(std::move(action));
}

void UserMiniProfile::OnClose() { SceneNavigator::BackFrom(*this); }

void UserMiniProfile::describe(Describe& t) {
  using P = UserMiniProfile;
  t.members<&P::avatar, &P::avatarButton, &P::titleUsername, &P::role, &P::level, &P::donate, &P::promote,
            &P::demote, &P::kick, &P::leave, &P::friendRequest, &P::challengeRequest>()
      .handlers<&P::OnClose>();
}

// ---- What the player can do

void MiniProfileManager::ShowUserMiniProfile(std::shared_ptr<ClanMemberModel> player, Action onChanged) {
  auto* profile = SceneNavigator::OpenClonedPopup<UserMiniProfile>(userMiniProfile, nullptr);
  if (!profile) return;
  // The state changes only once a popup is there. It must be set before Setup and AddActions,
  // which read `player_`.
  player_ = std::move(player);
  onChanged_ = std::move(onChanged);
  openedProfile_ = profile;
  profile->Setup(*player_, {this, &MiniProfileManager::ShowMemberProfile});
  AddActions(*profile);
}

void MiniProfileManager::AddActions(UserMiniProfile& profile) {
  using M = MiniProfileManager;
  // On their own profile players can donate or leave. The return keeps them from being offered a
  // kick, a friend request or a challenge to themselves.
  if (player_->IsLocalPlayer()) {
    profile.AddDonate({this, &M::Donate});
    return profile.AddLeave({this, &M::LeaveClan});
  }
  // Changing roles is for the owner alone: an admin can be demoted, anyone else promoted.
  if (me().IsClanOwner())
    player_->IsAdmin() ? profile.AddDemote({this, &M::DemotePlayer})
                       : profile.AddPromote({this, &M::PromotePlayer});
  // An owner may remove any other member, an admin only those who are plain members. An admin who
  // looks at another admin or at the owner gets no such button.
  if (me().IsClanOwner() || (me().IsClanAdmin() && player_->IsMember())) profile.AddKick({this, &M::KickOut});
  if (!me().IsFriend(player_->id)) profile.AddFriendRequest({this, &M::SendFriendRequest});
  profile.AddChallengeRequest({this, &M::ChallengeMember});
}

// Asks first and applies `change` on "Yes"; "No" has an empty action. The callers supply just the
// request, while waiting, failure and what follows are the same for them.
void MiniProfileManager::ShowConfirmation(const char* title, const char* question, Change change) {
  auto send = [change](MiniProfileManager& self) {
    // The clan is looked up when the player answers, not when the question is put. The copy of the
    // pointer also keeps it alive during the call, should the holder change.
    const auto clan = CurrentGameHolder::CurrentClan;
    if (!clan) return;  // the player has been removed meanwhile
    const Waiting wait(self);
    change(*clan, *self.player_, wait.then(&MiniProfileManager::OnChanged), wait.failed());
  };
  PopupView::Open({.title = GetText(title),
                   .message = GetText(question, {{"$$user", player_->username}}),
                   .namesPlayer = true,
                   .buttons = {GetText("Yes"), GetText("No")},
                   .actions = {{this, send}, {}}});
}

void MiniProfileManager::OnChanged() {
  // The caller refreshes its view first, then the profile goes. The player may have closed it
  // while the request was under way, hence the check.
  onChanged_();
  if (openedProfile_) openedProfile_->OnClose();
}

void MiniProfileManager::PromotePlayer() {
  // Role changes are made on the member, so the clan passed in goes unused here and in
  // DemotePlayer. Removing and leaving are done by the clan.
  ShowConfirmation(
      "Promote", "Sure_To_Promote",
      [](ClanModel&, ClanMemberModel& member, Reply done, Reply failed) { member.Promote(done, failed); });
}

void MiniProfileManager::DemotePlayer() {
  ShowConfirmation(
      "Demote", "Sure_To_Demote",
      [](ClanModel&, ClanMemberModel& member, Reply done, Reply failed) { member.Demote(done, failed); });
}

void MiniProfileManager::KickOut() {
  ShowConfirmation("kick", "Sure_To_kick",
                   [](ClanModel& clan, ClanMemberModel& member, Reply done, Reply failed) {
                     clan.KickOut(member, done, failed);
                   });
}

// The tab then shows what there is for players without a clan.
void MiniProfileManager::LeaveClan() {
  ShowConfirmation("Leave", "Sure_To_Leave", [](ClanModel& clan, ClanMemberModel&, Reply done, Reply failed) {
    clan.LeaveClan(done, failed);
  });
}

void MiniProfileManager::SendFriendRequest() {
  // The profile is closed by the callback given to AddFriend, not at the tap. OnChanged is not
  // run, as the clan stays the same.
  userPopup->AddFriend(*player_, {openedProfile_.get(), &UserMiniProfile::OnClose});
}

void MiniProfileManager::ChallengeMember() { userPopup->GameInvite(*player_, node().root()); }

// Opened by a tap on the avatar, for the player's own profile too, as Setup receives this action
// whoever is shown.
void MiniProfileManager::ShowMemberProfile() { ShownProfile::Open(*player_, node().root()); }

void MiniProfileManager::describe(Describe& t) {
  using M = MiniProfileManager;
  t.members<&M::userMiniProfile, &M::donateController, &M::userPopup>();
}

}  // namespace velmora
