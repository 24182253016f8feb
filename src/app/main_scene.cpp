/*
 * Shows the home screen from the local player's data and keeps it current. enabled draws what is
 * known already and soon after starts to listen for real-time events, which rebuild the lists and,
 * where the player is marked outdated, lead to CatchUp. Refresh and CatchUp both ask the server,
 * the first at the player's wish, the second in the background. Each notes eventsHeard_ when it
 * asks, so that a reply overtaken by an event is followed by another request. disabled ends the
 * listening, and enabled turns outdated events held since then into the mark that Setup acts on.
 */
#include "app/main_scene.h"

#include <utility>

#include "analytics/analytics_manager.h"
#include "app/fast_registration.h"
#include "app/main_screen.h"
#include "config/app_constants.h"
#include "config/server_flags.h"
#include "core/localization.h"
#include "core/push_event_type.h"
#include "engine/preferences.h"
#include "features/freecoins/referral_page.h"
#include "model/clan/clan_badges.h"
#include "model/games/current_game_holder.h"
#include "model/local_player.h"
#include "model/membership.h"
#include "net/message_pipe.h"
#include "ui/animation_lib.h"
#include "ui/app_link.h"
#include "ui/bars/navbar_events.h"
#include "ui/bars/tab_bar.h"
#include "ui/scene_navigator.h"
#include "ui/sound_manager.h"
#include "ui/ui_animations.h"
#include "ui/waiting.h"

namespace velmora {
namespace {

const Registered<MainScene> type("MainScene");

constexpr auto kReferralSeen = "hasSeenReferralPopup";

LocalPlayer& player() { return LocalPlayer::GetInstance(); }

// What changes the lists. Held ones come in this order, as they do in a game.
constexpr PushEventType kGameEvents[] = {PushEventType::GAME_ACCEPTED,
                                         PushEventType::OPPONENT_FOUND,
                                         PushEventType::OPPONENT_FINISH_SECOND,
                                         PushEventType::OPPONENT_FINISH_FIRST,
                                         PushEventType::GAME_FINISHED,
                                         PushEventType::GAME_EXPIRED,
                                         PushEventType::TOURNAMENT_NEW_ATTENDANCE,
                                         PushEventType::TOURNAMENT_STARTED,
                                         PushEventType::TOURNAMENT_NEW_RESULT,
                                         PushEventType::TOURNAMENT_EVENT_FINISHED,
                                         PushEventType::TOURNAMENT_EVENT_GIVE_UP};

// What came while nobody listened. The player may have moved since, so their games are loaded instead.
constexpr PushEventType kOutdated[] = {PushEventType::GAME_ACCEPTED,
                                       PushEventType::GAME_EXPIRED,
                                       PushEventType::OPPONENT_FINISH_FIRST,
                                       PushEventType::OPPONENT_FINISH_SECOND,
                                       PushEventType::GAME_FINISHED,
                                       PushEventType::OPPONENT_FOUND,
                                       PushEventType::TUNED_IN};

}  // namespace

void MainScene::created() { gameLists->onGame = {this, &MainScene::FetchGame}; }

void MainScene::Setup() {
  Loading::SetActive(false);
  // The default is written before it is read below, so music plays on a device that has no choice
  // stored yet.
  if (!Preferences::has("musicStatus")) Preferences::setText("musicStatus", "on");
  SoundSource& music = SoundManager::Instance().musicSrc;
  if (!music.playing() && Preferences::getText("musicStatus") == "on") music.play();
  if (player().isOutdated) CatchUp();
}

void MainScene::enabled() {
  // The loop doesn't stop at the first find: each kind has to leave the pipe, or listenSoon would
  // be handed the old ones. Tournament events aren't in this table and stay held for it.
  for (auto event : kOutdated)
    if (MessagePipe::RemoveUnresponsiveEvent(event)) player().isOutdated = true;
  AnalyticsManager::LogEvent("Main Scene Show");
  start(listenSoon());
  UpdateView();
  // A new guest gets the referral popup alone. The first steps follow when it calls back, and the
  // rating isn't asked for this time.
  if (player().guest && !Preferences::has(kReferralSeen)) return void(start(GreetNewGuest()));
  StartFirstSteps();
  if (GetCurTutorial()) return;
  // The exchange clears the mark as it reads it, so pending data opens the popup once and the next
  // visit takes the other way.
  if (std::exchange(AppConstants::rateUsDataPending, false))
    RateUsPopup::ParseRateUsPopupData();
  else
    start(askForRating());
}

// The first game may have been started by a link.
void MainScene::StartFirstSteps() {
  // Comes before the choice below, so that somebody who has a game already isn't taken through
  // step "0".
  if (!player().games.empty() && !TutorialManager::PassedTut("0")) TutorialManager::PassTutorial("0");
  tutorialManager->SelectTutorial({{"0", {}}, {"1", {}}});
}

// Once on each device, before anything is explained. A link may have led to another page first.
Routine MainScene::GreetNewGuest() {
  co_await nextFrame();
  co_await until([this] { return isHere() && !UiAnimations::IsStateTransitioning(); });
  // Stored only now that the popup really opens. Had it been stored before the wait, a guest who
  // left early would never see it.
  Preferences::setInt(kReferralSeen, 1);
  ReferralPopup::Open({this, &MainScene::StartFirstSteps});
}

// Unlike the greeting, this doesn't wait for a good moment. If another page, a tutorial or a slide
// is in the way after 0.3 seconds, the question is dropped until the scene is enabled again.
Routine MainScene::askForRating() {
  co_await seconds(0.3);
  if (isHere() && !GetCurTutorial() && !UiAnimations::IsStateTransitioning()) rateUsPopup->ShowRateUsPopup();
}

// Events of the first half second wait in the pipe and come as each kind is registered, so the
// order of these lines is the order in which they are handled.
Routine MainScene::listenSoon() {
  co_await seconds(0.5);
  for (const auto event : kGameEvents) MessagePipe::StartListening(event, {this, &MainScene::OnGamesChanged});
  MessagePipe::StartListening(PushEventType::NEW_MESSAGE, {this, &MainScene::HandleReceiveMessage});
  MessagePipe::StartListening(PushEventType::MARKETING_EVENT, {this, &MainScene::CountEvent});
  MessagePipe::StartListening(PushEventType::CHANGE_LEVEL, {this, &MainScene::HandleChangeLevel});
  MessagePipe::StartListening(PushEventType::TUNED_IN, {this, &MainScene::CatchUp});
}

// ---- What is seen

void MainScene::UpdateGameList() { gameLists->Rebuild(); }

void MainScene::OnGamesChanged() {
  // Counted before anything else, so that a request under way is known to be overtaken even if
  // this event brings all that the list needs.
  ++eventsHeard_;
  UpdateGameList();
  if (player().isOutdated) CatchUp();
}

void MainScene::UpdateView() {
  ShowPlayer();
  pullToRefresh->EndRefreshing();
}

// Draws from memory and asks nobody, so it may run at any time. It leaves the pull-to-refresh sign
// alone, unlike UpdateView: a background reply comes through here too and must not end a refresh
// that the player started.
void MainScene::ShowPlayer() {
  specialEventController->Setup();
  UpdateGameList();
  ShowName();
  freeLuckySpinBadge->setActive(ServerFlags::hasFreeLuckySpin);
  freeCoinSceneButton->setActive(ServerFlags::canHaveFreeCoin);
  avatar->CreateAvatar(*player().avatar);
  ShowClan();
  _WeeklyScore->setText(std::to_string(player().weeklyRank));
  _Score->setText(std::to_string(player().score));
  SetupUnlimitedButton();
}

void MainScene::ShowClan() {
  clanName->setText(player().HasClan() ? player().clan->title : Localization::GetText("dont_have_clan"));
  SetupTabbarBadges();
}

UnlimitedGameButtonController& MainScene::ActiveUnlimitedButton() const {
  return player().voriPass ? *miniUnlimitedGameButton : *unlimitedGameButton;
}

// Last, since a pass that is over by now shows all of it anew.
void MainScene::SetupUnlimitedButton() {
  ActiveUnlimitedButton().Setup(mainScreenState->navbar);
  // When the pass controller calls UpdateView, the way leads through ShowPlayer back to this
  // method. With the pass gone by then, the large button is set up and the controller is hidden.
  const bool pass = player().voriPass.has_value();
  unlimitedGameButton->node().setActive(!pass);
  if (pass)
    voriPassController->Setup({this, &MainScene::UpdateView});
  else
    voriPassController->node().setActive(false);
}

// Guests are asked to choose one.
void MainScene::ShowName() {
  const bool guest = player().guest;
  _UserName->node().setActive(!guest);
  _UserName->setText(player().username);
  fastRegisterBtn->setActive(guest);
  // This runs at each redraw, so the old pulse has to end before another begins, or they would
  // pile up on the button. It also stops the pulse of a guest who has registered since.
  Tweens::killOn(*fastRegisterBtn);
  if (guest) AnimationLib::PulseAnimation(*fastRegisterBtn, 0.08f);
}

void MainScene::SetupTabbarBadges() {
  tabbar->SetClanPlayBadge(ClanBadges::CanPlayClanGame);
  tabbar->SetClanMessagesBadge(ClanBadges::ClanMessageCount);
}

// ---- Requests

void MainScene::Refresh() {
  const Waiting wait(*this);
  // The count is taken at the moment of asking. If it is 4 here and 5 when the reply comes,
  // ShowLoaded shows the reply and asks once more.
  auto show = [heard = eventsHeard_](MainScene& scene) {
    scene.ShowLoaded(heard);
    scene.pullToRefresh->EndRefreshing();
  };
  MemberShip::Load(wait.then(show), wait.then(&MainScene::RefreshFailCallBack),
                   {this, &MainScene::SetupTabbarBadges});
}

// The reply may be older than what has come meanwhile.
void MainScene::ShowLoaded(int heardBefore) {
  // Even an overtaken reply is shown at once; the request that follows replaces it.
  ShowPlayer();
  if (eventsHeard_ != heardBefore) CatchUp();
}

void MainScene::CatchUp() {
  // The mark is set before the request, so the need for fresh data outlasts an attempt that is
  // given up on the way.
  player().isOutdated = true;
  asking_ = untilReply({this, [](MainScene& scene, const Reply& again) {
                          // An earlier attempt is stopped before its place is taken, so its reply
                          // no longer counts and one routine at most waits for an answer.
                          scene.stop(scene.catchingUp_);
                          scene.catchingUp_ = scene.start(scene.loadOnceHere(again));
                        }});
}

// Elsewhere, in a popup and with every request that covers the screen, the player may begin a game or pay for
// something that the reply doesn't know yet. So it counts only while this still waits for it; whatever comes
// between, an event too, asks anew.
Routine MainScene::loadOnceHere(Reply again) {
  const auto isIdle = [this] { return isHere() && !Loading::IsActive(); };
  co_await until(isIdle);
  // The last argument decides whether the reply still counts: it does only while the routine that
  // asked is running. The count of events is taken here, after the wait, since those before it are
  // no reason to ask again.
  MemberShip::Load({this, [heard = eventsHeard_](MainScene& scene) { scene.ShowLoaded(heard); }}, again,
                   {this, &MainScene::SetupTabbarBadges}, [asked = catchingUp_] { return asked.running(); });
  // Ends when the mark is cleared or when the player turns to something else. If the shop opens
  // after one second and the reply comes after two, this ends at one with the mark still set,
  // CatchUp begins anew, and the old reply finds its routine over and is dropped.
  co_await until([=] { return !isIdle() || !player().isOutdated; });
  if (player().isOutdated) CatchUp();
}

bool MainScene::isHere() const { return SceneNavigator::IsOnTop(*this); }

void MainScene::RefreshFailCallBack(const Json& reply) {
  pullToRefresh->EndRefreshing();
  LinkPopup::Setup(reply);
}

void MainScene::FetchGame(std::shared_ptr<AbstractGame> game) {
  if (!TutorialManager::PassedTut("1")) tutorialManager->TutorialCompleted("1");  // this is what it explains
  const Waiting wait(*this);
  // The opponent may move before the reply comes. Then it is asked for again, but not for each event.
  auto open = [game, state = game->state, opponent = game->opponent.id](MainScene& scene) {
    if (!scene.alive()) return;  // a late reply: everything begins anew
    const AbstractGame& fetched = *CurrentGameHolder::Game;
    // hasNews tells whether the game changed here since the request, and isOlder whether the reply
    // disagrees with how it is now. Both are needed to ask again. If an event moved the state from
    // A to B, a reply with A is fetched anew and one with B opens the match; without such an
    // event, a reply that knows more simply opens.
    const bool hasNews = game->state != state || game->opponent.id != opponent;
    const bool isOlder = game->state != fetched.state || game->opponent.id != fetched.opponent.id;
    if (hasNews && isOlder) return scene.FetchGame(game);
    scene.mainScreenState->OpenMatch();
  };
  game->GameFetch(wait.then(open), wait.failed());
}

void MainScene::RemoveFinishedGames() {
  const Waiting wait(*this);
  player().DeleteCompletedGames(wait.then(&MainScene::OnFinishedGamesRemoved), wait.failed());
}

void MainScene::OnFinishedGamesRemoved() {
  ++eventsHeard_;  // a reply that is still on its way would bring them back
  // The lists are rebuilt only when the slide is over, through OnGamesChanged; done at once, that
  // would take away the rows that are still moving.
  gameLists->SlideFinishedOut({this, &MainScene::OnGamesChanged});
}

// Only the name is drawn again afterwards, which puts it in the place of the button once the
// player is no guest.
void MainScene::OpenFastRegister() { FastRegisterController::Open({this, &MainScene::ShowName}); }

// MainScreenState sets this link to its ReloadClan, so the page is set up anew even if it is open
// already.
void MainScene::GoToClanPage() { appLink.reloadClan(); }

// ---- Events

void MainScene::HandleReceiveMessage(const Json& event) {
  // Counted because a reply under way may not include this message. The lists keep their rows and
  // only the unseen marks change.
  CountEvent();
  player().CountUnseenMessage(event["sender"].toInt64(0));
  gameLists->UpdateUnseenMessages();
}

void MainScene::HandleChangeLevel(const Json& event) {
  // The loading cover and the refresh sign go first, so that neither stays with the popup. A
  // missing reward counts as 0.
  Loading::SetActive(false);
  pullToRefresh->EndRefreshing();
  NavbarEvents::OnUpdateView();
  levelupManager->ShowLevelUpPoppup(event["reward_coin"].toInt(0));
}

void MainScene::describe(Describe& t) {
  using M = MainScene;
  t.members<&M::gameLists, &M::pullToRefresh, &M::_UserName, &M::fastRegisterBtn, &M::clanName, &M::avatar,
            &M::_WeeklyScore, &M::_Score, &M::freeCoinSceneButton, &M::freeLuckySpinBadge,
            &M::unlimitedGameButton, &M::miniUnlimitedGameButton, &M::voriPassController,
            &M::specialEventController, &M::tutorialManager, &M::levelupManager, &M::rateUsPopup,
            &M::mainScreenState, &M::tabbar>()
      .handlers<&M::Refresh, &M::OpenFastRegister, &M::LoadAllFinishedGames, &M::RemoveFinishedGames,
                &M::GoToClanPage>();
}

}  // namespace velmora
