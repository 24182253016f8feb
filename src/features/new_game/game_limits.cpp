/*
 * Decides whether a player may start one more game and, if not, offers ways past the limit.
 * RoomForGame answers true at once, or opens a pop-up and hands it three actions, one for each way
 * on. GameLimitController keeps these and gives the view its texts, prices and button actions; the
 * view itself decides nothing. An extra game is noted in AppConstants before the action runs, so
 * that a bought or earned one can be used again after a failed start. RoomForTurn is a separate
 * check, for players with unlimited games.
 */
#include "features/new_game/game_limits.h"

#include "analytics/analytics_manager.h"
#include "config/ad_placement_ids.h"
#include "config/app_constants.h"
#include "core/localization.h"
#include "core/text/text.h"
#include "engine/describe.h"
#include "features/freecoins/ads/rewarded_video.h"
#include "model/local_player.h"
#include "ui/pages.h"
#include "ui/popup_view.h"
#include "ui/scene_navigator.h"
#include "ui/ui_animations.h"

namespace velmora {
namespace {

const Registered<UserGameLimitationPopup> popupType("UserGameLimitationPopup");
const Registered<GameLimitController> controllerType("GameLimitController");

using Localization::GetText;

// Used for the message alone. The check is made by HasRoomForTurnGame of the player, so the two
// have to agree.
constexpr int kTurnLimit = 6;

LocalPlayer& me() { return LocalPlayer::GetInstance(); }

std::string filled(const char* key, std::string_view place, int number) {
  std::string text = GetText(key, {{place, std::to_string(number)}});
  // The texts hold a line break as a backslash and an n, two characters, which become a real one
  // here.
  replaceAll(text, "\\n", "\n");
  return text;
}

}  // namespace

// ---- The view

void UserGameLimitationPopup::Setup(const std::string& titleText, const std::string& descriptionText,
                                    int oneMoreGameCost, int unlimitedGamesCost, Actions actions) {
  title->setText(titleText);
  description->setText(descriptionText);
  playOneMoreCost->setText(std::to_string(oneMoreGameCost));
  playUnlimitedCost->setText(std::to_string(unlimitedGamesCost));
  actions_ = std::move(actions);
  // The box opens after its texts are set, so that it never shows those of the template.
  SetActive(true);
  LogPopupShown();
}

void UserGameLimitationPopup::SetActive(bool active) {
  node().setActive(active);
  active ? PopupAnimations::OpenPopup(*background) : PopupAnimations::ClosePopup(*background);
}

void UserGameLimitationPopup::LogPopupShown() {
  AnalyticsManager::LogParamedEvent(
      "PVPLimitPopUp",
      {{"PlayerID", me().id}, {"PlayerLVL", me().level}, {"PlayerCurrentCoin", me().coin->amount}});
}

void UserGameLimitationPopup::describe(Describe& t) {
  using P = UserGameLimitationPopup;
  t.members<&P::title, &P::description, &P::playOneMoreCost, &P::playUnlimitedCost, &P::background>()
      .handlers<&P::PlayUnlimited_OnClick, &P::PlayOneMoreTime_OnClick, &P::PlayOneMoreTimeWithAd_OnClick,
                &P::Close_OnClick>();
}

// ---- What its buttons do

void GameLimitController::ShowPopup(Action onExtraGameBought, Action onUnlimitedBought, Action onAdWatched) {
  onExtraGameBought_ = std::move(onExtraGameBought);
  onUnlimitedBought_ = std::move(onUnlimitedBought);
  onAdWatched_ = std::move(onAdWatched);
  // The four actions go by position, in the order of the fields of Actions: unlimited, one more
  // for coins, one more for an advert, close. They share a type, so a swap would compile and join
  // a button to the wrong offer.
  gameLimitPopup->Setup(GetText("Start_New_Game"),
                        filled("Your_Active_Games_Are_More_Than", "$$number", me().CountActiveGames()),
                        AppConstants::extraGameCost, static_cast<int>(UnlimitedGames::Price()),
                        {{this, &GameLimitController::OfferUnlimitedGames},
                         {this, &GameLimitController::BuyExtraGame},
                         {this, &GameLimitController::WatchAdForExtraGame},
                         [] { SceneNavigator::Back(); }});
}

// The server hears of it with the request for the game. When that fails, the next try costs nothing more.
void GameLimitController::BuyExtraGame() {
  // With a cost of 100, 100 coins are enough and leave 0, while 99 lead to the offer of the shop
  // and start nothing. Any extra game still held, also one from an advert, skips the payment.
  if (AppConstants::extraGame == ExtraGame::None) {
    if (me().coin->amount < AppConstants::extraGameCost)
      return UnlimitedGames::ShowNotEnoughCoins({this, &GameLimitController::OpenShop});
    AppConstants::extraGame = ExtraGame::ForCoins;
    AppConstants::extraGamePaid = true;
    me().coin->Subtract(AppConstants::extraGameCost);
  }
  onExtraGameBought_();
}

// One that has led to no game is used first.
void GameLimitController::WatchAdForExtraGame() {
  if (AppConstants::extraGame == ExtraGame::ForAdvert) return onAdWatched_();
  RewardedVideo::Watch(AdPlacementIds::ExtraGameUnitId(), "PVP limit fee", "Main Scene",
                       {this, &GameLimitController::OnAdRewarded});
}

void GameLimitController::OnAdRewarded() {
  // Noted before the action runs, because that action asks for the game.
  AppConstants::extraGame = ExtraGame::ForAdvert;
  AppConstants::extraGamePaid = true;
  onAdWatched_();
}

void GameLimitController::OfferUnlimitedGames() {
  UnlimitedGames::Offer(UnlimitedGames::PriceText() + " " + GetText("Coin"),
                        {this, &GameLimitController::OnUnlimitedGamesBought},
                        {this, &GameLimitController::OpenShop});
}

void GameLimitController::OnUnlimitedGamesBought() {
  // Unlike the two ways to an extra game, this one closes the pop-up itself before it goes on.
  SceneNavigator::BackFrom(*this);
  onUnlimitedBought_();
}

void GameLimitController::OpenShop() {
  // The shop opens beside this pop-up, under the same parent.
  if (auto* shop = Pages::Open(Page::Shop, node().parent(), ShopBars)) shop->node().setIndex(1);
}

void GameLimitController::describe(Describe& t) {
  using G = GameLimitController;
  t.members<&G::gameLimitPopup>();
}

// ---- The ways into a game

bool GameLimits::RoomForGame(Ref<Node> parent, Ref<Node> gameLimitPopup, Action onExtraGameBought,
                             Action onUnlimitedBought, Action onAdWatched) {
  // On false the caller has to stop: the game then starts, if at all, later and through one of the
  // three actions.
  if (me().CanStartNewGame()) return true;
  if (auto* shown = SceneNavigator::OpenClonedPopup<GameLimitController>(gameLimitPopup, parent))
    shown->ShowPopup(std::move(onExtraGameBought), std::move(onUnlimitedBought), std::move(onAdWatched));
  return false;
}

bool GameLimits::RoomForTurn(const char* title) {
  // Without unlimited games this check doesn't apply, and the number of turns that wait is not
  // looked at.
  if (!me().unlimitedGames.hasUnlimitedGames() || me().HasRoomForTurnGame()) return true;
  ShowTurnLimit(title);
  return false;
}

void GameLimits::ShowTurnLimit(const char* title) {
  tell(title, filled("Game_Limit", "$$gameLimit", kTurnLimit));
}

}  // namespace velmora
