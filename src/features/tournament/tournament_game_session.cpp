/*
 * Holds one tournament's server record in `response` and moves the player's own game through
 * loading, playing, sending and review. LoadSavedGame or startGame sets gameModel and
 * hasSavedGame_ together, and that flag then decides whether PlayOrContinue and
 * GetQuestionsForReview use the local game or ask the server. The reply callbacks that touch the
 * session capture shared_from_this, so it has to be owned by a shared_ptr. The Set methods patch
 * the record in place, until TakeReply replaces it as a whole.
 */
#include "features/tournament/tournament_game_session.h"

#include <algorithm>

#include "analytics/analytics_manager.h"
#include "config/app_constants.h"
#include "config/request_names.h"
#include "config/server_paths.h"
#include "core/ad_check.h"
#include "core/utils.h"
#include "model/local_player.h"

namespace velmora {
namespace {

LocalPlayer& me() { return LocalPlayer::GetInstance(); }

// Throws on an empty list before anything is stored: startGame builds its game in a local, so such
// a reply leaves gameModel as it was.
std::vector<tournament::Question> questionsOf(const Json& reply) {
  std::vector<tournament::Question> questions;
  for (const auto& question : reply["data"]["questions"].items()) questions.emplace_back(question);
  if (questions.empty()) throw JsonError("a tournament without questions");
  return questions;
}

}  // namespace

// ---- Without a tournament

void TournamentGameSession::PostFetchTournament(int64_t id, Reply onSuccess, Reply onFailure) {
  request(ServerPaths::tournamentFetch, {{"tournament_id", id}}, RequestNames::tournamentFetch,
          std::move(onSuccess), std::move(onFailure));
}

void TournamentGameSession::PostAttendTournament(Reply onSuccess, Reply onFailure, bool withAd) {
  Form form{{"user_id", me().id}};
  if (withAd) form.add("ad_key", adCheckValue(me().currentXp)).add("amount", 2);
  form.add("view_ad", withAd ? "1" : "0")
      .add("extra_game", me().ExtraGame())
      .add("request_id", requestId("tournament"));
  request(ServerPaths::tournamentAttend, form, RequestNames::tournamentAttend, std::move(onSuccess),
          std::move(onFailure));
}

// ---- The saved game

bool TournamentGameSession::isOver() const {
  // One of the three is enough: a player who gave up is through even while the others still play.
  return tournament().my_turn_played || tournament().my_gave_up || Status() == AppConstants::stateFinished;
}

const TournamentGameModel::File& TournamentGameSession::file() {
  // Made on first use with the id of that moment. TakeReply doesn't renew it, so a session has to
  // stay with one tournament.
  if (!file_) file_ = std::make_shared<tournament::TournamentGameFile>(tournament().id);
  return file_;
}

// Whoever left the last question open, or had no time left, has nothing to go on with.
bool TournamentGameSession::LoadSavedGame() {
  if (isOver()) return false;
  auto game = file()->Load();
  if (!game) return false;
  // With 10 questions an index of 10 means that none is left; a missing time is read as -1 and
  // counts as none too. Such a game can only be sent.
  const bool playable =
      game->currQuestionIndex < static_cast<int>(game->questions.size()) && game->timeLeft > 0;
  NeedsSync = game->needsSync || !playable;
  // Moves the questions out of `game`, so the checks above have to come first.
  gameModel = std::make_shared<TournamentGameModel>(file(), std::move(*game), tournament());
  return hasSavedGame_ = true;
}

// Pointers from GetPlayerData don't outlive this call, as the list of players is replaced.
void TournamentGameSession::TakeReply(const Json& reply) {
  response = TournamentResponse(reply);
  // It was sent, and only the reply got lost: what its hints have cost comes with a load.
  if (NeedsSync && tournament().my_turn_played) me().isOutdated = true;
  // Comes after the check above, which still needs the old NeedsSync. The file and gameModel stay;
  // only the flags that offer them are cleared.
  if (isOver()) hasSavedGame_ = NeedsSync = false;
}

void TournamentGameSession::forgetGame() {
  file()->Delete();
  gameModel = nullptr;
  hasSavedGame_ = NeedsSync = false;
}

// ---- Requests

void TournamentGameSession::ask(const char* path, const char* name, Reply onSuccess, Reply onFailure,
                                std::function<void(const Json&)> read) const {
  // The callers count on `read` running before `onSuccess`: it stores what `onSuccess` then hands
  // on.
  request(path, {{"user_id", me().id}, {"tournament_id", tournament().id}}, name, std::move(onSuccess),
          std::move(onFailure), std::move(read));
}

// A new game gets the tournament's whole time, as one clock serves all its questions.
void TournamentGameSession::startGame(const Json& reply) {
  tournament::QuestionSet game;
  game.questions = questionsOf(reply);
  game.timeLeft = tournament().time;
  gameModel = std::make_shared<TournamentGameModel>(file(), std::move(game), tournament());
  hasSavedGame_ = true;  // from its first question on
  AnalyticsManager::LogEvent("TournamentPlay");
}

void TournamentGameSession::PlayOrContinue(Callback<Game> onSuccess, Reply onFailure) {
  // Also true for a game that is over but unsent, so CanContinue has to be asked before this is
  // called.
  if (hasSavedGame_) {
    ask(ServerPaths::tournamentPlay, RequestNames::tournamentPlay, {}, {}, {});  // so that it is waited for
    // Doesn't wait for the reply: on this path `onFailure` is never called, and play starts even
    // if the request fails.
    return onSuccess(gameModel);
  }
  const auto self = shared_from_this();
  ask(
      ServerPaths::tournamentPlay, RequestNames::tournamentPlay,
      [self, onSuccess = onSuccess.pinned()] { onSuccess(self->gameModel); }, std::move(onFailure),
      [self](const Json& reply) { self->startGame(reply); });
}

// Needs a gameModel, as there is after LoadSavedGame has returned true. The flags fall only once
// the game is sent, so after a failure it can be sent again. The player's entry is updated before
// `onSuccess`, which may already show it.
void TournamentGameSession::Synchronize(Reply onSuccess, Reply onFailure) {
  auto sent = [self = shared_from_this(), onSuccess = onSuccess.pinned()](const Json& reply) {
    self->hasSavedGame_ = self->NeedsSync = false;
    self->SetUserGameResult(true);
    onSuccess(reply);
  };
  gameModel->Submit(sent, std::move(onFailure));
}

void TournamentGameSession::GiveUp(Reply onSuccess, Reply onFailure) {
  // The game is forgotten when the reply is read, not when the request goes out. The record itself
  // isn't marked here; SetTournamentGaveUp and SetPlayerGaveUp do that.
  ask(ServerPaths::tournamentGiveup, "GIVE_UP", std::move(onSuccess), std::move(onFailure),
      [self = shared_from_this()](const Json&) { self->forgetGame(); });
}

// ---- The review

void TournamentGameSession::GetQuestionsForReview(Callback<const std::vector<Question>&> onSuccess,
                                                  Reply onFailure) {
  if (hasSavedGame_) return onSuccess(gameModel->QuestionsForReview());
  // Shared by the two callbacks below: `read` fills it and `show` passes it on, both after this
  // method has returned.
  auto questions = std::make_shared<std::vector<Question>>();
  auto read = [questions](const Json& reply) {
    *questions = questionsOf(reply);
    const auto& answers = reply["data"]["my_answers"].items();
    // The shorter list sets the end: with 10 questions and 7 answers the last three keep the index
    // they were read with, 0 by default.
    for (size_t i = 0; i < std::min(questions->size(), answers.size()); ++i)
      (*questions)[i].userAnswerIndex = answers[i]["answer"].toInt(0);
  };
  auto show = [questions, onSuccess = onSuccess.pinned()] {
    AnalyticsManager::LogEvent("TournamentQuestions");
    onSuccess(*questions);
  };
  ask(ServerPaths::tournamentCacheUpdate, RequestNames::tournamentQuestions, show, std::move(onFailure),
      read);
}

// ---- What is known of the tournament

int TournamentGameSession::HighestScore() const {
  // Starting from 0 gives 0 for an empty list, and hides negative scores.
  int highest = 0;
  for (const auto& player : tournament().players) highest = std::max(highest, player.score);
  return highest;
}

int64_t TournamentGameSession::SecondsSinceStart() const {
  return Utils::SecondsSince(tournament().created_at);
}

// Null when the player isn't in the list.
const tournament::Player* TournamentGameSession::GetPlayerData(int64_t playerId) const {
  for (const auto& player : tournament().players)
    if (player.player.id == playerId) return &player;
  return nullptr;
}

// The cast only takes back the const that GetPlayerData adds; the record itself isn't const here.
tournament::Player* TournamentGameSession::ownEntry() { return const_cast<Player*>(GetPlayerData(me().id)); }

// Real-time events replace the records of that list.
TournamentGameCellData* TournamentGameSession::listed() const {
  auto found = std::ranges::find(me().tournaments, tournament().id, &TournamentGameCellData::id);
  return found == me().tournaments.end() ? nullptr : &*found;
}

void TournamentGameSession::SetStatus(std::string_view status) {
  tournament().status = status;
  if (auto* cell = listed()) cell->status = status;
}

void TournamentGameSession::SetTournamentGaveUp() {
  tournament().my_gave_up = true;
  if (auto* cell = listed()) cell->my_gave_up = true;
}

void TournamentGameSession::SetPlayerGaveUp() {
  if (auto* own = ownEntry()) own->gave_up = true;
}

void TournamentGameSession::SetUserGameResult(bool played) {
  // Set even when there is no entry or no game to copy from, since isOver depends on it.
  tournament().my_turn_played = played;
  auto* own = ownEntry();
  if (!own || !gameModel) return;
  own->score = gameModel->CorrectAnswersCount();
  own->turn_played = played;
  own->total_answer_time = gameModel->TotalAnswerTime();
}

}  // namespace velmora
