#pragma once
#include <string>
#include <vector>

#include "core/json.h"
#include "engine/controls/button.h"
#include "engine/controls/input_field.h"
#include "engine/label.h"

namespace velmora {

// The popup in which a guest chooses a name and a password, and so keeps the account on other devices too.
// Its second part confirms a phone number by a code.
class FastRegisterController : public Component {
 public:
  // `onClose` runs when the popup closes after a registration.
  static void Open(Action onClose = {});

  Ref<InputField> usernameInput, passwordInput, passwordConfirmationInput, emailInput;
  Ref<Button> submitBtn;

  Ref<InputField> phoneNumberInput, verificationCodeInput;
  Ref<Node> phoneNumberVerifiedIcon, phoneNumberVerificationPanel, phoneNumberSuccessfulSubmitPanel;
  Ref<Label> verificationTimer, verificationCodePlaceholderText, wrongVerificationCodeText,
      phoneNumberSuccessfulText;
  Ref<Button> submitPhoneNumberBtn;  // with two labels: to send the number, to change it
  Ref<Button> resendVerificationCodeBtn;

  void OpenPopup(Action onClose);
  void ClosePopup();

  void CheckInputStrings();  // on every edit
  void SubmitFastRegister();
  void SubmitPhoneNumber();
  void ResendVerificationCode();
  void SubmitVerificationCode();

  void disabled() override;
  static void describe(Describe& t);

 private:
  std::string faults() const;
  void OnRegistered();
  void OnRegistrationFailed(const Json& reply);

  void RequestSms();
  void OnSmsSent();
  void OnSmsRequestFailed(const Json& reply);
  void ShowVerificationPanel(bool show);
  void showPhoneButton(int label, bool interactable);
  void OnTimerTick(float remaining);
  void EditPhoneNumber();
  void OnPhoneVerified();
  void OnVerifyFailed(const Json& reply);
  void ShowRegisteredPhone();

  Action onClose_;
  bool registered_ = false;
  bool phoneEditMode_ = false;  // the phone button changes the number
};

}  // namespace velmora
