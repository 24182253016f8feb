#pragma once
#include <string>

#include "engine/image.h"
#include "engine/label.h"
#include "engine/node.h"

namespace velmora {

// The moment after a question: the player may rate, share and report it, and goes on when ready. What that
// means is up to the screen that shows the panel.
class TimeOver : public Component {
 public:
  Ref<Node> likeButton, dislikeButton;
  Ref<Label> rateText, thanksForRatingText;
  Ref<Image> shareButton;

  std::string CurrentGameMode, QuestionId;  // for the reports on ratings

  void Setup();  // for a new question
  void SetActive(bool active) { node().setActive(active); }
  void FadeIn(const std::string& questionId);  // for that question
  void FadeOut();
  void SetOnClick(Action onContinue) { onContinue_ = std::move(onContinue); }
  void SetRatingCallback(Callback<bool> onRate) { onRate_ = std::move(onRate); }
  // Gets the reason that the player has confirmed, by its place in the catalogue.
  void SetReasonPopupCallback(Callback<int> onReason, int categoryId);

  void Rate(bool like);
  void Like() { Rate(true); }
  void Dislike() { Rate(false); }
  void OnClick() { onContinue_(); }
  void ShowReasonPopup();

  static void describe(Describe& t);

 private:
  Action onContinue_;
  Callback<bool> onRate_;
  Callback<int> onReason_;
  int categoryId_ = 0;
};

}  // namespace velmora
