#pragma once
#include <memory>

#include "features/tournament/tournament_game_file.h"
#include "model/request.h"
#include "model/tournament_response.h"

namespace velmora {

// The player's game in a tournament: its questions, one clock for all of them, and the hints. Whoever plays
// it saves each step, so that nothing is lost when the program ends. Main thread only.
class TournamentGameModel : public std::enable_shared_from_this<TournamentGameModel> {
 public:
  using Question = tournament::Question;
  using File = std::shared_ptr<tournament::TournamentGameFile>;

  TournamentGameModel(File file, tournament::QuestionSet game, const tournament::Tournament& tournament);

  int64_t TouranmentId() const { return tournamentId_; }
  const std::vector<Question>& questions() const { return game_.questions; }
  int TotalQuestionsCount() const { return static_cast<int>(game_.questions.size()); }
  int CurrQuestionIndex() const { return game_.currQuestionIndex; }
  bool HasNextQuestion() const { return CurrQuestionIndex() < TotalQuestionsCount(); }
  Question& CurrQuestion() { return GetQuestion(CurrQuestionIndex()); }
  Question& GetQuestion(int index) { return game_.questions.at(static_cast<size_t>(index)); }
  Question& LastQuestion() { return GetQuestion(CurrQuestionIndex() - 1); }  // the one before it
  void IncreaseCurrQuestionIndex() { ++game_.currQuestionIndex; }
  int CorrectAnswersCount() const { return game_.correctAnswersCount; }

  int TotalTimerTime() const { return totalTimerTime_; }  // seconds, for the whole game
  int TotalAnswerTime() const { return totalTimerTime_ - game_.timeLeft; }
  int TimeLeft() const { return game_.timeLeft; }

  int HintCost(HintType hint) const;
  int UsedCoins() const { return game_.usedCoins; }  // they are taken when the game is sent
  void UseHint(HintType hint);

  void SetQuestionShowTime();          // from here the clock counts
  void ChooseAnswer(int choiceIndex);  // from 0; -1: none in time

  // The game with that question as the next one. `needsSync`: it is over and still to be sent. `updateTime`:
  // the seconds since the question was shown, or since the last such save, are used up.
  void SaveDataToFile(int index, bool needsSync, bool updateTime);

  // With the player's choices counted from 1; 0 where there is none.
  std::vector<Question> QuestionsForReview() const;

  // Sends the game, which is over. It stays in its file as one that is still to be sent until the server has
  // taken it, and may be sent again: the server counts it once.
  void Submit(Reply onSuccess, Reply onFailure);

 private:
  Json BuildAnswers() const;
  void taken(const Json& data);

  File file_;
  tournament::QuestionSet game_;
  int64_t tournamentId_;
  int totalTimerTime_;
  int64_t questionShowTime_ = 0, lastTimeMark_ = 0;  // whole seconds
  int totalPlayedRoundsCount_;                       // players who were through when this one began
  int64_t timeFromStart_;                            // of the tournament
};

}  // namespace velmora
