#pragma once
#include "app/login_page.h"
#include "app/new_update_controller.h"
#include "engine/label.h"

namespace velmora {

// What a new player sees: one tap makes an account and opens the game. Others go on to the login page.
class RegisterLoginScript : public Component {
 public:
  Ref<LoginSceneController> loginController;
  Ref<Node> avatarRect;
  Ref<NewUpdateController> newUpdateController;
  Ref<Label> versionText;

  void FastRegister();
  void GoToLoginScene();
  void goToWebView();  // the privacy policy

  void enabled() override;
  static void describe(Describe& t);

 private:
  void ShowAvatar(bool on);
  void FastRegisterSuccessCallBack(const Json& reply);
  void FastRegisterFailCallBack(const Json& reply);
  Routine EnterMainScene(Json reply);

  float avatarX_ = 0;
};

}  // namespace velmora
