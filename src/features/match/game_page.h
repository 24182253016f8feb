#pragma once
#include <string>
#include <vector>

#include "engine/controls/pull_to_refresh.h"
#include "features/match/board.h"
#include "features/match/game_result.h"
#include "features/profile/level_up.h"
#include "model/until_reply.h"
#include "ui/avatar_controller.h"
#include "ui/tutorial_manager.h"

namespace velmora {

// One player at the head of a game's page.
class BoardPlayer : public Component {
 public:
  Ref<Label> name, level;
  Ref<AvatarController> avatar;

  void Show(const AbstractPlayer& player);
  static void describe(Describe& t);
};

// In which the page's content lies. It tells whether a finger drags it.
class MyScrollView : public ScrollView {
 public:
  bool Dragging() const { return held(); }
};

// The page of one game against one opponent, the one that CurrentGameHolder holds: who plays, the six rounds,
// and one button for what comes next. It follows the opponent's moves while it is open.
class GameSceneController : public Component {
 public:
  Ref<BoardPlayer> user, opponent;
  Ref<Label> userScore, opponentScore;
  Ref<Board> board;
  Ref<GameResult> result;

  Ref<Button> gameButton;  // with one of two faces
  Ref<Node> activeFace, waitingFace;
  Ref<Label> gameButtonText;
  Ref<Node> playIcon, syncIcon;
  Ref<Node> againAndShare;  // in its place when the game is over
  Ref<Node> giveUpButton, addFriendButton;
  Ref<Button> giftShopButton;  // in builds that have one

  Ref<PullToRefresh> pullToRefresh;
  Ref<TutorialManager> tutorialManager;
  Ref<LevelUpManager> levelupManager;
  Ref<Node> gameLimitPopup, questionPreview;  // templates

  // Each time that the page is opened or returned to.
  void Setup(Action openRoundPage, Action openCategoryPage);

  void StartGame();
  void GiveUp();
  void AddFriend();
  void ShowOpponentProfile();
  void CanPlayAgain();
  void ShareGameScreenShot();
  void OpenGiftShop();
  void PullToRefreshGame() { Fetch(true); }
  void Fetch(bool isAsked);  // tells of a failure if the player has asked for it

  void created() override;
  void enabled() override;
  void disabled() override;
  static void describe(Describe& t);

 private:
  // What it shows.
  void ShowTab();
  void UpdateGameButtons();
  void GameButtonState();
  void Refresh();
  void ReplaceGameInPlayerList();
  void UpdateGiftShopButton();
  void SelectTutorials();
  void offerToPlay();

  // What its buttons do.
  void sendAgain();
  void onSent();
  void notTaken(const Json& reply);
  void sendGiveUp();
  void onGivenUp();
  void sendFriendRequest();
  void PlayAgain();
  void invite();
  void ViewQuestionReviewPopup(const RoundQuestion& question);
  void logResult(const char* event, bool levels) const;

  Routine offerInvitation();

  // What the server tells meanwhile.
  Routine listenSoon();
  bool isShown(const Json& event) const;
  void putRound(std::shared_ptr<RoundModel> round);
  void OnGameAccepted(const Json& event);
  void OnOpponentFinishedFirst(const Json& event);
  void OnOpponentFinishedSecond(const Json& event);
  void OnOpponentGaveUp(const Json& event);
  Routine tellOfGiveUp();
  void OnGameFinished(const Json& event);
  void OnGameExpired(const Json& event);
  void OnOpponentFound(const Json& event);
  void OnOpponentRefused(const Json& event);
  Routine leaveRefusedGame();
  void OnChangeLevel(const Json& event);
  void OnTunedIn();
  void CatchUp(const Reply& again);
  void OnCaughtUp(int heardBefore);

  std::shared_ptr<PvpGame> game_;
  int eventsHeard_ = 0;  // about this game, which a reply may not know yet
  Asking catchingUp_;
  Action openRoundPage_, openCategoryPage_;
  bool roundClickTutorial_ = false;
};

}  // namespace velmora
