#pragma once
#include "features/clan/clan_member_row.h"
#include "features/profile/player_popup.h"
#include "model/clan/clan_model.h"

namespace velmora {

// A clan at a glance, wherever one is tapped: what it is like, who its members are, and the way in.
class ClanProfilePopup : public Component {
 public:
  Ref<Label> clanName, clanType, membersCount, clanScore, minLevel, clanDescription;
  Ref<Image> profileButton;  // the main action of whoever has a clan
  Ref<Node> joinButton, reportButton;
  Ref<Node> members, memberCell;  // their list and the template of a ClanPopupMemberCell
  Ref<UserPopup> userPopup;

  // Brings the clan before it shows it. A join request will name `source`. The pages to which it leads lie
  // over those in `parent`.
  static void Open(const AbstractClanModel& clan, JoinRequestSource source, Ref<Node> parent,
                   Callback<const ClanModel&> onOpened = {});

  void SeeProfileOnClick();
  void JoinClanOnClick();
  void OnNameClick();
  void ClosePopup();

  static void describe(Describe& t);

 private:
  void OpenPopup(std::shared_ptr<ClanModel> clan, JoinRequestSource source, Ref<Node> parent);
  void OpenUserPopup(const AbstractPlayer& player);

  std::shared_ptr<ClanModel> clan_;
  JoinRequestSource source_{};
  Ref<Node> parent_;
};

// One of its members. A tap offers what can be done with them.
class ClanPopupMemberCell : public ClanMemberRow {
 public:
  Ref<Label> score, weeklyDonation;
  Ref<Button> cellButton;

  void FillCell(const ClanMemberModel& member, int place);
  static void describe(Describe& t);
};

}  // namespace velmora
