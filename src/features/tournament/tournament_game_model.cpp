/*
 * Holds the state of a running game, measures its time, and saves and sends it. For each question
 * SetQuestionShowTime() has to come before ChooseAnswer() and before a save that updates the time,
 * since both measure from its marks. Submit() leaves the game marked as unsent until the reply
 * arrives, and taken() then clears the mark and updates the player.
 */
#include "features/tournament/tournament_game_model.h"

#include <algorithm>

#include "config/server_paths.h"
#include "core/cipher/payload_cipher.h"
#include "core/clock.h"
#include "core/utils.h"
#include "features/tournament/tournament_events.h"
#include "model/games/hint_cost.h"
#include "model/local_player.h"

namespace velmora {

using tournament::TournamentQuestionStatus;

namespace {

// Whoever sets the device's clock gains and loses nothing.
int64_t now() { return Clock::millisecondsSinceBoot() / 1000; }

}  // namespace

// The number of players who are through and the tournament's age are taken now, because the
// analytics sent at the end describe the moment the game began.
TournamentGameModel::TournamentGameModel(File file, tournament::QuestionSet game,
                                         const tournament::Tournament& tournament)
    : file_(std::move(file)),
      game_(std::move(game)),
      tournamentId_(tournament.id),
      totalTimerTime_(tournament.time),
      totalPlayedRoundsCount_(
          static_cast<int>(std::ranges::count_if(tournament.players, &tournament::Player::turn_played))),
      timeFromStart_(Utils::SecondsSince(tournament.created_at)) {}

// ---- Hints

int TournamentGameModel::HintCost(HintType hint) const {
  return hintCost(hint, questions(), &Question::hint);
}

// The cost is worked out before the hint is noted on the question, since it depends on the hints
// already used.
void TournamentGameModel::UseHint(HintType hint) {
  game_.usedCoins += HintCost(hint);
  CurrQuestion().hint = hint;
}

// ---- Answers and time

void TournamentGameModel::SetQuestionShowTime() { questionShowTime_ = lastTimeMark_ = now(); }

void TournamentGameModel::ChooseAnswer(int choiceIndex) {
  Question& question = CurrQuestion();
  // Choices count from 0 and answers from 1: choice 2 is right when the answer is 3. Call this
  // once for each question, as every right call raises the score.
  const bool right = choiceIndex >= 0 && choiceIndex + 1 == question.answer;
  question.status = right             ? TournamentQuestionStatus::TRUE
                    : choiceIndex < 0 ? TournamentQuestionStatus::NOT_CHOOSED
                                      : TournamentQuestionStatus::WRONG;
  question.userAnswerIndex = choiceIndex;
  question.time = static_cast<int>(now() - questionShowTime_);
  if (right) ++game_.correctAnswersCount;
}

void TournamentGameModel::SaveDataToFile(int index, bool needsSync, bool updateTime) {
  if (updateTime) {
    // With 100 seconds left, a mark at 10 and the clock at 17, 93 remain. The mark then moves to
    // 17, so the next save doesn't take the same seconds again.
    game_.timeLeft = std::max(0, game_.timeLeft - static_cast<int>(now() - lastTimeMark_));
    lastTimeMark_ = now();
  }
  // Index and mark are changed in a copy, so saving the next question as the current one doesn't
  // move the running game.
  auto saved = game_;
  saved.currQuestionIndex = index;
  saved.needsSync = needsSync;
  file_->Save(saved);
}

std::vector<tournament::Question> TournamentGameModel::QuestionsForReview() const {
  auto review = questions();
  // Choice 0 becomes 1, and 0 is left to mean that nothing was chosen.
  for (auto& question : review)
    question.userAnswerIndex =
        question.status == TournamentQuestionStatus::NOT_CHOOSED ? 0 : question.userAnswerIndex + 1;
  return review;
}

// ---- The end

void TournamentGameModel::Submit(Reply onSuccess, Reply onFailure) {
  // Saved as unsent before the request goes out, so the game can be sent later if the program ends
  // first. The callback holds the model, which therefore must be owned by a shared_ptr.
  SaveDataToFile(CurrQuestionIndex(), true, false);
  request(ServerPaths::tournamentSubmit,
          {{"my_user_id", LocalPlayer::GetInstance().id},
           {"tournament_id", tournamentId_},
           {"total_time", TotalAnswerTime()},
           {"answers", BuildAnswers().dump()}},
          "TournamentGameSubmit", std::move(onSuccess), std::move(onFailure),
          [self = shared_from_this()](const Json& reply) { self->taken(reply["data"]); });
}

Json TournamentGameModel::BuildAnswers() const {
  Json answers = Json::array();
  for (const auto& question : questions()) {
    const std::string hint =
        question.hint == HintType::none ? "-1" : std::to_string(static_cast<int>(question.hint));
    // The hint is transformed with the question's own id, so it can be read only together with
    // that id. Numbers and answers count from 1, and an answer of 0 stands for choice -1.
    auto answer = Json::object({{"status", static_cast<int>(question.status)},
                                {"question_number", static_cast<int>(answers.size()) + 1},
                                {"time", question.time},
                                {"question_id", question.id_enc},
                                {"answer", question.userAnswerIndex + 1},
                                {"rate", question.rate},
                                {"hint", PayloadCipher::GetInstance().XorTransform(hint, question.id_enc)}});
    if (question.reasonId >= 0) answer.set("reason_id", question.reasonId);
    answers.add(std::move(answer));
  }
  return answers;
}

void TournamentGameModel::taken(const Json& data) {
  SaveDataToFile(CurrQuestionIndex(), false, false);
  auto& me = LocalPlayer::GetInstance();
  // Fields that the reply leaves empty don't touch the player's values, and one that isn't a
  // number falls back to the present value.
  if (!data["new_coin"].empty()) me.coin->SetAmount(data["new_coin"].toInt(me.coin->amount));
  if (!data["max_xp"].empty()) me.maxXp = data["max_xp"].toInt(me.maxXp);
  if (!data["current_xp"].empty()) me.SetCurrentXp(data["current_xp"].toInt(me.currentXp));
  TournamentEvents::Submitted(*this, totalPlayedRoundsCount_, timeFromStart_);
}

}  // namespace velmora
