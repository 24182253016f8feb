#pragma once
#include "engine/controls/recycling_list.h"
#include "engine/label.h"
#include "features/clan/clan_view.h"
#include "features/clan/member_profile.h"

namespace velmora {

class ClanMemberTabController;

// A member of the player's clan in the list of them.
class ClanMemberCell : public Component, public ListCell {
 public:
  Ref<AvatarController> avatar;
  Ref<Label> username, score, weeklyDonation, role, index;
  Ref<Image> userMemberShade;  // the ground, which marks the player's own row

  void ScrollCellIndex(int row) override;
  void OnClick();
  static void describe(Describe& t);

 private:
  void SetupCell(std::shared_ptr<ClanMemberModel> member, int row);

  std::shared_ptr<ClanMemberModel> memberModel_;
  Ref<ClanMemberTabController> memberTab_;
};

// The members of the player's clan, and the ways to more of them.
class ClanMemberTabController : public ClanView {
 public:
  Ref<Node> inviteFriendsButton;
  Ref<Node> advertiseButton;  // for leaders
  Ref<Node> giveAwayButton;   // for them too, in builds that have a gift shop
  Ref<RecyclingList> clanMembersScroll;
  Ref<Node> clanInvitationPopup, clanGameParticipantPopup;  // templates
  Ref<MiniProfileManager> userMiniProfile;

  void ShowUserMiniProfile(std::shared_ptr<ClanMemberModel> member);
  void ShowInvitePopup();
  void ShowGameParticipantsPopup();
  void ShowAdsPage();
  void OpenGiftShop();

  void enabled() override;
  static void describe(Describe& t);

 private:
  void ShowClan(ClanModel& clan) override;
  void CaptureAndShareInvitation();
};

}  // namespace velmora
