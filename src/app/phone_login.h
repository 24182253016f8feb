#pragma once
#include "app/login_controller.h"
#include "engine/controls/button.h"
#include "engine/controls/input_field.h"

namespace velmora {

// One page for two things: signing in by a code that is sent to the player's phone, and a new password by
// e-mail. While a code is on its way there is no way back from the page.
class RecoveryAndLoginByPhoneController : public Component {
 public:
  Ref<Label> sceneTitleText, submitOrSendCodeText, resendOTPTimerText;
  Ref<InputField> phoneNumberInput, OTPInput, emailOrUsernameInput;
  Ref<Button> submitOrSendCodeButton, changePhoneNumberButton, resendOTPButton, backButton;
  Ref<Node> verifiedTick;
  Ref<Label> versionText;
  Ref<LoginController> loginController;

  void Setup(bool phoneMode);  // each time that the page is opened; otherwise it recovers the password
  void OnSendOTPButtonClick();
  void OnChangePhoneButtonClick();
  void OnPhoneInputFieldValueChanged();

  static void describe(Describe& t);

 private:
  void SetMode(bool phoneMode);
  void refuse(const std::string& message);
  void lockBack(bool locked);

  void OnRequestFailure(const Json& reply);
  void ShowCodeStep();
  void ResetPhoneStep();
  Routine RunResendCountdown(int seconds);
  void LoginWithOtp();

  void SubmitRecovery();

  Routine countdown_;
};

}  // namespace velmora
