/*
 * Lays out a copy of the template page per question in a row and lets the caller fill it, then
 * opens the slider at the first question. The counter is worked out anew from the visible page on
 * every update.
 */
#include "features/questions/question_preview_slider.h"

#include "core/localization.h"
#include "ui/hierarchy_utils.h"

namespace velmora {
namespace {

const Registered<QuestionPreviewPopupSlider> type("QuestionPreviewPopupSlider");

// As in a book, the first page lies at the right where one reads from there.
int placeOf(int question, int count) {
  // The mapping is its own inverse, so it also turns a page back into its question: from right to
  // left, 5 questions put question 0 at place 4, and place 4 gives 0 again.
  return Localization::IsLeftToRight() ? question : count - 1 - question;
}

}  // namespace

void QuestionPreviewPopupSlider::Setup(size_t count,
                                       const std::function<void(PreviewPopupView&, size_t)>& fill) {
  count_ = static_cast<int>(count);
  const float step = page->node().width() + static_cast<float>(sliderContainer->spacing);
  for (size_t i = 0; i < count; ++i) {
    auto& shown = HierarchyUtils::Duplicate(*page, *pages);
    shown.node().setX(step * static_cast<float>(placeOf(static_cast<int>(i), count_)));
    fill(shown, i);
  }
  sliderContainer->ShowPage(placeOf(0, count_));
}

void QuestionPreviewPopupSlider::update() {
  const int shown = placeOf(sliderContainer->Page(), count_) + 1;
  number->setText(std::to_string(shown) + "/" + std::to_string(count_));
}

void QuestionPreviewPopupSlider::describe(Describe& t) {
  using Q = QuestionPreviewPopupSlider;
  t.members<&Q::page, &Q::pages, &Q::sliderContainer, &Q::number>();
}

}  // namespace velmora
