#pragma once
#include <string>

#include "engine/controls/button.h"
#include "engine/image.h"
#include "engine/label.h"
#include "engine/node.h"

namespace velmora {

class AbstractQuestion;

// What a card tells; it has no place for what is empty.
struct QuestionTexts {
  std::string question, writer, category;
  std::string picture;  // its address
};

// A question as players read it: the text, its picture, who wrote it and its category. Without its face the
// card shows its back, which tells nothing yet.
class QuestionCard : public Component {
 public:
  Ref<Image> forground;  // the face; the texts lie on it
  Ref<Label> questionText, writer, category;
  Ref<Node> writerHolder, categoryHolder;
  Ref<Image> questionTextHolder;  // a ground for the text below a picture
  Ref<Image> questionImage;
  Ref<Button> questionCardButton;

  void Setup(const QuestionTexts& texts);
  void Setup(const AbstractQuestion& question, const std::string& categoryTitle);
  void ShowFace(bool shown) { forground->node().setActive(shown); }

  // For screens on which cards come and go in the common way.
  void ShowQuestion(bool withoutForeground, Action onClick);
  void HideQuestionCard(Action onComplete);
  void CompleteQuestionAnimation();

  void SetOnClick(Action onClick) { onClick_ = std::move(onClick); }
  void QuestionCardOnClick() { onClick_(); }

  static void describe(Describe& t);

 private:
  void showPicture(const std::string& url);
  void placeText(bool belowPicture);

  Action onClick_;
};

}  // namespace velmora
