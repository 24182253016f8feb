#pragma once
#include <string>

#include "config/app_constants.h"
#include "engine/controls/button.h"
#include "engine/describe.h"
#include "engine/image.h"
#include "engine/label.h"

namespace velmora {

template <>
inline constexpr std::string_view enumNames<HintType>[] = {"none", "freezeTime", "removeTwoWrong",
                                                           "answerTwice", "popularAnswers"};

// One answer of a question, as a button. It shows what its screen decides: right or wrong, how many chose it,
// or that a hint has taken it away.
class Choice : public Component {
 public:
  Ref<Button> button;
  Ref<Image> buttonWhiteImage;  // the face, on the ground that is the node's own picture
  Ref<Label> text;
  Ref<Node> popularAnswerRect, popularAnswerParentRect;  // a bar, and how far it can reach
  Ref<Label> popularAnswerPercentTxt;
  Ref<Node> explosion;

  // `id`: its place in the question, from 0.
  void Setup(int id, const std::string& answer, Callback<int> onClick);
  void OnClick() { onClick_(id_); }
  void SetInteractable(bool interactable) { button->setInteractable(interactable); }
  void SetTextColor(Color color) { text->setColor(color); }
  void ChangeChoiceColor(Color color);
  void ShowAnswerPercentage(int percent);
  void Explode();
  void ReloadView();  // whole again; the colour stays

  void created() override;
  static void describe(Describe& t);

 private:
  Image& ground() const { return node().need<Image>(); }

  int id_ = 0;
  Callback<int> onClick_;
};

// The button of a hint, with its price.
class GameplayHint : public Component {
 public:
  HintType type = HintType::none;
  Ref<Label> cost;
  Ref<Button> button;
  Ref<Node> usableGround;
  Ref<FadeGroup> content;

  void Setup(Callback<HintType> onClick, int price);
  void OnClick() { onClick_(type); }
  void SetHintInteractable(bool interactable);

  void created() override;
  static void describe(Describe& t);

 private:
  Callback<HintType> onClick_;
};

}  // namespace velmora
