/*
 * Plays the player's round question by question on top of QuestionGameplay, whose overrides here
 * read and write the round model. Setup has to come first, since those overrides use round and
 * game without a check. Each answer is recorded in the model, and the score and the status bar are
 * then redrawn from it, so the screen keeps no results of its own. When the questions are over the
 * answers are sent, and success and failure both leave through close.
 */
#include "features/clangame/clan_game_play.h"

#include "analytics/analytics_manager.h"
#include "config/local_prefs.h"
#include "core/clock.h"
#include "engine/describe.h"
#include "model/games/game_analytics.h"
#include "model/local_player.h"
#include "ui/sound_manager.h"
#include "ui/waiting.h"

namespace velmora {

static const Registered<ClanGamePlayController> type("ClanGamePlayController");

void ClanGamePlayController::Setup(std::shared_ptr<ClanRoundModel> played, std::shared_ptr<ClanGame> ofGame,
                                   Action onDone) {
  // The models are stored before Begin, so that an override it reaches finds them. ShowProgress
  // comes last, as a round that was resumed needs its bubbles to exist before they take their
  // colours.
  round = std::move(played);
  game = std::move(ofGame);
  onDone_ = std::move(onDone);
  Begin("Clan", game->gameId);
  ownClanText->setText(game->myClan.title);
  opponentClanText->setText(game->opponent.title);
  opponentScoreText->setText(std::to_string(game->opponentClanScore));
  clanGamePlayAnswerStatusBar->SetBubblesCount(round->questions.size());
  ShowProgress();
}

// The clan's score has the round only when it is sent. A question that was left open counts as a wrong one.
void ClanGamePlayController::ShowProgress() {
  ownScoreText->setText(std::to_string(game->myClanScore + round->CountMyCorrectAnswers()));
  // The bool subtracts the question that is still open. A currentQuestionNumber of 3 gives 2 while
  // the phase is Asked, so bubbles 0 and 1 are coloured; in another phase it gives 3.
  const int judged = round->currentQuestionNumber - (phase() == Phase::Asked);
  for (int i = 0; i < judged; ++i)
    clanGamePlayAnswerStatusBar->SetAnswerStatus(i, round->myResults[static_cast<size_t>(i)].status);
}

// ---- A question

QuestionGameplay::Question ClanGamePlayController::NextQuestion() {
  // The model moves on first, because GetCurrentQuestion then has to return the new question.
  round->AdvanceQuestion();
  const ClanQuestion& question = round->GetCurrentQuestion();
  return {.id = std::to_string(question.id),
          .categoryId = question.categoryId,
          .texts = {.question = question.question,
                    .writer = question.createdBy,
                    .picture = question.image ? question.image->imageUrl : ""},
          .choices = question.answers,
          .answer = question.correctAnswer,
          .percentages = question.answerPercentage};
}

void ClanGamePlayController::StartClock() {
  const auto time = static_cast<float>(round->GetCurrentQuestion().time);
  auto& timer = *choicePanel->timer;
  timer.Show(time, time);
  timer.Start(0, {this, &ClanGamePlayController::timeIsUp});
}

// A link may lead to another page. The time goes on there, though the clock on the screen stands.
void ClanGamePlayController::disabled() { leftAt_ = Clock::millisecondsSinceBoot(); }

void ClanGamePlayController::enabled() {
  // Before Setup there is no round, and outside Asked no clock is running that could go on.
  if (!round || phase() != Phase::Asked) return;
  // The difference is taken in whole milliseconds and only then cast: a float has too few digits
  // for a long time since boot. An absence of 4500 ms becomes 4.5.
  const auto away = static_cast<float>(Clock::millisecondsSinceBoot() - leftAt_) / 1000;
  choicePanel->timer->GoOn(away, {this, &ClanGamePlayController::timeIsUp});
}

// Time that ran out on another page is judged without the sound. The -1 stands for no choice.
void ClanGamePlayController::timeIsUp(bool away) {
  if (!away) SoundManager::Instance().PlayAudioOnce("outOfTime");
  Judge(-1);
}

void ClanGamePlayController::TakeAnswer(int choice) {
  const auto& timer = *choicePanel->timer;
  // Without a choice the time had run out, and the clock keeps its colour.
  if (choice >= 0) timer.timerFill->setColor(timer.timerPausedColor);
  // The answer is recorded first, since both the progress and the analytics read it from the
  // round.
  round->RecordAnswer(choice);
  ShowProgress();
  LogSubmitAnswer();
}

// Reports all results so far, not just the latest. Statuses and ids keep the same order: three
// answers with the statuses 1, 0 and 1 give "101". The rate is taken over the whole round, so 2
// right after 3 of 5 questions is passed as 2 and 5.
void ClanGamePlayController::LogSubmitAnswer() const {
  std::string statuses;
  Json ids = Json::array();
  for (const auto& answer : round->myResults) {
    statuses += std::to_string(static_cast<int>(answer.status));
    ids.add(answer.questionId);
  }
  AnalyticsManager::LogParamedEvent(
      "Clan Submit Answer",
      {{"GameID", game->gameId},
       {"PlayerID", LocalPlayer::GetInstance().id},
       {"opponentID", game->opponent.id},
       {"Category", round->categoryId},
       {"Round", game->rounds.size()},
       {"AnswerStatus", statuses},
       {"answer rate", GameAnalytics::share(round->CountMyCorrectAnswers(), round->questions.size())},
       {"QuestionIDs", ids.dump()}});
}

// ---- Between two questions

void ClanGamePlayController::TakeRating(int rate) {
  // A rating belongs to the question just answered, so an answer must have been recorded. The copy
  // is saved anew because the answer has changed since.
  round->GetLastAnswer().rate = rate;
  round->SaveCopy();
}

void ClanGamePlayController::TakeReport(int reasonId) {
  round->GetLastAnswer().reasonId = reasonId;
  round->SaveCopy();
}

// ---- The end

void ClanGamePlayController::Submit() {
  LocalPrefs::IncrementPopupCounters();
  const Waiting wait(*this);
  // Success hands close an empty Json, which it takes for no failure.
  round->SubmitAnswers(game, wait.then([](ClanGamePlayController& screen) { screen.close({}); }),
                       wait.then(&ClanGamePlayController::close));
}

// When it could not be sent, the game's page offers to send it again.
void ClanGamePlayController::close(const Json& failure) {
  // The callback and the failure are copied into the lambda, which then needs nothing of this
  // screen once it has been left. The page hears that the round is done before a message appears.
  LeaveFor("ClanGamePage", [done = onDone_, failure] {
    done();
    if (!failure.isNull()) LinkPopup::Setup(failure);
  });
}

void ClanGamePlayController::describe(Describe& t) {
  using C = ClanGamePlayController;
  QuestionGameplay::describe(t);
  t.members<&C::clanGamePlayAnswerStatusBar, &C::ownScoreText, &C::opponentScoreText, &C::ownClanText,
            &C::opponentClanText>();
}

}  // namespace velmora
