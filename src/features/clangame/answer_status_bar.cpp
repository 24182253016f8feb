/*
 * Fills its node with copies of one bubble template and recolours them singly as results arrive.
 * SetBubblesCount has to run before SetAnswerStatus, which reaches only the bubbles made there,
 * and running it again starts over with fresh ones.
 */
#include "features/clangame/answer_status_bar.h"

#include "engine/describe.h"
#include "ui/hierarchy_utils.h"

namespace velmora {

static const Registered<ClanGamePlayAnswerStatusBar> type("ClanGamePlayAnswerStatusBar");

void ClanGamePlayAnswerStatusBar::SetBubblesCount(size_t count) {
  HierarchyUtils::DestroyChildren(node());
  bubbles_.clear();
  for (size_t i = 0; i < count; ++i) {
    auto& bubble = HierarchyUtils::Duplicate(*answerStatusBubble, node()).need<Image>();
    bubble.setColor(answerStatusOriginColor);
    bubbles_.emplace_back(&bubble);
  }
}

void ClanGamePlayAnswerStatusBar::SetAnswerStatus(size_t bubble, AnswerStatus status) {
  // An index beyond the row is ignored: with 5 bubbles, index 5 does nothing.
  if (bubble >= bubbles_.size()) return;
  bubbles_[bubble]->setColor(status == AnswerStatus::correctAnswer ? correctAnswerColor : wrongAnswerColor);
}

void ClanGamePlayAnswerStatusBar::describe(Describe& t) {
  using B = ClanGamePlayAnswerStatusBar;
  t.members<&B::answerStatusBubble, &B::answerStatusOriginColor, &B::correctAnswerColor,
            &B::wrongAnswerColor>();
}

}  // namespace velmora
