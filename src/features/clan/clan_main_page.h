#pragma once
#include "engine/label.h"
#include "engine/toggle.h"
#include "features/chat/clan_chat.h"
#include "features/clan/clan_view.h"
#include "features/clan/donation.h"
#include "ui/tutorial_manager.h"

namespace velmora {

// What the clan does together: its members buy tickets with their donations.
class ClanMainPageButtonsController : public Component {
 public:
  Ref<Node> donatePopupButton;  // beats while the member has no tickets
  Ref<DonateController> donateController;

  // `member` is the player, or none while the list lacks them. `onTickets` runs when there are more.
  void Setup(std::shared_ptr<ClanMemberModel> member, Action onTickets);
  void ShowDonatePopup();

  void disabled() override;
  static void describe(Describe& t);

 private:
  Routine beat();

  std::shared_ptr<ClanMemberModel> member_;
  Action onTickets_;
  Routine beating_;
};

// The clan at a glance, and what its members say.
class ClanMainPageController : public ClanView {
 public:
  Ref<Node> content;  // once there is a clan to show
  Ref<Label> clanNameText, clanPointsText, clanTicketsText;
  Ref<Node> clanAdvertiseButton;               // for leaders
  Ref<Toggle> gameJoinToggle, gameLeftToggle;  // whether the player takes part in the next clan game
  Ref<ClanMainPageButtonsController> clanMainPageButtons;
  Ref<ClanChatController> clanChat;
  Ref<Node> popupInfoTransform;  // template of the rules
  Ref<TutorialManager> tutorialManager;

  void Setup();  // each time that the player is here again
  void LoadClan();
  void ShowInfoPopup();
  void ClanProfileButtonOnClick();
  void GameJoinToggleGroupOnClick();

  static void describe(Describe& t);

 private:
  void ShowClan(ClanModel& clan) override;
  void FetchUserClanFailure(const Json& reply);
  void GoBack();
};

}  // namespace velmora
