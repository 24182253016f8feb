#include "features/tournament/tournament_gameplay.h"

#include <algorithm>
#include <random>

#include "config/ad_placement_ids.h"
#include "config/server_flags.h"
#include "core/clock.h"
#include "engine/describe.h"
#include "features/freecoins/ads/ads_manager.h"
#include "features/tournament/tournament_events.h"
#include "model/abstract_question.h"
#include "storage/category_table.h"
#include "ui/scene_navigator.h"
#include "ui/sound_manager.h"
#include "ui/theme_colors.h"
#include "ui/ui_animations.h"
#include "ui/waiting.h"

namespace velmora {
namespace {

const Registered<TournamentGameplayController> type("TournamentGameplayController");

constexpr float kResultTime = 1;        // the right answer is seen so long
constexpr float kFailedTryTime = 0.5f;  // and a wrong first one
constexpr float kTransition = 0.2f;

std::string categoryTitle(int id) {
  const auto category = CategoryTable().GetDataById(id);
  return category ? category->title : "";
}

}  // namespace

void TournamentGameplayController::Setup(Callback<bool> onFinished, std::shared_ptr<TournamentGameModel> game,
                                         int highestScore) {
  game_ = std::move(game);
  onFinished_ = std::move(onFinished);
  phase_ = Phase::Ready;
  navBar->Setup(game_->TotalQuestionsCount(), highestScore);
  ShowProgress();
  timeOverPanel->CurrentGameMode = "tournament";
  timeOverPanel->SetOnClick({this, &TournamentGameplayController::ShowQuestion});
  timeOverPanel->SetRatingCallback({this, &TournamentGameplayController::OnQuestionRated});
  timeOverPanel->SetActive(false);
  choicePanel->SetActive(false);
  invitation->setActive(true);
  questionCard->ShowQuestion(true, {this, &TournamentGameplayController::ShowQuestion});
  SoundManager::Instance().PlayGameMusic();
}

void TournamentGameplayController::ShowProgress() {
  navBar->SetPlayerScore(game_->CorrectAnswersCount());
  navBar->SetCurrentQuestion(std::min(game_->CurrQuestionIndex() + 1, game_->TotalQuestionsCount()));
}

// ---- A question

void TournamentGameplayController::ShowQuestion() {
  if (phase_ != Phase::Ready && phase_ != Phase::Answered) return;
  if (!game_->HasNextQuestion()) return Submit();
  phase_ = Phase::Moving;
  invitation->setActive(false);
  choicePanel->HideChoicePanel(0, {});
  timeOverPanel->FadeOut();
  questionCard->CompleteQuestionAnimation();
  questionCard->HideQuestionCard({this, &TournamentGameplayController::showQuestion});
}

// Whoever leaves the game from here on has had the question.
void TournamentGameplayController::showQuestion() {
  stopRoutines();  // whoever is quick leaves a choice that was still to go
  const Question& question = game_->CurrQuestion();
  phase_ = Phase::Asked;
  answerTwiceActive_ = false;
  game_->SetQuestionShowTime();
  save(false);
  ShowProgress();
  SoundManager::Instance().PlayAudioOnce("questionAppearing");
  questionCard->Setup({.question = question.question,
                       .writer = question.created_by,
                       .category = categoryTitle(question.category_id)});
  questionCard->ShowQuestion(false, {this, &TournamentGameplayController::ShowQuestion});
  choicePanel->Setup(question.choices, question.answer - 1,
                     {this, &TournamentGameplayController::OnChoiceSelected});
  choicePanel->SetupHints(game_->HintCosts(), {this, &TournamentGameplayController::UseHint},
                          game_->UsedCoins());
  choicePanel->ShowChoicePanel();
  startClock();
}

void TournamentGameplayController::startClock() {
  auto& timer = *choicePanel->timer;
  timer.Show(static_cast<float>(game_->TimeLeft()), static_cast<float>(game_->TotalTimerTime()));
  timer.Start(0, {this, &TournamentGameplayController::timeIsUp});
}

void TournamentGameplayController::save(bool updateTime) {
  const int next = game_->CurrQuestionIndex() + (phase_ == Phase::Asked);
  game_->SaveDataToFile(next, next == game_->TotalQuestionsCount(), updateTime);
}

// The clock of the game counts on while it is in the background, and so does the one on the screen.
void TournamentGameplayController::appPaused(bool) {
  if (phase_ == Phase::Asked) save(true);
}

// A link may lead to another page, which stops the clock on the screen until the player is back. From there
// they may also go home, and come back to the saved game.
void TournamentGameplayController::disabled() { appPaused(true); }

void TournamentGameplayController::enabled() {
  if (phase_ != Phase::Asked) return;
  save(true);
  startClock();
}

void TournamentGameplayController::UseHint(HintType hint) {
  if (phase_ != Phase::Asked || game_->CurrQuestion().hint != HintType::none) return;
  game_->UseHint(hint);
  save(true);
  answerTwiceActive_ = hint == HintType::answerTwice;
  choicePanel->ShowHint(hint, hint == HintType::removeTwoWrong ? twoWrongChoices() : std::vector<int>(),
                        game_->CurrQuestion().answer_percentage);
}

std::vector<int> TournamentGameplayController::twoWrongChoices() {
  auto wrong = choicePanel->FromAbove();
  std::erase(wrong, game_->CurrQuestion().answer - 1);
  std::ranges::shuffle(wrong, std::minstd_rand(static_cast<unsigned>(Clock::unixMilliseconds())));
  wrong.resize(std::min<size_t>(wrong.size(), 2));
  return wrong;
}

void TournamentGameplayController::OnChoiceSelected(int choice) {
  if (phase_ != Phase::Asked) return;
  const bool right = game_->ChooseAnswer(choice);
  ShowProgress();
  SoundManager::Instance().PlayAudioOnce(right ? "correctAnswer" : "wrongAnswer");
  choicePanel->SetHintsActive(false);
  choicePanel->ChangeColor(choice, right ? ThemeColors::GetGreen(1) : ThemeColors::GetRed(1));
  if (!right && std::exchange(answerTwiceActive_, false))
    return void(start(choicePanel->ExplodeChoice(choice, kFailedTryTime)));
  const int answer = game_->CurrQuestion().answer - 1;
  if (!right && answer >= 0 && static_cast<size_t>(answer) < choicePanel->choices.size())
    choicePanel->ChangeColor(answer, ThemeColors::GetGreen(1));
  choicePanel->SetChoicesInteractable(false);
  finishQuestion(Phase::Answered);
  choicePanel->HideChoicePanel(kResultTime, {this, &TournamentGameplayController::ShowTimeOverPanel});
}

// That ends the game.
void TournamentGameplayController::timeIsUp(bool away) {
  if (!away) SoundManager::Instance().PlayAudioOnce("outOfTime");
  game_->ChooseAnswer(-1);
  finishQuestion(Phase::Sent);
  Submit();
}

void TournamentGameplayController::finishQuestion(Phase next) {
  phase_ = next;
  const Question& question = game_->CurrQuestion();
  if (question.hint != HintType::none) TournamentEvents::HintUsed(*game_, question);
  game_->IncreaseCurrQuestionIndex();
  save(true);
}

// ---- Between two questions

void TournamentGameplayController::ShowTimeOverPanel() {
  if (phase_ != Phase::Answered) return;
  const Question& question = game_->LastQuestion();
  timeOverPanel->SetReasonPopupCallback({this, &TournamentGameplayController::SendReportReason},
                                        question.category_id);
  timeOverPanel->FadeIn(question.id_enc);
}

void TournamentGameplayController::OnQuestionRated(bool liked) {
  game_->LastQuestion().rate = liked ? 1 : -1;
  save(false);
}

void TournamentGameplayController::SendReportReason(int position) {
  if (phase_ != Phase::Answered) return;
  Question& question = game_->LastQuestion();
  question.reasonId = reportReasonAt(position);
  save(false);
  TournamentEvents::QuestionReported(question);
  ShowQuestion();
}

void TournamentGameplayController::ShareScreenshot() {
  if (phase_ != Phase::Answered) return;
  choicePanel->ShareScreenShot({&timeOverPanel->node(), &navBar->node()},
                               {this, [](TournamentGameplayController& screen) {
                                  TournamentEvents::QuestionShared(screen.game_->LastQuestion());
                                }});
}

// ---- The end

void TournamentGameplayController::Submit() {
  phase_ = Phase::Sent;
  const Waiting wait(*this);
  game_->Submit(wait.then([](TournamentGameplayController& screen) { screen.close(true); }),
                wait.then([](TournamentGameplayController& screen) { screen.close(false); }));
}

// When it could not be sent, the tournament's page offers to send it again. Nothing leads back while the
// screen itself is still coming.
void TournamentGameplayController::close(bool taken) {
  if (UiAnimations::IsStateTransitioning())
    return later(kTransition, {this, [taken](TournamentGameplayController& screen) { screen.close(taken); }});
  SoundManager::Instance().PlayMenuMusic();
  SceneNavigator::BackTo("TournamentRanking");
  onFinished_(taken);
  if (taken && ServerFlags::tournamentInterstitialMode == TournamentInterstitialMode::ACTIVE)
    AdsManager::Instance().ShowInterstitial(AdPlacementIds::TournamentInterstitialZone);
}

void TournamentGameplayController::describe(Describe& t) {
  using T = TournamentGameplayController;
  t.members<&T::questionCard, &T::choicePanel, &T::timeOverPanel, &T::navBar, &T::invitation>()
      .handlers<&T::ShareScreenshot>();
}

}  // namespace velmora
