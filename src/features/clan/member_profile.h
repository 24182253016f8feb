#pragma once
#include "engine/controls/button.h"
#include "engine/label.h"
#include "features/clan/donation.h"
#include "features/profile/player_popup.h"
#include "model/clan/clan_model.h"
#include "ui/avatar_controller.h"

namespace velmora {

// A member of the player's clan from near, and what the player can do with them. Buttons are seen once they
// have something to do.
class UserMiniProfile : public Component {
 public:
  Ref<AvatarController> avatar;
  Ref<Button> avatarButton;  // on the face
  Ref<Label> titleUsername, role, level;
  Ref<Button> donate, promote, demote, kick, leave, friendRequest, challengeRequest;

  void Setup(const ClanMemberModel& member, Action onAvatarClick);
  void AddDonate(Action action) { add(donate, std::move(action)); }
  void AddPromote(Action action) { add(promote, std::move(action)); }
  void AddDemote(Action action) { add(demote, std::move(action)); }
  void AddKick(Action action) { add(kick, std::move(action)); }
  void AddLeave(Action action) { add(leave, std::move(action)); }
  void AddFriendRequest(Action action) { add(friendRequest, std::move(action)); }
  void AddChallengeRequest(Action action) { add(challengeRequest, std::move(action)); }
  void OnClose();
  static void describe(Describe& t);

 private:
  void add(Ref<Button>& button, Action action);
};

// What a tap on a member of the player's clan leads to, by the roles of both.
class MiniProfileManager : public Component {
 public:
  Ref<Node> userMiniProfile;  // template
  Ref<DonateController> donateController;
  Ref<UserPopup> userPopup;  // does what can be done with any player

  // `onChanged` runs when the member has another role or more tickets, or is gone.
  void ShowUserMiniProfile(std::shared_ptr<ClanMemberModel> player, Action onChanged);
  static void describe(Describe& t);

 private:
  void AddActions(UserMiniProfile& profile);
  void Donate() { donateController->ShowDonatePopup(player_, onChanged_); }
  void PromotePlayer();
  void DemotePlayer();
  void KickOut();
  void LeaveClan();
  void SendFriendRequest();
  void ChallengeMember();
  void ShowMemberProfile();
  using Change = void (*)(ClanModel& clan, ClanMemberModel& member, Reply onSuccess, Reply onFailure);
  void ShowConfirmation(const char* title, const char* question, Change change);
  void OnChanged();

  std::shared_ptr<ClanMemberModel> player_;
  Action onChanged_;
  Ref<UserMiniProfile> openedProfile_;
};

}  // namespace velmora
