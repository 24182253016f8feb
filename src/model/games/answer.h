#pragma once
#include <cstdint>

#include "config/app_constants.h"
#include "core/json.h"

namespace velmora {

enum class AnswerStatus : int { wrongAnswer = -1, unanswered = 0, correctAnswer = 1 };

// What a player chose for one question.
class Answer {
 public:
  int64_t questionId = 0;
  int questionNumber = 0;  // in its round, from 1
  int choice = 0;          // from 1; 0: none in time; -1: not played yet
  int time = 0;
  AnswerStatus status = AnswerStatus::unanswered;
  HintType hint = HintType::none;
  int rate = 0;  // the player's opinion of the question
  int reasonId = 0;

  Answer() = default;
  explicit Answer(const Json& json) { ParseAnswer(json); }
  void ParseAnswer(const Json& json);  // throws JsonError without a status or a choice
  bool isPlayed() const { return choice != -1; }
};

}  // namespace velmora
