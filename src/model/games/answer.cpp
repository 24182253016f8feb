/*
 * Reads an answer from JSON, taking the status by name or number; a missing question id or number
 * leaves the present one in place.
 */
#include "model/games/answer.h"

#include "model/enum_value.h"

namespace velmora {

void Answer::ParseAnswer(const Json& json) {
  constexpr std::pair<std::string_view, AnswerStatus> kNames[] = {
      {"correctAnswer", AnswerStatus::correctAnswer},
      {"wrongAnswer", AnswerStatus::wrongAnswer},
      {"unanswered", AnswerStatus::unanswered}};
  status = enumValue(json["status"], kNames);
  choice = json["answer"].toInt();
  questionId = json["question_id"].toInt64(questionId);
  questionNumber = json["question_number"].toInt(questionNumber);
}

}  // namespace velmora
