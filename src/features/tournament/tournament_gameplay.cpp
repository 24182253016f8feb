#include "features/tournament/tournament_gameplay.h"

#include <algorithm>

#include "config/ad_placement_ids.h"
#include "config/server_flags.h"
#include "engine/describe.h"
#include "features/freecoins/ads/ads_manager.h"
#include "ui/sound_manager.h"
#include "ui/waiting.h"

namespace velmora {

static const Registered<TournamentGameplayController> type("TournamentGameplayController");

void TournamentGameplayController::Setup(Callback<bool> onFinished, std::shared_ptr<TournamentGameModel> game,
                                         int highestScore) {
  game_ = std::move(game);
  onFinished_ = std::move(onFinished);
  navBar->Setup(game_->TotalQuestionsCount(), highestScore);
  ShowProgress();
  Begin("Tournament", game_->TouranmentId());
}

void TournamentGameplayController::ShowProgress() {
  navBar->SetPlayerScore(game_->CorrectAnswersCount());
  navBar->SetCurrentQuestion(std::min(game_->CurrQuestionIndex() + 1, game_->TotalQuestionsCount()));
}

void TournamentGameplayController::save(bool updateTime) {
  const int next = game_->CurrQuestionIndex() + (phase() == Phase::Asked);
  game_->SaveDataToFile(next, next == game_->TotalQuestionsCount(), updateTime);
}

// ---- A question

QuestionGameplay::Question TournamentGameplayController::NextQuestion() {
  game_->SetQuestionShowTime();
  save(false);
  ShowProgress();
  const auto& question = game_->CurrQuestion();
  return {.id = question.id_enc,
          .categoryId = question.category_id,
          .texts = {.question = question.question, .writer = question.created_by},
          .choices = question.choices,
          .answer = question.answer,
          .percentages = question.answer_percentage};
}

void TournamentGameplayController::StartClock() {
  auto& timer = *choicePanel->timer;
  timer.Show(static_cast<float>(game_->TimeLeft()), static_cast<float>(game_->TotalTimerTime()));
  timer.Start(0, {this, &TournamentGameplayController::timeIsUp});
}

// The clock of the game counts on while it is in the background, and so does the one on the screen.
void TournamentGameplayController::appPaused(bool) {
  if (phase() == Phase::Asked) save(true);
}

// A link may lead to another page, which stops the clock on the screen until the player is back. From there
// they may also go home, and come back to the saved game.
void TournamentGameplayController::disabled() { appPaused(true); }

void TournamentGameplayController::enabled() {
  if (phase() != Phase::Asked) return;
  save(true);
  StartClock();
}

// The clock of a whole game never stands still.
std::optional<int> TournamentGameplayController::HintCost(HintType hint) const {
  return hint == HintType::freezeTime ? std::nullopt : std::optional(game_->HintCost(hint));
}

void TournamentGameplayController::UseHint(HintType hint) {
  game_->UseHint(hint);
  save(true);
}

void TournamentGameplayController::TakeAnswer(int choice) {
  game_->ChooseAnswer(choice);
  ShowProgress();
  game_->IncreaseCurrQuestionIndex();
  save(true);
}

// That ends the game.
void TournamentGameplayController::timeIsUp(bool away) {
  if (!away) SoundManager::Instance().PlayAudioOnce("outOfTime");
  Judge(-1);
  End();
}

// ---- Between two questions

void TournamentGameplayController::TakeRating(int rate) {
  game_->LastQuestion().rate = rate;
  save(false);
}

void TournamentGameplayController::TakeReport(int reasonId) {
  game_->LastQuestion().reasonId = reasonId;
  save(false);
}

// ---- The end

void TournamentGameplayController::Submit() {
  const Waiting wait(*this);
  game_->Submit(wait.then([](TournamentGameplayController& screen) { screen.close({}); }),
                wait.then([](TournamentGameplayController& screen, const Json& why) { screen.close(why); }));
}

// When it could not be sent, the tournament's page offers to send it again. A refusal has a reason to tell.
void TournamentGameplayController::close(const Json& failure) {
  LeaveFor("TournamentRanking", [failure, done = onFinished_] {
    const bool taken = failure.isNull();
    done(taken);
    if (failure.has("status")) LinkPopup::Setup(failure);
    if (taken && ServerFlags::tournamentInterstitialMode == TournamentInterstitialMode::ACTIVE)
      AdsManager::Instance().ShowInterstitial(AdPlacementIds::TournamentInterstitialZone);
  });
}

void TournamentGameplayController::describe(Describe& t) {
  using T = TournamentGameplayController;
  QuestionGameplay::describe(t);
  t.members<&T::navBar>();
}

}  // namespace velmora
