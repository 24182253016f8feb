#pragma once
#include <string>

#include "app/new_update_controller.h"
#include "model/membership.h"

namespace velmora {

// Signs a player in for whichever page asks, and opens the main scene.
class LoginController : public Component {
 public:
  Ref<NewUpdateController> newUpdateController;

  // `password` is the code of a text message when `loginName` is a phone number.
  void LoginRequest(const std::string& loginName, const std::string& password, LoginType type);

  static void describe(Describe& t);

 private:
  void OnLoginSuccess(const Json& reply);
  void OnLoginFailure(const Json& reply);
  Routine EnterMainScene(Json reply);

  LoginType type_ = LoginType::Username;
};

}  // namespace velmora
