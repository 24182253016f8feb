/*
 * Keeps one tournament's page in step with the server, the saved game and the player's own steps.
 * Setup() builds the session that the handlers work on, and replies to a fetch pass through
 * Refresh(), which ends in Show(). Show() works out the status anew and hands it to the session,
 * the ranking and the main screen's list. Each step that an older reply can't know of raises
 * news_, and a fetched reply is taken only if news_ is still what it was when the request went
 * out. Pushed events change the same tournament data in place and then show it.
 */
#include "features/tournament/tournament_controller.h"

#include <algorithm>

#include "analytics/analytics_manager.h"
#include "config/ad_placement_ids.h"
#include "config/app_constants.h"
#include "config/server_flags.h"
#include "core/files.h"
#include "core/localization.h"
#include "core/push_event_type.h"
#include "core/utils.h"
#include "engine/scene_file.h"
#include "features/freecoins/ads/ads_manager.h"
#include "features/questions/question_preview_slider.h"
#include "model/local_player.h"
#include "net/message_pipe.h"
#include "ui/app_link.h"
#include "ui/invitation.h"
#include "ui/popup_view.h"
#include "ui/scene_navigator.h"
#include "ui/screenshot.h"
#include "ui/waiting.h"

namespace velmora {
namespace {

const Registered<TournamentController> type("TournamentController");

// Used twice: enabled() takes held events of these types out of the pipe, and listenSoon() then
// listens for the same ones. A type added here also needs its case in hear(), where it would
// otherwise count as an attendance.
constexpr PushEventType kEvents[] = {PushEventType::TOURNAMENT_NEW_ATTENDANCE,
                                     PushEventType::TOURNAMENT_STARTED, PushEventType::TOURNAMENT_NEW_RESULT,
                                     PushEventType::TOURNAMENT_EVENT_FINISHED};

LocalPlayer& me() { return LocalPlayer::GetInstance(); }

}  // namespace

void TournamentController::Open(const Json& reply, Ref<Node> parent) {
  auto* page = SceneNavigator::OpenClonedState<TournamentController>(SceneFile::shared("tournament"), parent,
                                                                     {.bars = NoBars});
  if (page) page->Setup(reply);
}

void TournamentController::Setup(const Json& reply) {
  // The session has to exist before anything else here, since tournament() reads through it. The
  // saved game is loaded before Refresh(), which asks the session whether a game is still to be
  // sent.
  gameSession = std::make_shared<TournamentGameSession>(reply);
  gameSession->LoadSavedGame();
  ranking->SetOnTimeOver({this, &TournamentController::OnTimeOver});
  Refresh(reply);
  // Coming back to the ranking runs Show() again, so the status fits whatever was played or saved
  // meanwhile.
  SceneNavigator::OpenSubState(ranking, {.isDefaultView = true,
                                         .jumpKey = JUMP_TO_TOURNAMENT_PAGE_STATE_KEY,
                                         .onBackAction = {this, &TournamentController::Show}});
}

// ---- What is known

void TournamentController::Refresh(const Json& reply) {
  me().UpdateTournamentGameState(reply);
  gameSession->TakeReply(reply);
  // Has to follow TakeReply(): the reply brings the tournament without this result, so it is
  // entered again after each fetch until the game has been sent.
  if (gameSession->NeedsSync) gameSession->SetUserGameResult(false);  // the server doesn't know it yet
  Show();
}

// FetchOnce() passes `again` on as the failure callback, so a failed request leads to another try
// instead of a message. Each try notes news_ afresh.
void TournamentController::Fetch() { fetching_ = untilReply({this, &TournamentController::FetchOnce}); }

// An event that overtakes the reply knows more, and so does the player who has gone on.
void TournamentController::FetchOnce(const Reply& again) {
  TournamentGameSession::PostFetchTournament(tournament().id,
                                             {this,
                                              [known = news_](TournamentController& page, const Json& reply) {
                                                // If news_ was 3 when the request went out and a
                                                // result has been pushed since, it is 4 now. The
                                                // reply is then dropped and a new one is fetched, as
                                                // taking it could undo what the page already shows.
                                                known == page.news_ ? page.Refresh(reply) : page.Fetch();
                                              }},
                                             again);
}

// Also when the server can't be reached just then.
void TournamentController::OnTimeOver() {
  Show();
  Fetch();
}

// As the player sees it: a game that isn't through yet decides what there is to do.
std::string_view TournamentController::status() const {
  using namespace AppConstants;
  const auto& known = tournament();
  // These two states of the server's stand above anything the player has done. The others are
  // worked out below from the players, the saved game and the clock.
  if (known.status == stateWaitingForPlayers || known.status == stateFinished) return known.status;
  if (known.my_turn_played || known.my_gave_up) {
    const bool allPlayed =
        std::ranges::all_of(known.players, [](const auto& each) { return each.turn_played || each.gave_up; });
    // Being through is not enough while places are free: with a size of 4, three players who have
    // all played still give stateWaitingForResult, and the fourth one to finish gives
    // stateFinished.
    return allPlayed && gameSession->PlayersCount() >= ServerFlags::tournamentSize ? stateFinished
                                                                                   : stateWaitingForResult;
  }
  // A game that is over but unsent comes before one to be continued, and both come before the
  // clock, so the player can still send or finish a game after the time has run out.
  if (gameSession->NeedsSync) return stateSync;
  if (gameSession->CanContinue()) return stateContinue;
  return Utils::SecondsUntil(known.remaining_time) > 0 ? statePlaying : stateQueuedForExpiring;
}

// The main screen lists the same.
void TournamentController::Show() {
  gameSession->SetStatus(status());
  ranking->Setup(tournament());
  const auto listed = std::ranges::find(me().tournaments, tournament().id, &TournamentGameCellData::id);
  // The main screen's entry needs only the leader, so its players shrink to whoever holds the
  // first place. Without places the entry keeps what it had, and the score changes only if the
  // player is found in the session.
  if (listed != me().tournaments.end() && !ranking->places().empty()) {
    listed->players = {ranking->places().front().player};
    if (const auto* own = gameSession->GetPlayerData(me().id)) listed->my_score = own->score;
  }
  appLink.listGames();
}

void TournamentController::PullToRefresh() {
  const Waiting wait(*this);
  // Both outcomes have to end the pull, or the ranking would be left refreshing. Unlike Fetch(), a
  // failure is told to the player and not tried again, but a reply overtaken by news still leads
  // to a Fetch().
  auto fetched = [known = news_](TournamentController& page, const Json& reply) {
    AnalyticsManager::LogEvent("TournamentFetch");
    page.ranking->PullToRefreshEnding();
    known == page.news_ ? page.Refresh(reply) : page.Fetch();
  };
  auto failed = [](TournamentController& page, const Json& reply) {
    page.ranking->PullToRefreshEnding();
    LinkPopup::Setup(reply);
  };
  TournamentGameSession::PostFetchTournament(tournament().id, wait.then(fetched), wait.then(failed));
}

// ---- The player's game

void TournamentController::Play_OnClick() {
  AnalyticsManager::LogParamedEvent("TournamentPlayRound",
                                    {{"UserID", me().id}, {"GameID", tournament().id}});
  play();
}

void TournamentController::Continue_OnClick() {
  // Needs a gameModel in the session, since the question reached is logged before play() runs.
  AnalyticsManager::LogParamedEvent("TournamentContinueButton",
                                    {{"UserID", me().id},
                                     {"GameID", tournament().id},
                                     {"RoundID", gameSession->gameModel->CurrQuestionIndex()},
                                     {"TimeSinceStart", gameSession->SecondsSinceStart()}});
  play();
}

void TournamentController::play() {
  const Waiting wait(*this);
  gameSession->PlayOrContinue(wait.then(&TournamentController::StartGameplay),
                              wait.then(&TournamentController::ShowRequestError));
}

void TournamentController::StartGameplay(const Game& game) {
  if (!alive()) return;  // a late reply: everything begins anew
  // Nothing is set up if the navigator opens no page. The highest score is taken at this moment,
  // so results that arrive during the game don't change the one handed over.
  if (auto* opened = SceneNavigator::OpenFrozenState(gameplay, {.bars = NoBars}))
    opened->Setup({this, &TournamentController::OnGameplayFinished}, game, gameSession->HighestScore());
}

// Only the server knows whether a game that it seems to have refused counts, and who else has played.
void TournamentController::OnGameplayFinished(bool submitted) {
  // Raised before Fetch(), so that a reply asked for during the game can't wipe out the result
  // entered here. NeedsSync has to be set before Show(), because status() reads it: an unsent game
  // then shows as stateSync.
  ++news_;
  gameSession->NeedsSync = !submitted;
  gameSession->SetUserGameResult(submitted);
  Show();
  Fetch();
}

void TournamentController::Synchronize_OnClick() {
  const Waiting wait(*this);
  gameSession->Synchronize(wait.then(&TournamentController::OnSynchronized),
                           wait.then(&TournamentController::ShowRequestError));
}

void TournamentController::OnSynchronized() {
  // Replies asked for before the game was sent don't know of it, so they must no longer count. The
  // page is shown and fetched first, and the advertisement comes last.
  ++news_;
  Show();
  Fetch();
  if (ServerFlags::tournamentInterstitialMode == TournamentInterstitialMode::ACTIVE)
    AdsManager::Instance().ShowInterstitial(AdPlacementIds::TournamentInterstitialZone);
}

// What the server refuses isn't as the page believed.
void TournamentController::ShowRequestError(const Json& reply) {
  LinkPopup::Setup(reply);
  Fetch();
}

void TournamentController::GiveUp_OnClick() {
  // Nothing is sent yet: sendGiveUp() is only handed over as the callback of the question.
  ask("GiveUp", Localization::GetText("Do_You_Want_To_GiveUp"), {this, &TournamentController::sendGiveUp});
}

void TournamentController::sendGiveUp() {
  const Waiting wait(*this);
  gameSession->GiveUp(wait.then(&TournamentController::OnGaveUp),
                      wait.then(&TournamentController::ShowRequestError));
}

void TournamentController::OnGaveUp() {
  // The page marks the player and the tournament itself and doesn't fetch. Raising news_ keeps an
  // earlier request's reply from bringing the player back into the game.
  ++news_;
  AnalyticsManager::LogEvent("GiveUp");
  gameSession->SetPlayerGaveUp();
  gameSession->SetTournamentGaveUp();
  Show();
}

// ---- Afterwards

void TournamentController::GetQuestionForReview() {
  AnalyticsManager::LogParamedEvent("TournamentReviewQButton",
                                    {{"UserID", me().id}, {"GameID", tournament().id}});
  const Waiting wait(*this);
  gameSession->GetQuestionsForReview(wait.then(&TournamentController::ShowReview),
                                     wait.then(&TournamentController::ShowRequestError));
}

void TournamentController::ShowReview(const std::vector<tournament::Question>& questions) {
  auto* slider =
      SceneNavigator::OpenClonedPopup<QuestionPreviewPopupSlider>(questionPreviewPopupSlider, nullptr);
  if (!slider) return;
  const std::string tag = "TournamentGameID[" + std::to_string(tournament().id) + "]";
  // The lambda holds `questions` and `tag` by reference, so it may run only while Setup() does and
  // must not be kept by the slider.
  slider->Setup(questions.size(), [&](PreviewPopupView& page, size_t i) {
    page.SetupTournamentQuestionView(questions[i]);
    page.GameTag = tag;
  });
}

void TournamentController::Share_OnClick() {
  AnalyticsManager::LogMilestone("PressShare");
  // The id in the name gives each tournament its own picture, and a later one of the same
  // tournament uses the same file. The callback holds the name by value, since it may run after
  // this method has returned.
  const std::string file =
      Files::dataFolder() + "/TournamentScreenShots" + std::to_string(tournament().id) + ".png";
  Screenshot::CaptureScreenshot(*this, 0.1f, file,
                                [file] { Invitation::ShareScreenshot(file, MarketLinks::ShareLink); });
}

// ---- What the server tells meanwhile

// A tournament that has just been fetched knows of what was held. Back from another page it is news.
void TournamentController::enabled() {
  // A page just opened is enabled before Setup() has made its session, which is how it is told
  // from one returned to. Only the new page removes held events. It marks the player's data as
  // outdated instead, as the main screen still has to learn of them.
  const bool isNew = !gameSession;
  if (isNew)
    for (const auto event : kEvents)
      if (MessagePipe::RemoveUnresponsiveEvent(event)) me().isOutdated = true;
  start(listenSoon(isNew));
}

void TournamentController::disabled() { MessagePipe::StopListening(this); }

// What has happened while a new page was on its way only the main screen has heard.
Routine TournamentController::listenSoon(bool isNew) {
  co_await seconds(1);
  // Each handler holds its event by value, as it outlives the loop. On a page returned to,
  // enabled() has removed nothing, so held events are still there when listening starts.
  for (const auto event : kEvents)
    MessagePipe::StartListening(
        event, {this, [event](TournamentController& page, const Json& told) { page.hear(event, told); }});
  MessagePipe::StartListening(PushEventType::TUNED_IN, {this, [](TournamentController& page) {
                                                          me().isOutdated = true;
                                                          page.Fetch();
                                                        }});
  // Events between the opening reply and the start of listening never reached this page, so a new
  // one asks once more. Without a session there would be no tournament to ask for.
  if (isNew && gameSession) Fetch();
}

void TournamentController::hear(PushEventType type, const Json& event) {
  const TournamentPlayerEvent about(event);
  if (!gameSession->IsThisTournament(about.tournament_id)) return appLink.listGames();
  // Comes before the Fetch() below, which notes news_ when it sends. Raised afterwards, it could
  // make that fetch's own reply look overtaken and cause another one.
  ++news_;
  if (type == PushEventType::TOURNAMENT_EVENT_FINISHED) {
    tournament().status = AppConstants::stateFinished;
    Fetch();  // for the places of those who haven't played
  } else {
    // Only a new result may replace a player already listed. An attendance or a start just adds
    // whoever is missing.
    put(about.player, type == PushEventType::TOURNAMENT_NEW_RESULT);
  }
  if (type == PushEventType::TOURNAMENT_STARTED) {
    tournament().status = AppConstants::statePlaying;
    // This is the moment of the end, not a duration. If the event doesn't bring it, it is reckoned
    // from now: with Now() at 1000 and a total of 600 it becomes 1600.
    tournament().remaining_time =
        event["remaining_time"].toInt64(Utils::Now() + ServerFlags::tournamentTotalTime);
  }
  Show();
}

// An attendance that comes late knows no result.
void TournamentController::put(const tournament::Player& player, bool withResult) {
  // Players are matched by id, so an event that comes twice doesn't list anyone twice. A result
  // from a player not yet known adds the player along with it.
  auto& players = tournament().players;
  const auto known =
      std::ranges::find(players, player.player.id, [](const auto& each) { return each.player.id; });
  if (known == players.end())
    players.push_back(player);
  else if (withResult)
    *known = player;
}

void TournamentController::describe(Describe& t) {
  using T = TournamentController;
  t.members<&T::ranking, &T::gameplay, &T::questionPreviewPopupSlider>()
      .handlers<&T::Play_OnClick, &T::Continue_OnClick, &T::Synchronize_OnClick, &T::GiveUp_OnClick,
                &T::GetQuestionForReview, &T::Share_OnClick, &T::PullToRefresh>();
}

}  // namespace velmora
