#pragma once
#include "core/json.h"
#include "engine/controls/input_field.h"
#include "engine/label.h"

namespace velmora {

// Where players say who has brought them, by that friend's invitation code. Both get coins for it, once.
class ReferralPage : public Component {
 public:
  Ref<Label> rewardAmount;
  Ref<InputField> codeInputField;
  bool firstTimeRefer = false;  // offered to a new guest, which is reported

  static void Open(Ref<Node> parent);

  void Setup();
  void SubmitCode();
  void CloseButtonFunction();

  static void describe(Describe& t);

 protected:
  void LogFirstTime(const std::string& event, const std::string& result = "",
                    const std::string& failReason = "") const;

 private:
  void SubmitSuccsessCallback(const Json& reply, int oldCoinAmount);
  void SubmitFailureCallback(const Json& reply);
};

// The same as a popup, with which the main screen greets a new guest.
class ReferralPopup : public ReferralPage {
 public:
  static void Open(Action onClosed);
};

}  // namespace velmora
