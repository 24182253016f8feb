#pragma once
#include "engine/controls/button.h"
#include "engine/controls/toggle.h"

namespace velmora {

// The rules of the question factory, over its first page. Whoever doesn't accept them leaves it.
class QuestionFactoryRulesPopupController : public Component {
 public:
  Ref<Toggle> agreeToggle;
  Ref<Button> confirmButton;
  Ref<Node> popupBox;

  static bool NeedsRulesAgreement();
  void OpenPopup(Action onAgreed);
  void ToggleOnValueChanged(bool on) { confirmButton->setInteractable(on); }
  void ConfirmButtonOnClick();
  void ClosePopup();

  void created() override;
  static void describe(Describe& t);

 private:
  float slideDuration_ = 0.2f;
  bool closing_ = false;
  Action onAgreed_;
};

}  // namespace velmora
