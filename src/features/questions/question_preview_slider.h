#pragma once
#include <functional>

#include "features/questions/question_preview.h"
#include "ui/widgets/object_slider.h"

namespace velmora {

// The questions of a game that is over, a page for each, to flip through. Whatever closes one of them closes
// all. The template "question_slider" holds it.
//
//   if (auto* slider = SceneNavigator::OpenClonedPopup<QuestionPreviewPopupSlider>(questionSlider, nullptr))
//     slider->Setup(questions.size(), [&](PreviewPopupView& page, size_t i) {
//       page.Setup(questions[i], nullptr, &answers[i], nullptr, me, 1);
//     });
class QuestionPreviewPopupSlider : public Component {
 public:
  Ref<PreviewPopupView> page;  // template
  Ref<Node> pages;             // the row
  Ref<ObjectSlider> sliderContainer;
  Ref<Label> number;  // which of them is seen

  void Setup(size_t count, const std::function<void(PreviewPopupView&, size_t)>& fill);

  void update() override;
  static void describe(Describe& t);

 private:
  int count_ = 0;
};

}  // namespace velmora
