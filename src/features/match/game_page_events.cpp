#include <algorithm>
#include <utility>

#include "core/localization.h"
#include "core/push_event_type.h"
#include "features/match/game_page.h"
#include "model/games/current_game_holder.h"
#include "model/local_player.h"
#include "net/message_pipe.h"
#include "ui/app_link.h"
#include "ui/popup_view.h"
#include "ui/scene_navigator.h"
#include "ui/ui_animations.h"

// What a game's page makes of the opponent's moves.
namespace velmora {
namespace {

LocalPlayer& me() { return LocalPlayer::GetInstance(); }

std::shared_ptr<RoundModel> roundOf(const Json& event) {
  auto round = std::make_shared<RoundModel>();
  round->ParseRoundData(event["round"]);
  return round;
}

auto roundsPlayed(const PvpGame& game) {
  return std::ranges::count_if(game.rounds, [](const auto& round) { return round->isPlayed(); });
}

}  // namespace

void GameSceneController::enabled() {
  // A game that has just been fetched knows of them already. Back from a round they are news.
  if (game_ != CurrentGameHolder::Game)
    for (auto event : {PushEventType::GAME_ACCEPTED, PushEventType::OPPONENT_FINISH_FIRST,
                       PushEventType::OPPONENT_FINISH_SECOND, PushEventType::OPPONENT_GIVE_UP,
                       PushEventType::GAME_FINISHED, PushEventType::OPPONENT_FOUND,
                       PushEventType::GAME_EXPIRED, PushEventType::TUNED_IN})
      if (MessagePipe::RemoveUnresponsiveEvent(event)) me().isOutdated = true;
  start(listenSoon());
  start(offerInvitation());
}

Routine GameSceneController::listenSoon() {
  co_await seconds(0.5);
  using Listener = void (GameSceneController::*)(const Json&);
  auto listen = [this](PushEventType type, Listener listener) {
    MessagePipe::StartListening(type, {this, [listener](GameSceneController& page, const Json& event) {
                                         if (page.isShown(event)) ++page.eventsHeard_;
                                         (page.*listener)(event);
                                         appLink.listGames();  // the list may be sliding in already
                                       }});
  };
  listen(PushEventType::GAME_ACCEPTED, &GameSceneController::OnGameAccepted);
  listen(PushEventType::OPPONENT_FOUND, &GameSceneController::OnOpponentFound);
  listen(PushEventType::OPPONENT_FINISH_SECOND, &GameSceneController::OnOpponentFinishedSecond);
  listen(PushEventType::OPPONENT_FINISH_FIRST, &GameSceneController::OnOpponentFinishedFirst);
  listen(PushEventType::OPPONENT_GIVE_UP, &GameSceneController::OnOpponentGaveUp);
  listen(PushEventType::GAME_FINISHED, &GameSceneController::OnGameFinished);
  listen(PushEventType::GAME_EXPIRED, &GameSceneController::OnGameExpired);
  listen(PushEventType::OPPONENT_REJECT_GAME, &GameSceneController::OnOpponentRefused);
  listen(PushEventType::CHANGE_LEVEL, &GameSceneController::OnChangeLevel);
  MessagePipe::StartListening(PushEventType::TUNED_IN, {this, &GameSceneController::OnTunedIn});
}

void GameSceneController::disabled() { MessagePipe::StopListening(this); }

bool GameSceneController::isShown(const Json& event) const {
  return game_ && event["game_id"].toInt64(0) == game_->id;
}

// In place of what was known of it.
void GameSceneController::putRound(std::shared_ptr<RoundModel> round) {
  auto& rounds = game_->rounds;
  const auto known = std::ranges::find(rounds, round->roundId, &RoundModel::roundId);
  if (known != rounds.end())
    *known = std::move(round);
  else if (rounds.size() < PvpGame::roundCount)
    rounds.push_back(std::move(round));
  game_->currentRoundIndex = rounds.size() - 1;
  // No event tells what the player does on another phone.
  if (std::any_of(rounds.begin(), rounds.end() - 1, [](const auto& before) { return !before->isPlayed(); }))
    PullToRefreshGame();
}

// Whoever was invited begins.
void GameSceneController::OnGameAccepted(const Json& event) {
  if (!isShown(event)) return;
  game_->state = GameState::WAITING_FOR_OPPONENT_PLAYER;
  Refresh();
}

void GameSceneController::OnOpponentFinishedFirst(const Json& event) {
  if (!isShown(event) || game_->HasGoneOnSince(event, true)) return;
  putRound(roundOf(event));
  game_->state = GameState::CAN_PLAY_SECOND;
  game_->UpdateScores(event);
  CurrentGameHolder::Game = game_;
  Refresh();
  offerToPlay();
}

// The next round, which the opponent opens, brings the picture up to date.
void GameSceneController::OnOpponentFinishedSecond(const Json& event) {
  if (!isShown(event) || game_->HasGoneOnSince(event, false)) return;
  putRound(roundOf(event));
  game_->state = GameState::WAITING_FOR_OPPONENT_PLAYER;
  game_->UpdateScores(event);
  CurrentGameHolder::Game = game_;
  ReplaceGameInPlayerList();
}

void GameSceneController::OnOpponentGaveUp(const Json& event) {
  if (!isShown(event)) return;
  game_->state = GameState::STATE_OPPONENT_GIVEUP;
  game_->UpdateScores(event);
  CurrentGameHolder::Game = game_;
  Refresh();
  start(tellOfGiveUp());
  PullToRefreshGame();  // a round that the player was in the middle of doesn't count any more
}

// Once nothing else is to be answered.
Routine GameSceneController::tellOfGiveUp() {
  co_await until([this] { return SceneNavigator::IsOnTop(*this); });
  tell("Attention", Localization::GetText("Code_110"));
}

void GameSceneController::OnGameFinished(const Json& event) {
  if (!isShown(event)) return;
  putRound(roundOf(event));
  game_->UpdateScores(event);
  game_->state = GameState::FINISHED;
  CurrentGameHolder::Game = game_;
  Refresh();
}

// The event doesn't say whose time ran out.
void GameSceneController::OnGameExpired(const Json& event) {
  if (isShown(event)) PullToRefreshGame();
}

void GameSceneController::OnOpponentFound(const Json& event) {
  const Json& found = event["game"];
  if (!isShown(event)) return;
  const PvpGame fresh(found);
  if (roundsPlayed(fresh) < roundsPlayed(*game_)) {  // the player has gone on meanwhile
    game_->opponent = fresh.opponent;
  } else {
    game_->ParseGame(found);
    game_->LoadFromGameDB();
  }
  CurrentGameHolder::Game = game_;
  Refresh();
}

// The server keeps the news, so the inbox tells it once the main screen has loaded the player anew.
void GameSceneController::OnOpponentRefused(const Json& event) {
  me().isOutdated = true;
  if (!isShown(event)) return;
  game_->state = GameState::REJECTED;
  Refresh();
}

Routine GameSceneController::leaveRefusedGame() {
  me().isOutdated = true;
  while (UiAnimations::IsStateTransitioning()) co_await nextFrame();
  SceneNavigator::BackTo("MainScene");
}

// What was sent while the channel was away is lost, perhaps the move that the player waits for.
void GameSceneController::OnTunedIn() {
  me().isOutdated = true;
  catchingUp_ = untilReply({this, &GameSceneController::CatchUp});
}

// Elsewhere the player may have another game in hand, which the reply would replace.
void GameSceneController::CatchUp(const Reply& again) {
  if (!live()) return again({});
  if (game_ && (game_->state == GameState::WAITING_FOR_OPPONENT_PLAYER ||
                game_->state == GameState::WAITING_FOR_ACCEPTION))
    game_->GameFetch({this, [heard = eventsHeard_](GameSceneController& page) { page.OnCaughtUp(heard); }},
                     again);
}

void GameSceneController::OnCaughtUp(int heardBefore) {
  if (CurrentGameHolder::Game->id == game_->id && heardBefore == eventsHeard_) return Refresh();
  CurrentGameHolder::Game = game_;  // the player has opened another one, or an event may have overtaken this
  if (heardBefore != eventsHeard_) OnTunedIn();
}

void GameSceneController::OnChangeLevel(const Json& event) {
  levelupManager->ShowLevelUpPoppup(event["reward_coin"].toInt(0));
}

}  // namespace velmora
