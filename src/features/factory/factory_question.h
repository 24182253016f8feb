#pragma once
#include <optional>
#include <string>
#include <vector>

#include "model/games/abstract_question.h"
#include "model/request.h"

namespace velmora {

enum class QuestionVerdict { Ignored = 0, Rejected = 1, Accepted = 2 };

// A question that another player has written, to be reviewed, and all that the game asks the server about
// questions by players. Its first choice is the right one.
class FactoryQuestion : public AbstractQuestion {
 public:
  using AbstractQuestion::AbstractQuestion;

  // While EditedQuestionHolder has a question it takes that one's place.
  static void SubmitQuestion(int category, const std::string& question,
                             const std::vector<std::string>& choices, Reply onSuccess, Reply onFailure);
  // One to review, as "question"; category 0 is any.
  static void FetchQuestion(int categoryId, Reply onSuccess, Reply onFailure);
  // `choice` is what the reviewer took for right, from 1; `reason` a place in the catalogue of reasons.
  static void ReviewQuestion(const FactoryQuestion& question, int choice, QuestionVerdict verdict,
                             std::optional<int> reason, Reply onSuccess, Reply onFailure);
  // The player's own: "in_progress", "rejected" and "accepted".
  static void GetUserQuestions(Reply onSuccess, Reply onFailure);
};

}  // namespace velmora
