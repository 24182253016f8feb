#pragma once
#include <memory>
#include <optional>
#include <vector>

#include "model/abstract_player.h"
#include "model/games/abstract_question.h"
#include "model/games/answer.h"
#include "storage/game_file.h"

namespace velmora {

class ClanGame;

// How far one side is with a round. The last two are only said of the signed-in player's own.
enum class ClanRoundStatus : int {
  FINISHED_PLAYED,
  FINISHED_NOT_STARTED,
  PLAYED,
  NOT_STARTED,
  PLAYING,
  HALF_DONE,     // can be continued
  SYNC_REQUIRED  // is over and still to be sent
};

class ClanQuestion : public AbstractQuestion {
 public:
  std::vector<int> answerPercentage;  // how many players took each choice
  int time = 0;                       // seconds to answer it
  HintType usedHintByUser = HintType::none;

  explicit ClanQuestion(const Json& json);  // as the server sends it, or as it was kept
  Json ToJson() const;
};

// One round of a game between clans: a member of each answers the same questions. The signed-in player's own
// is kept in a file from its start until the server has taken it, so that it goes on after the program has
// ended, or is sent when the server can be reached again. Main thread only.
//
//   const Waiting wait(*this);
//   round->StartRound(wait.then(&Page::OpenRoundPlay), wait.failed());  // also to go on with it
//   round->SubmitAnswers(game, wait.then(&Page::RefreshPage), wait.failed());
class ClanRoundModel : public std::enable_shared_from_this<ClanRoundModel> {
 public:
  static constexpr int PLAYING_CHOICE = -1;  // the first answer of somebody who is still playing

  int64_t id = 0;
  int number = 0;
  int categoryId = 0;
  std::vector<ClanQuestion> questions;                      // none until the server has sent them
  std::optional<AbstractPlayer> ourPlayer, opponentPlayer;  // none until somebody takes the round
  std::vector<Answer> myResults, opponentResults;
  bool isGameFinished = false;

  int currentQuestionNumber = 0;  // questions shown so far, with the one on screen
  bool isNeedSubmition = false;   // nothing is left but to send it
  int usedCoins = 0;              // for hints; the server takes them when the round is sent

  // Both throw JsonError when something is missing, having changed nothing.
  ClanRoundModel(const Json& round, bool isGameFinished);
  void ParseRound(const Json& round);

  // What is heard of a round while its game is on screen: somebody has taken it, or has played it. It never
  // overwrites what the signed-in player does, nor answers by the news that they were to come.
  void TakeOurPlayer(const Json& player);
  void TakeOpponentPlayer(const Json& player);
  void TakePlayedRound(const Json& round);

  ClanRoundStatus GetOurStatus() const;
  ClanRoundStatus GetOpponentStatus() const;
  bool IsOurPlayerLocal() const;
  bool HasOurPlayerAnswered() const;
  bool HasOpponentAnswered() const;
  int CountMyCorrectAnswers() const;
  int CountOpponentCorrectAnswers() const;
  float GetMyCorrectRate() const;  // 0 to 1
  float GetOpponentCorrectRate() const;

  // Takes the round, or goes on with it.
  void StartRound(Action onSuccess, Reply onFailure);
  // Fetches the questions when they aren't there.
  void GetQuestionsForReview(Action onSuccess, Reply onFailure);
  // Sends the round, which is over. It may be sent again: the server counts it once.
  void SubmitAnswers(std::shared_ptr<ClanGame> game, Reply onSuccess, Reply onFailure);

  // Playing it. Each step is kept at once, and whoever leaves has had the question on screen.
  bool HasNextQuestion() const { return currentQuestionNumber < static_cast<int>(questions.size()); }
  void AdvanceQuestion();
  ClanQuestion& GetCurrentQuestion() { return questions.at(shown()); }  // the one on screen
  Answer& GetLastAnswer() { return myResults.at(shown()); }             // to it
  void RecordAnswer(int choiceIndex);                                   // from 0; -1: none in time
  int HintCost(HintType hint) const;
  void UseHint(HintType hint);
  void SaveCopy();

  // Puts what this device has kept of the player's part in place of what the server knows of it.
  void LoadCopy();
  bool HasSavedCopy() const { return hasSavedCopy_; }
  std::string CopyName() const;  // of its file, which doesn't tell what it holds

 private:
  size_t shown() const { return static_cast<size_t>(currentQuestionNumber) - 1; }
  GameFile& file();
  void deleteCopy();
  void restore(const Json& copy);
  void takeOpponentSide(const Json& round);
  void started(const Json& round);
  void countTicket() const;
  void LogPlayRound() const;
  void taken(const Json& data, ClanGame& game);
  void completeAnswers();
  Json BuildAnswersJson() const;

  std::unique_ptr<GameFile> file_;
  bool hasSavedCopy_ = false;
};

}  // namespace velmora
