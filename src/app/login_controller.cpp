#include "app/login_controller.h"

#include "analytics/analytics_manager.h"
#include "core/localization.h"
#include "core/push_event_type.h"
#include "engine/describe.h"
#include "model/local_player.h"
#include "ui/popup_view.h"
#include "ui/scene_navigator.h"
#include "ui/tutorial_progress_file.h"
#include "ui/waiting.h"

namespace velmora {

static const Registered<LoginController> type("LoginController");

namespace {
const char* nameOf(LoginType type) {
  static constexpr const char* names[] = {"Username", "PhoneNumber", "Email"};
  return names[static_cast<size_t>(type)];
}
}  // namespace

void LoginController::LoginRequest(const std::string& loginName, const std::string& password,
                                   LoginType type) {
  type_ = type;
  const Waiting wait(*this);
  MemberShip::Login(loginName, password, type, wait.then(&LoginController::OnLoginSuccess),
                    wait.then(&LoginController::OnLoginFailure));
  AnalyticsManager::LogParamedEvent("LoginButtonClick", {{"Way", nameOf(type)}});
}

void LoginController::OnLoginSuccess(const Json& reply) {
  TutorialProgressFile::SetAll(true);  // who comes back knows the game, also after an update
  newUpdateController->Setup(reply);
  start(EnterMainScene(reply));
}

void LoginController::OnLoginFailure(const Json& reply) { LinkPopup::Setup(reply); }

Routine LoginController::EnterMainScene(Json reply) {
  if (newUpdateController->HasNewUpdate())
    co_await until([this] { return !newUpdateController->HasNewUpdate(); });
  if (!MemberShip::TakePlayer(reply["data"])) {
    tell("Error", Localization::GetText("Connection_Problem"));
    co_return;
  }
  AnalyticsManager::LogParamedEvent("SuccessLogin",
                                    {{"PlayerId", LocalPlayer::GetInstance().id}, {"Way", nameOf(type_)}});
  AnalyticsManager::LogMilestone("LoginSuccessful");
  SceneNavigator::OpenAsyncScene(SceneNavigator::MainSceneName);
}

void LoginController::describe(Describe& t) { t.members<&LoginController::newUpdateController>(); }

}  // namespace velmora
