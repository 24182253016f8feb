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
#include "features/settings/invitation.h"
#include "features/settings/web_view.h"
#include "model/current_game_holder.h"
#include "model/local_player.h"
#include "ui/animation_lib.h"
#include "ui/link_popup.h"
#include "ui/loading.h"
#include "ui/popup_view.h"
#include "ui/scene_navigator.h"
#include "ui/screenshot.h"

// What the buttons of a game's page do.
namespace velmora {
namespace {

using Localization::GetText;

LocalPlayer& me() { return LocalPlayer::GetInstance(); }

}  // namespace

// ---- What the popups have in common

void GameSceneController::ask(const char* title, const std::string& message, Action yes) {
  if (auto* shown = SceneNavigator::OpenClonedPopup<PopupView>(popup, node().parent()))
    shown->Setup({.title = GetText(title),
                  .message = message,
                  .namesPlayer = true,
                  .buttons = {GetText("Yes"), GetText("No")},
                  .actions = {std::move(yes)}});
}

void GameSceneController::tell(const std::string& message, Action done) {
  if (auto* shown = SceneNavigator::OpenClonedPopup<PopupView>(popup, node().parent()))
    shown->Setup({.title = GetText("Attention"),
                  .message = message,
                  .buttons = {GetText("OK")},
                  .actions = {std::move(done)}});
}

void GameSceneController::requestFailed(const Json& reply) {
  Loading::SetActive(false);
  LinkPopup::Setup(reply, node().parent());
}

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
      return round && round->hasServerData ? openRoundPage_() : openCategoryPage_();
    case GameState::CAN_PLAY_SECOND:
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
  Loading::SetActive(true);
  round->Submit({this, &GameSceneController::onSent}, {this, &GameSceneController::requestFailed});
}

void GameSceneController::onSent() {
  const auto round = static_cast<int>(game_->currentRoundIndex);
  // On a slow line the opponent's next moves can be here already.
  if (game_->state == GameState::SYNCHRONIZE) game_->ChangeState(false);
  game_->CheckForNewRound();
  Refresh();
  if (me().ShouldShowCategoryInterstitial(game_->state == GameState::WAITING_FOR_OPPONENT_PLAYER, round))
    AdsManager::Instance().ShowInterstitial(AdPlacementIds::PvpInterstitialZone);
  Loading::SetActive(false);
}

void GameSceneController::PullToRefreshGame() {
  Loading::SetActive(true);
  game_->GameFetch({this,
                    [](GameSceneController& page) {
                      page.Refresh();
                      Loading::SetActive(false);
                      page.pullToRefresh->EndRefreshing();
                    }},
                   {this, &GameSceneController::refreshFailed});
}

void GameSceneController::refreshFailed(const Json& reply) {
  Loading::SetActive(false);
  pullToRefresh->EndRefreshing();
  tell(reply["message"].toText(GetText("Network error")));
}

// ---- Giving up, and friendship

void GameSceneController::GiveUp() {
  ask("Give_Up", GetText("Do_You_Want_To_GiveUp"), {this, &GameSceneController::sendGiveUp});
}

void GameSceneController::sendGiveUp() {
  if (game_->hasEnded()) return;  // while the question was open
  Loading::SetActive(true);
  game_->GiveUp({this, &GameSceneController::onGivenUp}, {this, &GameSceneController::requestFailed});
}

void GameSceneController::onGivenUp() {
  AnalyticsManager::LogMilestone("GiveUp");
  PullToRefreshGame();  // the opponent may have ended it before
}

void GameSceneController::AddFriend() {
  ask("Add_Friend", GetText("Want_To_Add_To_FriendList", {{"$$username", game_->opponent.username}}),
      {this, &GameSceneController::sendFriendRequest});
}

void GameSceneController::sendFriendRequest() {
  Loading::SetActive(true);
  me().AddFriend(game_->opponent,
                 {this,
                  [](GameSceneController& page) {
                    page.addFriendButton->setActive(false);
                    Loading::SetActive(false);
                  }},
                 {this, &GameSceneController::requestFailed});
}

void GameSceneController::ShowOpponentProfile() {
  if (game_->opponent.IsUnset()) return LinkPopup::Setup(GetText("Opponent_Is_Not_Set"), node().parent());
  ShownProfile::Open(game_->opponent, node().parent());
}

void GameSceneController::OpenGiftShop() {
  AnimationLib::TapAnimation(giftShopButton->node(), 0.1f, {this, [](GameSceneController& page) {
                                                              WebView::Open(
                                                                  Settings::text("links.giftShop"),
                                                                  {.clickedButton = page.giftShopButton});
                                                            }});
}

Routine GameSceneController::offerInvitation() {
  co_await endOfFrame();
  if (InvitePopup::IsDue()) InvitePopup::Show(popup, node().parent());
}

// ---- Once more

void GameSceneController::CanPlayAgain() {
  const Action playAgain{this, &GameSceneController::PlayAgain};
  if (GameLimits::RoomForGame(node().parent(), gameLimitPopup, playAgain, playAgain, playAgain) &&
      GameLimits::RoomForTurn(node().parent(), popup))
    playAgain();
}

void GameSceneController::PlayAgain() {
  logResult("PvpPlayAgainButton", false);
  if (me().CountActiveGamesWithOpponent(game_->opponent.id) != 0)
    return LinkPopup::Setup(GetText("you_have_duplicate_game"), node().parent());
  ask("Again", GetText("Sure_You_Want_To_Start_New_Free_Game"), {this, &GameSceneController::invite});
}

void GameSceneController::invite() {
  Loading::SetActive(true);
  me().GameInvite(game_->opponent.id,
                  {this,
                   [](GameSceneController&) {
                     Loading::SetActive(false);
                     SceneNavigator::BackTo("MainScene");  // also from the popup that sold an extra game
                   }},
                  {this, &GameSceneController::requestFailed}, true);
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
  if (roundClickTutorial_) tutorialManager->TutorialCompleted("20");
  roundClickTutorial_ = false;
  const Ref<Node> box = questionPreview->need<PreviewPopupView>().popupBox;
  if (auto* shown = SceneNavigator::OpenClonedPopup<PreviewPopupView>(questionPreview, node().parent(), box))
    shown->Setup(question, true, other.username, true);
}

void GameSceneController::ShareGameScreenShot() {
  logResult("PvpResultShareButton", true);
  AnalyticsManager::LogMilestone("PressShare");
  const std::string file = Files::dataFolder() + "/GameScreenShots" + std::to_string(game_->id) + ".png";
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
  if (levels) form.add("WinnerLvl", result.winnerLevel).add("LoserLvl", result.loserLevel);
  AnalyticsManager::LogParamedEvent(event, form);
}

}  // namespace velmora
