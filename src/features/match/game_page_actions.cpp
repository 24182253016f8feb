/*
 * Carries out what the buttons of a game's page ask for: playing, giving up, befriending, playing
 * again, looking back and sharing. Requests to the server go out with callbacks bound through a
 * Waiting, and those that change the game end in Refresh, directly or by way of Fetch.
 * eventsHeard_ guards against old replies: Fetch notes it on leaving and asks again if it has
 * moved by the time the reply arrives. All of it works on game_, so the page must have been set up
 * with a game first.
 */
#include "analytics/analytics_manager.h"
#include "config/ad_placement_ids.h"
#include "core/files.h"
#include "core/localization.h"
#include "core/settings.h"
#include "features/freecoins/ads/ads_manager.h"
#include "features/match/game_page.h"
#include "features/new_game/game_limits.h"
#include "features/new_game/invite_popup.h"
#include "features/profile/shown_profile.h"
#include "features/questions/question_preview.h"
#include "model/games/current_game_holder.h"
#include "model/local_player.h"
#include "ui/animation_lib.h"
#include "ui/invitation.h"
#include "ui/popup_view.h"
#include "ui/scene_navigator.h"
#include "ui/screenshot.h"
#include "ui/waiting.h"
#include "ui/web_view.h"

// What the buttons of a game's page do.
namespace velmora {
namespace {

using Localization::GetText;

LocalPlayer& me() { return LocalPlayer::GetInstance(); }

}  // namespace

// ---- The round that comes next

void GameSceneController::StartGame() {
  AnalyticsManager::LogParamedEvent("PvpPlayRound", {{"GameID", game_->id},
                                                     {"UserID", me().id},
                                                     {"OpponentID", game_->opponent.id},
                                                     {"PlayerScore", game_->myScore},
                                                     {"OpponentScore", game_->opponent.score},
                                                     {"RoundCount", game_->currentRoundIndex}});
  CurrentGameHolder::Game = game_;  // another one may have been fetched meanwhile
  const RoundModel* round = game_->CurrentRound();
  switch (game_->state) {
    case GameState::CAN_PLAY_FIRST:
      // A round that has its server data already has its category, so the player goes straight to
      // it; without the data the category is chosen first.
      return round && round->hasServerData ? openRoundPage_() : openCategoryPage_();
    case GameState::CAN_PLAY_SECOND:
      // The second player answers a round that the opponent has opened. If it is not here yet, the
      // game is fetched, as there is no category to choose.
      return round ? openRoundPage_() : PullToRefreshGame();
    case GameState::SYNCHRONIZE:
      return sendAgain();
    default:
      return;
  }
}

// A round that was played while the server couldn't be reached.
void GameSceneController::sendAgain() {
  const RoundModel* round = game_->CurrentRound();
  if (!round) return;
  const Waiting wait(*this);
  round->Submit(wait.then(&GameSceneController::onSent), wait.then(&GameSceneController::notTaken));
}

// The game may be over: no event tells that the player has given it up on another phone.
void GameSceneController::notTaken(const Json& reply) {
  LinkPopup::Setup(reply);
  // A refusal means that the server was reached and sees the game differently, so its version is
  // fetched. After any other failure the round stays as it is and a further tap can send it.
  if (Network::isRefusal(reply)) PullToRefreshGame();
}

void GameSceneController::onSent() {
  // Read before the calls below, so that the check for an ad gets the round that was sent even if
  // they move the index on.
  const auto round = static_cast<int>(game_->currentRoundIndex);
  // On a slow line the opponent's next moves can be here already.
  if (game_->state == GameState::SYNCHRONIZE) game_->ChangeState(false);
  game_->CheckForNewRound();
  Refresh();
  if (me().ShouldShowCategoryInterstitial(game_->state == GameState::WAITING_FOR_OPPONENT_PLAYER, round))
    AdsManager::Instance().ShowInterstitial(AdPlacementIds::PvpInterstitialZone);
}

void GameSceneController::Fetch(bool isAsked) {
  const Waiting wait(*this);
  // The count is copied when the request leaves. If it was 3 then and is 4 when the reply comes,
  // an event arrived in between and the game is fetched once more, until a reply comes with no
  // news in the meantime. isAsked is handed on, so a failure of the repeated fetch is still told
  // to a player who asked.
  auto fetched = [heard = eventsHeard_, isAsked](GameSceneController& page) {
    page.Refresh();
    page.pullToRefresh->EndRefreshing();
    if (heard != page.eventsHeard_) page.Fetch(isAsked);  // news that the reply doesn't know
  };
  auto failed = [isAsked](GameSceneController& page, const Json& reply) {
    page.Refresh();  // it may have been given up
    page.pullToRefresh->EndRefreshing();
    // A fetch that the page made by itself fails without a message.
    if (isAsked) tell("Attention", LinkPopup::MessageOf(reply));
  };
  game_->GameFetch(wait.then(fetched), wait.then(failed));
}

// ---- Giving up, and friendship

void GameSceneController::GiveUp() {
  ask("Give_Up", GetText("Do_You_Want_To_GiveUp"), {this, &GameSceneController::sendGiveUp});
}

void GameSceneController::sendGiveUp() {
  if (game_->hasEnded()) return;  // while the question was open
  const Waiting wait(*this);
  game_->GiveUp(wait.then(&GameSceneController::onGivenUp), wait.failed());
}

void GameSceneController::onGivenUp() {
  ++eventsHeard_;  // a reply that is still on its way would let it go on
  AnalyticsManager::LogMilestone("GiveUp");
  PullToRefreshGame();  // the opponent may have ended it before
}

void GameSceneController::AddFriend() {
  PopupView::Open(
      {.title = GetText("Add_Friend"),
       .message = GetText("Want_To_Add_To_FriendList", {{"$$username", game_->opponent.username}}),
       .namesPlayer = true,
       .buttons = {GetText("Yes"), GetText("No")},
       .actions = {{this, &GameSceneController::sendFriendRequest}}});
}

void GameSceneController::sendFriendRequest() {
  const Waiting wait(*this);
  // No Refresh follows a friend request, so the button is hidden by hand once the server has
  // agreed.
  me().AddFriend(game_->opponent,
                 wait.then([](GameSceneController& page) { page.addFriendButton->setActive(false); }),
                 wait.failed());
}

void GameSceneController::ShowOpponentProfile() {
  if (game_->opponent.IsUnset()) return tell("Error", GetText("Opponent_Is_Not_Set"));
  ShownProfile::Open(game_->opponent, node().parent());
}

void GameSceneController::OpenGiftShop() {
  AnimationLib::TapAnimation(giftShopButton->node(), 0.1f, {this, [](GameSceneController& page) {
                                                              WebView::Open(
                                                                  Settings::link("giftShop"),
                                                                  {.clickedButton = page.giftShopButton});
                                                            }});
}

Routine GameSceneController::offerInvitation() {
  // Lets the current frame finish before it asks whether an invitation is due and puts the popup
  // over the page.
  co_await endOfFrame();
  if (InvitePopup::IsDue()) InvitePopup::Show(node().parent());
}

// ---- Once more

void GameSceneController::CanPlayAgain() {
  const Action playAgain{this, &GameSceneController::PlayAgain};
  // The check for a turn is made only if there is room for the game. PlayAgain then runs at once,
  // while the copies handed to RoomForGame let that call lead to it later.
  if (GameLimits::RoomForGame(node().parent(), gameLimitPopup, playAgain, playAgain, playAgain) &&
      GameLimits::RoomForTurn())
    playAgain();
}

void GameSceneController::PlayAgain() {
  // Logged before the check below, so taps that end in the message about a duplicate game are
  // counted too.
  logResult("PvpPlayAgainButton", false);
  if (me().CountActiveGamesWithOpponent(game_->opponent.id) != 0)
    return tell("Error", GetText("you_have_duplicate_game"));
  ask("Again", GetText("Sure_You_Want_To_Start_New_Free_Game"), {this, &GameSceneController::invite});
}

void GameSceneController::invite() {
  const Waiting wait(*this);
  auto invited = [] { SceneNavigator::BackTo("MainScene"); };  // also from the popup that sold an extra game
  me().GameInvite(game_->opponent.id, wait.then(invited), wait.failed(), true);
}

// ---- Looking back

void GameSceneController::ViewQuestionReviewPopup(const RoundQuestion& question) {
  const Opponent& other = game_->opponent;
  AnalyticsManager::LogParamedEvent("PvpReviewQuestionClick", {{"PlayersID", me().id},
                                                               {"OpponentID", other.id},
                                                               {"PlayersLVL", me().level},
                                                               {"OpponentsLVL", other.level},
                                                               {"PlayersCurrentCoin", me().coin->amount},
                                                               {"OpponentsCurrentCoin", other.coin->amount},
                                                               {"QuestionID", question.id}});
  // Completed by the tap itself, whether or not the popup opens. Clearing the mark keeps later
  // taps on questions from completing the step again.
  if (roundClickTutorial_) tutorialManager->TutorialCompleted("20");
  roundClickTutorial_ = false;
  if (auto* shown = SceneNavigator::OpenClonedPopup<PreviewPopupView>(questionPreview, nullptr))
    shown->Setup(question, true, other.username, true);
}

void GameSceneController::ShareGameScreenShot() {
  logResult("PvpResultShareButton", true);
  AnalyticsManager::LogMilestone("PressShare");
  // The id keeps the pictures of different games apart: game 12 gives GameScreenShots12.png, and
  // another capture of the same game uses the same name.
  const std::string file = Files::dataFolder() + "/GameScreenShots" + std::to_string(game_->id) + ".png";
  // The callback holds its own copy of the path, because the capture may finish after this method
  // has returned.
  Screenshot::CaptureScreenshot(*this, 0.1f, file, [file] { Invitation::ShareScreenshot(file); });
}

void GameSceneController::logResult(const char* event, bool levels) const {
  const FinishedGameData result = game_->CreateFinishedGameData();
  Form form{{"GameID", game_->id},
            {"UserID", me().id},
            {"OpponentID", game_->opponent.id},
            {"WinnerID", result.winnerId},
            {"FinalState", result.finishingState},
            {"WinnerScore", result.winnerScore},
            {"LoserScore", result.loserScore}};
  // Only the share button asks for the levels; the event for playing again goes without them.
  if (levels) form.add("WinnerLvl", result.winnerLevel).add("LoserLvl", result.loserLevel);
  AnalyticsManager::LogParamedEvent(event, form);
}

}  // namespace velmora
