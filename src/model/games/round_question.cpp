/*
 * Reads a question's time limit and answer percentages, clearing old percentages so that a second
 * reading replaces them.
 */
#include "model/games/round_question.h"

namespace velmora {

void RoundQuestion::ParseRoundFields(const Json& json) {
  time = json["time"].toInt(0);
  answerPercentages.clear();
  for (const auto& share : json["answer_percentage"].items()) answerPercentages.push_back(share.toInt(0));
}

}  // namespace velmora
