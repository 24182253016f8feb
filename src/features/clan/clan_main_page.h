#pragma once
#include "engine/controls/toggle.h"
#include "engine/label.h"
#include "features/chat/clan_chat.h"
#include "features/clan/clan_view.h"
#include "features/clangame/clan_game_buttons.h"
#include "ui/tutorial_manager.h"

namespace velmora {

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
