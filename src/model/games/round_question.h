#pragma once
#include <memory>

#include "model/games/abstract_question.h"
#include "model/games/answer.h"

namespace velmora {

// A question of a round, with what both sides chose.
class RoundQuestion : public AbstractQuestion {
 public:
  Answer myAnswer = notPlayed();
  std::optional<Answer> opponentAnswer;  // none while the server hasn't sent any
  std::vector<int> answerPercentages;    // how many players took each choice
  int time = 0;                          // seconds to answer it

  RoundQuestion() = default;
  explicit RoundQuestion(const Json& json) : AbstractQuestion(json) { ParseRoundFields(json); }
  void ParseRoundFields(const Json& json);
  void SetMyAnswer(const Json& json) { myAnswer = Answer(json); }
  void SetOpponentAnswer(const Json& json) { opponentAnswer = Answer(json); }

 private:
  static Answer notPlayed() {
    Answer answer;
    answer.choice = -1;
    return answer;
  }
};

namespace EditedQuestionHolder {
// The player's own question that is being rewritten, or none.
inline std::shared_ptr<RoundQuestion> EditedQuestion;
}  // namespace EditedQuestionHolder

}  // namespace velmora
