#pragma once
#include "app/game_lists.h"
#include "app/rate_us.h"
#include "core/json.h"
#include "engine/controls/pull_to_refresh.h"
#include "engine/label.h"
#include "features/events/special_event_controller.h"
#include "features/events/vori_pass_controller.h"
#include "features/profile/level_up.h"
#include "features/shop/unlimited_games_button.h"
#include "model/until_reply.h"
#include "net/message_pipe.h"
#include "ui/tutorial_manager.h"

namespace velmora {

class MainScreenState;
class TabBar;

// The home screen: who the player is, and their games by whose turn it is. It follows the real-time events of
// the games while it is open.
class MainScene : public Component {
 public:
  Ref<GameLists> gameLists;
  Ref<PullToRefresh> pullToRefresh;
  Ref<Label> _UserName, clanName, _WeeklyScore, _Score;
  Ref<Node> fastRegisterBtn;  // in place of a guest's name
  Ref<Node> freeCoinSceneButton, freeLuckySpinBadge;
  Ref<UnlimitedGameButtonController> unlimitedGameButton, miniUnlimitedGameButton;
  Ref<VoriPassController> voriPassController;  // with the small button, in place of the large one
  Ref<SpecialEventController> specialEventController;
  Ref<TutorialManager> tutorialManager;
  Ref<LevelUpManager> levelupManager;
  Ref<RateUsPopup> rateUsPopup;
  Ref<MainScreenState> mainScreenState;
  Ref<TabBar> tabbar;
  Ref<AvatarController> avatar;

  void Setup();  // each time that the player is here again
  void UpdateGameList();
  void OnGamesChanged();                 // by an event, which may not say all
  void CountEvent() { ++eventsHeard_; }  // a reply that is on its way may not know of it
  void UpdateView();
  void ShowClan();
  void Refresh();  // asks the server
  void CatchUp();  // the same while the player goes on

  void FetchGame(std::shared_ptr<AbstractGame> game);
  void LoadAllFinishedGames() { gameLists->ShowAllFinished(); }
  void RemoveFinishedGames();
  void GoToClanPage();
  void OpenFastRegister();
  const Tutorial* GetCurTutorial() const { return tutorialManager->CurrTutorial(); }
  void SetupTabbarBadges();
  bool isHere() const;  // with nothing over it
  // The one of the two that is shown.
  UnlimitedGameButtonController& ActiveUnlimitedButton() const;

  void created() override;
  void enabled() override;
  void started() override { Setup(); }
  void disabled() override { MessagePipe::StopListening(this); }
  static void describe(Describe& t);

 private:
  Routine listenSoon();
  Routine askForRating();
  Routine loadOnceHere(Reply again);
  Routine GreetNewGuest();
  void StartFirstSteps();
  void ShowPlayer();
  void ShowLoaded(int heardBefore);
  void ShowName();
  void SetupUnlimitedButton();
  void RefreshFailCallBack(const Json& reply);
  void OnFinishedGamesRemoved();
  void HandleReceiveMessage(const Json& event);
  void HandleChangeLevel(const Json& event);

  Asking asking_;
  Routine catchingUp_;
  int eventsHeard_ = 0;  // about games, and whatever else a reply may not know yet
};

}  // namespace velmora
