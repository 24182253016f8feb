#pragma once
#include "app/login_controller.h"
#include "app/phone_login.h"
#include "engine/controls/input_field.h"

namespace velmora {

// For players who have an account: name and password, with the ways to the other two pages.
class LoginSceneController : public Component {
 public:
  Ref<InputField> usernameField, passwordField;
  Ref<Node> loginByPhoneButton;  // not offered in this edition
  Ref<Label> versionText;
  Ref<LoginController> loginController;
  Ref<RecoveryAndLoginByPhoneController> recoverOrLoginByPhoneController;

  void Setup();  // each time that the page is opened
  void OnLoginButtonClick();
  void OnLoginByPhoneClick();
  void OnRecoverPasswordClick();

  static void describe(Describe& t);

 private:
  bool ValidateInputs();
  void openOtherPage(bool phoneMode);
};

}  // namespace velmora
