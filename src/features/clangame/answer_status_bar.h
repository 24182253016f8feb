#pragma once
#include <vector>

#include "engine/image.h"
#include "model/games/answer.h"

namespace velmora {

// A bubble for each question of a round, in the colour of its result.
class ClanGamePlayAnswerStatusBar : public Component {
 public:
  Ref<Node> answerStatusBubble;  // template
  Color answerStatusOriginColor, correctAnswerColor, wrongAnswerColor;

  void SetBubblesCount(size_t count);
  void SetAnswerStatus(size_t bubble, AnswerStatus status);

  static void describe(Describe& t);

 private:
  std::vector<Ref<Image>> bubbles_;
};

}  // namespace velmora
