#include "app/login_page.h"

#include "analytics/analytics_manager.h"
#include "config/app_constants.h"
#include "core/localization.h"
#include "core/text/text.h"
#include "engine/describe.h"
#include "ui/popup_view.h"
#include "ui/scene_navigator.h"

namespace velmora {

static const Registered<LoginSceneController> type("LoginSceneController");

void LoginSceneController::Setup() {
  passwordField->characterLimit = 0;
  AnalyticsManager::LogMilestone("VisitLoginScen");
  loginByPhoneButton->setActive(false);
  if (versionText) versionText->setText(AppConstants::appVersion);
}

bool LoginSceneController::ValidateInputs() {
  std::string message;
  if (trimmed(usernameField->text()).empty()) message = Localization::GetText("Fill_Username");
  if (passwordField->text().empty())
    message += (message.empty() ? "" : "\n") + Localization::GetText("Fill_Password");
  if (!message.empty()) tell("Error", message);
  return message.empty();
}

void LoginSceneController::OnLoginButtonClick() {
  if (ValidateInputs())
    loginController->LoginRequest(trimmed(usernameField->text()), passwordField->text(), LoginType::Username);
}

void LoginSceneController::OnLoginByPhoneClick() {
  AnalyticsManager::LogParamedEvent("OpenLoginWayPage", {{"Way", "Phone Number"}});
  openOtherPage(true);
}

void LoginSceneController::OnRecoverPasswordClick() { openOtherPage(false); }

void LoginSceneController::openOtherPage(bool phoneMode) {
  if (auto* page = SceneNavigator::OpenMainState(recoverOrLoginByPhoneController)) page->Setup(phoneMode);
}

void LoginSceneController::describe(Describe& t) {
  using L = LoginSceneController;
  t.members<&L::usernameField, &L::passwordField, &L::loginByPhoneButton, &L::loginController,
            &L::recoverOrLoginByPhoneController>()
      .optional<&L::versionText>()
      .handlers<&L::OnLoginButtonClick, &L::OnLoginByPhoneClick, &L::OnRecoverPasswordClick>();
}

}  // namespace velmora
