#pragma once
#include <string>

#include "core/json.h"
#include "engine/controls/button.h"
#include "engine/controls/input_field.h"
#include "engine/label.h"

namespace velmora {

class AvatarController;

// The player's account: name, e-mail address, phone number and password. Confirming the address and the
// number brings coins. It is for those who have signed up; guests do that first.
class UserProfilePage : public Component {
 public:
  static void Open(Ref<Node> parent);  // over the pages that lie in `parent`

  Ref<AvatarController> _avatar;
  Ref<Label> _username;
  Ref<Node> _changeUsernameButton, _submitInfo;
  Ref<InputField> _newUsernameInputField;

  Ref<InputField> _emailField;
  Ref<Node> _emailTitle, _ChangeEmailTitle;  // to confirm the first address, and to change it afterwards
  Ref<Node> _emailCoinImage;
  Ref<Label> emailCoins;

  Ref<InputField> _phonenumberField;  // takes the number, and then the code that was sent there
  Ref<Label> _phonenumberTitle;
  Ref<Node> _CoinImage, phoneTick;
  Ref<Label> phoneCoins;
  Ref<Node> _insertCodeTitle;
  Ref<Button> _sendPhoneNumberButton;
  Ref<Node> _sendVerifyCodeButton, _sendAgain, _changeNumber;
  Ref<Label> _timer;

  Ref<InputField> _oldPassword, _newPassword, _confirmPassword;

  void Setup();

  void SetUpChangeUsernameView();
  void ChangeUsername();
  void ChangePassword();
  void EditEmail();
  void EnterPhonnumber();
  void EnterVerifyCode();
  void ResendOTP();
  void ChangePhoneNumber();

  void enabled() override;  // also when what lay over it is gone
  void disabled() override;
  void appFocused(bool focused) override;
  static void describe(Describe& t);

 private:
  void ShowUsername();
  void SubmitUsername();
  void OnUsernameChanged();

  std::string passwordFaults() const;
  void OnPasswordChanged(const Json& reply);

  void ShowEmail();
  Routine showEmailOnceConfirmed();
  void OnEmailChanged(const Json& reply);

  void ShowPhoneNumber();
  void ShowPhoneEntry(bool ofCode);
  void ListenToTimer();
  void SendPhoneNumber(const std::string& number);
  void OnPhoneNumberAccepted();
  void OnTimerTick(float remaining);
  void OnPhoneVerified(const Json& reply);

  Routine emailConfirmation_;
};

}  // namespace velmora
