/*
 * Leads taps, links and calls from other features to their pages. started fills the shared
 * appLink, opens the main scene as the default state, and then starts the links and the daily
 * reset. Tabs go through openTab, which places them over the main scene under one key, while the
 * other buttons mostly use openPage. A match is opened by OpenMatch, which first goes back to the
 * main scene and ends its listening. A random game takes either the short way of the first steps
 * or the way through GameLimits to the search.
 */
#include "app/main_screen.h"

#include <utility>

#include "analytics/analytics_manager.h"
#include "app/fast_registration.h"
#include "app/main_scene.h"
#include "config/app_constants.h"
#include "core/utils.h"
#include "features/match/pvp_navigation.h"
#include "features/new_game/game_limits.h"
#include "features/new_game/opponent_search.h"
#include "features/new_game/tournament_button.h"
#include "features/profile/shown_profile.h"
#include "features/record/record_main_page.h"
#include "features/shop/giftcode/voucher_page.h"
#include "model/clan/clan_model.h"
#include "model/local_player.h"
#include "model/shop_analytics.h"
#include "net/message_pipe.h"
#include "ui/app_link.h"
#include "ui/bars/navbar.h"
#include "ui/bars/tab_bar.h"
#include "ui/deep_link_manager.h"
#include "ui/popup_view.h"
#include "ui/scene_navigator.h"
#include "ui/ui_animations.h"
#include "ui/waiting.h"

namespace velmora {
namespace {

const Registered<MainScreenState> type("MainScreenState");

constexpr const char* kMainKey = "MainScene";
// Places in the row of tabs, which decide from which side a page slides in.
constexpr int kFirst = 0, kRecord = 1, kHome = 2, kClan = 3, kShop = 4;

constexpr int64_t kDay = 24 * 60 * 60;

}  // namespace

void MainScreenState::started() {
  starLeague->CheckStartLeagueButtonState();
  // Other features call these without knowing this class. They have to be set before links are
  // followed below, since a page that a link opens may use them.
  appLink.listGames = {mainScene.get(), &MainScene::OnGamesChanged};
  appLink.openMatch = {this, &MainScreenState::OpenNewMatch};
  appLink.reloadClan = {this, &MainScreenState::ReloadClan};
  appLink.loadPlayer = {mainScene.get(), &MainScene::Refresh};
  appLink.signUp = &FastRegisterController::Open;
  SceneNavigator::OpenSubState(mainScene, {.isDefaultView = true,
                                           .jumpKey = kMainKey,
                                           .bars = Bars{UpperBar::Main, MainTab::Home},
                                           .onBackAction = {this, &MainScreenState::OnBackToMain},
                                           .order = kHome});
  statistics->setActive(!AppConstants::recordTabShowsStatistics);
  // The cast gives null if the shop's page is of another type.
  navbar->shopController = dynamic_cast<ShopPage*>(&Pages::InScene(Page::Shop, *parent));
  followLinks();
  start(followDays());
}

// What the server counts by the day begins anew at its midnight. It is asked within the minute after that, by
// each player at another moment.
Routine MainScreenState::followDays() {
  // The delay is 5 to 64 seconds and stays the same for a player. For id 130 it is 5 + 130 % 60 =
  // 15, so the day's number goes up 15 seconds after midnight, and the requests of many players
  // are spread out.
  const auto today = [late = 5 + LocalPlayer::GetInstance().id % 60] { return (Utils::Now() - late) / kDay; };
  while (true) {
    // The day is taken afresh at each round. If the game sleeps through three midnights, the
    // number jumps by three but the reset runs once.
    co_await until([today, day = today()] { return today() > day; });
    // The count is cleared here without waiting for the server, and the record page is redrawn
    // only if there is one. The clan and the player are then asked for in the background.
    LocalPlayer::GetInstance().dailyRecord = 0;
    if (auto* records = Stage::get().find<RecordMainPage>()) records->SetRecords();
    ClanModel::CatchUp();
    mainScene->CatchUp();
  }
}

// From here on links reach the pages: xeldp://go?ui!shop
void MainScreenState::followLinks() {
  using M = MainScreenState;
  constexpr std::pair<const char*, void (M::*)()> kWays[] = {
      {"clan", &M::OpenClanState_OnClick},   {"friends", &M::OpenPartyState_OnClick},
      {"shop", &M::OpenShopState_OnClick},   {"record", &M::OpenRecordState_OnClick},
      {"newgame", &M::OpenSearchAndNewGame}, {"freecoins", &M::OpenFreeCoin_OnClick},
      {"wheel", &M::OpenLuckyWheel_OnClick}, {"settings", &M::OpenSetting_OnClick}};
  for (const auto& [key, open] : kWays) DeepLinkManager::AddUI(key, {this, open});
  // A voucher link carries a code, which the ways above have no place for, so it is added as an
  // order.
  DeepLinkManager::AddOrder("voucherscene", {this, [](MainScreenState& screen, const std::string& code) {
                                               VoucherPage::Open(screen.parent, code);
                                             }});
  // Last, when all the keys are known: a link that started the game may be waiting already.
  DeepLinkManager::Start(*this);
}

void MainScreenState::OnBackToMain() {
  starLeague->CheckStartLeagueButtonState();
  // Setup also catches up if the player's data became outdated while another page was open.
  mainScene->Setup();
}

// ---- Tabs

void MainScreenState::openTab(Page page, int order, Bars bars, bool anew) {
  Component& there = Pages::InScene(page, *parent);
  // OpenJumpedState has to stand on the left. With anew first, the short circuit would set the
  // page up without opening it. A tab that is open already is set up again only when anew is true.
  if (SceneNavigator::OpenJumpedState(there, {.jumpKey = kMainKey, .bars = bars, .order = order}) || anew)
    Pages::SetUp(page, there);
}

void MainScreenState::OpenMainPageState_OnClick() { SceneNavigator::BackTo(kMainKey); }

void MainScreenState::OpenClanState_OnClick() {
  if (!UiAnimations::IsStateTransitioning()) openClan(false);
}

void MainScreenState::ReloadClan() {
  // A tap during a slide is ignored, but a changed clan has to be shown. So the slide is brought
  // to its end at once and the tab opened after it.
  Tweens::complete("StateTransition");
  openClan(true);
}

void MainScreenState::openClan(bool anew) {
  openTab(Page::Clan, kClan, {.tab = MainTab::Clan}, anew);
  tabBar->Clan_OnClick();
}

void MainScreenState::OpenPartyState_OnClick() {
  if (!UiAnimations::IsStateTransitioning()) openTab(Page::Friends, kFirst, {.tab = MainTab::Party});
}

void MainScreenState::OpenRecordState_OnClick() {
  if (UiAnimations::IsStateTransitioning()) return;
  const bool statistics = AppConstants::recordTabShowsStatistics;
  // The statistics take the first place in the row and the record page the second, so the side
  // from which the page slides in fits the tab that is shown.
  openTab(statistics ? Page::Statistics : Page::Record, statistics ? kFirst : kRecord,
          {statistics ? UpperBar::None : UpperBar::Main, MainTab::Record});
}

void MainScreenState::OpenShopState_OnClick() {
  // A tap on the open shop stops here too, before the visit is logged, so it isn't counted twice.
  if (UiAnimations::IsStateTransitioning() || tabBar->GetCurrentType() == MainTab::Shop) return;
  ShopAnalytics::LogVisit("VisitShopScene", "MainSceneTab");
  openTab(Page::Shop, kShop, ShopBars);
}

// ---- Buttons

void MainScreenState::openPage(Page page) { Pages::Open(page, parent); }

void MainScreenState::OpenStartTournamentPopup_OnClick() { starLeague->HandleShake(); }

void MainScreenState::OpenLuckyWheel_OnClick() {
  LogLuckySpinClick();
  openPage(Page::LuckyWheel);
}

void MainScreenState::OpenProfile_OnClick() { ShownProfile::Open(LocalPlayer::GetInstance(), parent); }

void MainScreenState::OpenMatch() {
  if (!alive()) return;  // a late reply: everything begins anew
  // Read before the way back is taken, because BackTo brings the main scene up again and the
  // answer would no longer tell where the player came from.
  const bool fromHere = mainScene->live();
  SceneNavigator::BackTo(kMainKey, true);
  // What comes while the pages slide is for the match, which needs its rounds.
  MessagePipe::StopListening(mainScene.get());
  Component& match = Pages::InScene(Page::Match, *parent);
  SceneNavigator::OpenMainState(match, {.bars = NoBars});
  if (!fromHere) Tweens::complete("StateTransition");  // nobody expects to see the main page in between
  // The page is set up after it is opened and, for a player who came from elsewhere, after the
  // slide has been finished.
  Pages::SetUp(Page::Match, match);
}

// Somebody may have joined or played since the reply that brought it.
void MainScreenState::OpenNewMatch() {
  OpenMatch();
  // OpenMatch has shown the game as it is held here. It is fetched only if the player is marked
  // outdated, and nothing happens if the page isn't on the stage.
  auto* page = Stage::get().find<GameSceneController>();
  if (page && LocalPlayer::GetInstance().isOutdated) page->Fetch(false);
}

void MainScreenState::StartRandomGame_OnClick() {
  // During the first steps the game starts directly, without the limits or the search. Otherwise
  // an app constant decides between the search and the page where an opponent is chosen.
  if (mainScene->GetCurTutorial()) return StartFirstGame();
  AppConstants::directRandomGameButton ? SearchOpponent() : OpenSearchAndNewGame();
}

void MainScreenState::StartFirstGame() {
  const Waiting wait(*this);
  LocalPlayer::GetInstance().StartRandomGame(
      wait.then(&MainScreenState::RandomGameSuccess),
      wait.then([](const Json& reply) { tell("Error", LinkPopup::MessageOf(reply), SceneNavigator::Back); }),
      false);
}

void MainScreenState::RandomGameSuccess(const Json& reply) {
  // The game has to be taken over first, since OpenMatch shows the one that CurrentGameHolder
  // holds.
  PVPController::TakeGame(reply["data"]["game"]);
  OpenNewMatch();
}

void MainScreenState::SearchOpponent() {
  // True means that there is room, and the search opens at once. Otherwise it goes on only through
  // one of the three callbacks: the plain search, the unlimited games or an ad.
  if (GameLimits::RoomForGame(parent, gameLimitPopup, {this, &MainScreenState::OpenRandomOpponentSearch},
                              {this, &MainScreenState::UseUnlimitedAndSearch},
                              {this, &MainScreenState::OpenOpponentSearchWithAd}))
    OpenRandomOpponentSearch();
}

void MainScreenState::OpenRandomOpponentSearch() {
  // The turns are checked apart from the games, and also for those who come by the unlimited
  // games. The way with an ad goes straight to openSearch.
  if (GameLimits::RoomForTurn()) openSearch(false);
}

void MainScreenState::UseUnlimitedAndSearch() {
  mainScene->ActiveUnlimitedButton().CheckUnlimitedGame();
  mainScene->ActiveUnlimitedButton().UnlimitedGamePurchaseAnalyticsEvent();
  OpenRandomOpponentSearch();
}

void MainScreenState::OpenOpponentSearchWithAd() { openSearch(true); }

void MainScreenState::openSearch(bool watchedAd) {
  // Each search is a fresh copy of the template. The result may be null, and then there is nothing
  // to set up.
  if (auto* search =
          SceneNavigator::OpenClonedState<NewOpponentSearch>(newOpponentSearch, parent, {.bars = NoBars}))
    search->Setup(watchedAd);
}

// ---- Reports

void MainScreenState::LogLuckySpinClick() {
  const LocalPlayer& player = LocalPlayer::GetInstance();
  AnalyticsManager::LogParamedEvent(
      "LuckySpinButtonClick",
      {{"PlayerID", player.id}, {"PlayerLVL", player.level}, {"PlayerCoins", player.coin->amount}});
}

void MainScreenState::describe(Describe& t) {
  using M = MainScreenState;
  t.members<&M::parent, &M::mainScene, &M::navbar, &M::tabBar, &M::statistics, &M::starLeague,
            &M::gameLimitPopup, &M::newOpponentSearch>()
      .handlers<&M::StartRandomGame_OnClick, &M::OpenMainPageState_OnClick, &M::OpenClanState_OnClick,
                &M::OpenPartyState_OnClick, &M::OpenRecordState_OnClick, &M::OpenShopState_OnClick,
                &M::OpenFreeCoin_OnClick, &M::OpenLuckyWheel_OnClick, &M::OpenSetting_OnClick,
                &M::OpenStatisticsState_OnClick, &M::OpenRankListWeekly_OnClick,
                &M::OpenRankListScore_OnClick, &M::OpenProfile_OnClick>();
}

}  // namespace velmora
