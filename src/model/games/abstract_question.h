#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/action.h"
#include "model/games/question_image.h"

namespace velmora {

// The id of the report reason at that place of the catalogue; 0 when there is none.
int reportReasonAt(int position);

// A question with its choices.
class AbstractQuestion {
 public:
  int64_t id = 0;
  std::string question;
  std::optional<QuestionImage> image;
  std::vector<std::string> answers;
  int categoryId = 0;
  int correctAnswer = 0;  // from 1
  std::string createdBy;
  std::string type;   // "text" for one without a picture
  int reasonId = -1;  // why the player has reported it; -1: not reported

  AbstractQuestion() = default;
  explicit AbstractQuestion(const Json& json) { ParseQuestion(json); }
  virtual ~AbstractQuestion() = default;

  void ParseQuestion(const Json& json);  // throws JsonError when id, choices, answer or category are missing
  bool IsCorrectAnswer(int choice) const { return choice == correctAnswer; }

  // Tells the server what is wrong with this question, or with the one of the given id. `position` is the
  // reason's place in the catalogue; the caller gets its id.
  void ReportQuestion(int position, const std::string& questionId, Callback<const Json&, int> onSuccess,
                      Callback<const Json&> onFailure) const;
};

}  // namespace velmora
