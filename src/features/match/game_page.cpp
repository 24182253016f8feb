/*
 * Draws the page of the current game and picks the tutorial step that suits its state. Refresh
 * takes the game from CurrentGameHolder into game_ and passes it on to the player list, the heads
 * and scores, the main button, the board and the result. Setup stores the two ways onward, calls
 * Refresh, and only then chooses tutorials, because these read game_. What the buttons do is
 * defined apart from this, on the same game_.
 */
#include "features/match/game_page.h"

#include <algorithm>

#include "config/app_constants.h"
#include "core/localization.h"
#include "core/utils.h"
#include "engine/describe.h"
#include "engine/preferences.h"
#include "model/games/current_game_holder.h"
#include "model/local_player.h"

namespace velmora {
namespace {

const Registered<BoardPlayer> playerType("BoardPlayer");
const Registered<MyScrollView> viewType("MyScrollView");
const Registered<GameSceneController> type("GameSceneController");

constexpr size_t kNameLength = 8;

}  // namespace

void BoardPlayer::Show(const AbstractPlayer& player) {
  const bool known = !player.IsUnset();
  name->setText(known ? Utils::Truncate(player.username, kNameLength)
                      : Localization::GetText("Random_Opponent"));
  level->setText(std::to_string(known ? player.level : 0));
  avatar->ShowPlayer(player);
}

void BoardPlayer::describe(Describe& t) {
  t.members<&BoardPlayer::name, &BoardPlayer::level, &BoardPlayer::avatar>();
}

void GameSceneController::created() {
  board->onQuestion = {this, &GameSceneController::ViewQuestionReviewPopup};
}

void GameSceneController::Setup(Action openRoundPage, Action openCategoryPage) {
  openRoundPage_ = std::move(openRoundPage);
  openCategoryPage_ = std::move(openCategoryPage);
  Refresh();
  SelectTutorials();
  UpdateGiftShopButton();
}

void GameSceneController::Refresh() {
  if (!CurrentGameHolder::Game) return;  // a late reply: everything begins anew
  game_ = CurrentGameHolder::Game;
  // The routine only gets started here; the rest of the page is still brought up to date below.
  if (game_->state == GameState::REJECTED) start(leaveRefusedGame());
  ReplaceGameInPlayerList();
  ShowTab();
  GameButtonState();
  // Any tap would lead back, also one on the buttons to play or for another game.
  if (game_->isMyTurn() || game_->hasEnded()) tutorialManager->Postpone("17");
  board->SetRoundsView(game_);
  result->Show(*game_);
}

// The list and this page show the same object from here on.
void GameSceneController::ReplaceGameInPlayerList() {
  for (auto& listed : LocalPlayer::GetInstance().games)
    if (listed->id == game_->id) listed = game_;
}

void GameSceneController::ShowTab() {
  user->Show(LocalPlayer::GetInstance());
  opponent->Show(game_->opponent);
  // How the opponent has opened the game is for the player to beat.
  const bool secret = game_->state == GameState::CAN_PLAY_SECOND && game_->rounds.size() == 1;
  userScore->setText(std::to_string(game_->myScore));
  // If the opponent has 2 points from the opening round, the label reads 0 until the player has
  // answered it. In any other state, or from the second round on, the real score is shown.
  opponentScore->setText(std::to_string(secret ? 0 : game_->opponent.score));
  UpdateGameButtons();
}

void GameSceneController::UpdateGameButtons() {
  const bool known = !game_->opponent.IsUnset();
  // Both buttons need a known opponent, but only giving up needs a game that is still running.
  giveUpButton->setActive(known && !game_->hasEnded());
  addFriendButton->setActive(known && !LocalPlayer::GetInstance().IsFriend(game_->opponent.id));
}

void GameSceneController::UpdateGiftShopButton() {
  giftShopButton->node().setActive(AppConstants::giftShopButtons);
}

void GameSceneController::GameButtonState() {
  const GameState state = game_->state;
  const bool over = game_->hasEnded();
  gameButton->node().setActive(!over);
  againAndShare->setActive(over);
  switch (state) {
    case GameState::WAITING_FOR_ACCEPTION:
    case GameState::WAITING_FOR_OPPONENT_PLAYER:
    case GameState::REJECTED:
      activeFace->setActive(false);
      return waitingFace->setActive(true);
    case GameState::CAN_PLAY_FIRST:
    case GameState::CAN_PLAY_SECOND:
    case GameState::SYNCHRONIZE: {
      // A round that waits to be sent shares the active face with the playable states, since a tap
      // does something there too: StartGame sends it again.
      const bool sending = state == GameState::SYNCHRONIZE;
      activeFace->setActive(true);
      waitingFace->setActive(false);
      playIcon->setActive(!sending);
      syncIcon->setActive(sending);
      return gameButtonText->setKey(sending ? "Synchronize" : "Play");
    }
    default:
      return;
  }
}

// The first step, which waits for the player's turn.
void GameSceneController::offerToPlay() {
  if (!game_->isMyTurn()) return;
  tutorialManager->SelectTutorial({{"2", {}}}, PvpGame::IsAcceptor(game_->GetMyRole()),
                                  std::to_string(game_->id));
}

void GameSceneController::SelectTutorials() {
  using T = TutorialManager;
  auto& manager = *tutorialManager;
  const bool acceptor = PvpGame::IsAcceptor(game_->GetMyRole());
  const std::string id = std::to_string(game_->id);
  // The page is set up anew on each return, so the mark of an earlier visit must not outlive it.
  roundClickTutorial_ = false;
  offerToPlay();
  // Step 2 opens the way to the others. Step 4 waits until both 3 and 19 are done; before that, 3
  // needs a played round and a state other than CAN_PLAY_FIRST, and 19 a played round and the
  // player's turn. When 3 is still open but the state rules it out, 19 can therefore come first.
  if (T::PassedTut("2")) {
    const bool begun = std::ranges::any_of(game_->rounds, &RoundModel::isPlayed);
    if (T::PassedTut("3") && T::PassedTut("19"))
      manager.SelectTutorial({{"4", {}}});
    else if (begun && game_->state != GameState::CAN_PLAY_FIRST && !T::PassedTut("3"))
      manager.SelectTutorial({{"3", {}}});
    else if (begun && game_->isMyTurn())
      manager.SelectTutorial({{"19", {}}}, acceptor, id);
  }
  if (!manager.HasActiveTutorial() && !game_->opponent.IsUnset() && !T::PassedTut("5"))
    manager.SelectTutorial({{"5", {}}});

  const bool played =
      Preferences::getInt("gameCountForRoundClickTutorial") >= AppConstants::roundClickTutorialGames;
  if (!T::PassedTut("2") || !T::PassedTut("4") || T::PassedTut("20") || !played ||
      manager.HasActiveTutorial())
    return;
  // Step 20 is completed by opening an answered question, so it needs a first round with the
  // server's data, and a moment when the player has no move to make.
  if (game_->state != GameState::WAITING_FOR_OPPONENT_PLAYER || game_->rounds.empty() ||
      !game_->rounds[0]->hasServerData)
    return;
  manager.SelectTutorial({{"20", {}}});
  // Lets ViewQuestionReviewPopup know that the next question opened completes the step.
  roundClickTutorial_ = true;
}

void GameSceneController::describe(Describe& t) {
  using G = GameSceneController;
  t.members<&G::user, &G::opponent, &G::userScore, &G::opponentScore, &G::board, &G::result, &G::gameButton,
            &G::activeFace, &G::waitingFace, &G::gameButtonText, &G::playIcon, &G::syncIcon,
            &G::againAndShare, &G::giveUpButton, &G::addFriendButton, &G::giftShopButton, &G::pullToRefresh,
            &G::tutorialManager, &G::levelupManager, &G::questionPreview, &G::gameLimitPopup>()
      .handlers<&G::StartGame, &G::GiveUp, &G::AddFriend, &G::ShowOpponentProfile, &G::CanPlayAgain,
                &G::ShareGameScreenShot, &G::OpenGiftShop, &G::PullToRefreshGame>();
}

}  // namespace velmora
