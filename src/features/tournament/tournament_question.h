#pragma once
#include <string>
#include <vector>

#include "config/app_constants.h"
#include "core/json.h"

// The questions of a tournament, and a game made of them.
namespace velmora::tournament {

enum class TournamentQuestionStatus : int { WRONG = -1, NOT_CHOOSED = 0, TRUE = 1 };

// A question with the player's answer to it. The server and the file of a game call its members by the same
// names.
struct Question {
  bool is_super_encrypted = false;  // on the way here
  std::string question;
  std::vector<std::string> choices;
  int answer = 0;  // the right one, from 1
  std::string type;
  int category_id = 0;
  int reason_id = 0;
  std::string created_by;
  std::vector<int> answer_percentage;  // how many players took each choice
  std::string id_enc;

  // The player's part. While a game is played choices are counted from 0, and -1 means that the time ran out.
  int userAnswerIndex = 0;
  TournamentQuestionStatus status = TournamentQuestionStatus::NOT_CHOOSED;
  int time = 0;  // seconds
  HintType hint = HintType::none;
  int reasonId = -1;  // of a report
  int rate = 0;       // 1: liked, -1: disliked

  Question() = default;
  explicit Question(const Json& json);
  Json ToJson() const;
};

// A game as it stands, and as its file keeps it.
struct QuestionSet {
  static constexpr int kNoTime = -1;  // is not written

  std::vector<Question> questions;
  int currQuestionIndex = 0;  // the next one to be played
  int timeLeft = kNoTime;     // seconds, for all that are left
  int correctAnswersCount = 0;
  int usedCoins = 0;       // for hints
  bool needsSync = false;  // it is over, and the server hasn't taken it yet

  QuestionSet() = default;
  explicit QuestionSet(const Json& json);
  Json ToJson() const;
};

}  // namespace velmora::tournament
