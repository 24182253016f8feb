/*
 * Leads a new player from one tap to the main scene. FastRegister sends the request, and its reply
 * goes first to the update controller and then to EnterMainScene. That coroutine waits while an
 * update is pending, takes the player from the reply, reports the success and opens the scene. A
 * refused request, or a reply that holds no usable player, ends in a popup instead.
 */
#include "app/register_login.h"

#include "analytics/analytics_manager.h"
#include "app/application_manager.h"
#include "config/app_constants.h"
#include "core/localization.h"
#include "engine/controls/input.h"
#include "engine/describe.h"
#include "model/local_player.h"
#include "model/membership.h"
#include "ui/popup_view.h"
#include "ui/scene_navigator.h"
#include "ui/tutorial_progress_file.h"
#include "ui/waiting.h"
#include "ui/web_view.h"
#include "ui/widgets/image_animator.h"

namespace velmora {

static const Registered<RegisterLoginScript> type("RegisterLoginScript");

void RegisterLoginScript::enabled() {
  // Read before ShowAvatar writes it back; the other way round the avatar would be moved to 0 the
  // first time.
  avatarX_ = avatarRect->position().x;
  ShowAvatar(true);
  AnalyticsManager::LogEvent("First Scene Show");
  if (versionText) versionText->setText(AppConstants::appVersion);
}

void RegisterLoginScript::ShowAvatar(bool on) {
  avatarRect->setActive(on);
  avatarRect->setX(avatarX_);
}

void RegisterLoginScript::FastRegister() {
  auto& device = ApplicationManager::Instance();
  AnalyticsManager::LogParamedEvent("RegisterNewUserClick", {{"DeviceIdentifier", device.GetUDID()},
                                                             {"GoogleAdID", device.GetAdvertisingID()}});
  const Waiting wait(*this);
  MemberShip::FastRegister(wait.then(&RegisterLoginScript::FastRegisterSuccessCallBack),
                           wait.then(&RegisterLoginScript::FastRegisterFailCallBack));
}

void RegisterLoginScript::FastRegisterSuccessCallBack(const Json& reply) {
  // Reset before the main scene opens, so that a new account doesn't start with tutorial progress
  // already on the device.
  TutorialProgressFile::SetAll(false);
  // Has to come before EnterMainScene, which asks for a pending update right at its start and
  // would otherwise walk past it.
  newUpdateController->Setup(reply);
  start(EnterMainScene(reply));
}

void RegisterLoginScript::FastRegisterFailCallBack(const Json& reply) {
  AnalyticsManager::LogParamedEvent("RegisterNewUserFailed", {{"Reason", reply.dump()}});
  LinkPopup::Setup(reply);
}

// Takes the reply by value: the coroutine goes on after the callback has returned, when a
// reference might no longer hold.
Routine RegisterLoginScript::EnterMainScene(Json reply) {
  // An update that can be declined only delays the entry. A forced one never clears its flag, so
  // the coroutine stays here.
  if (newUpdateController->HasNewUpdate())
    co_await until([this] { return !newUpdateController->HasNewUpdate(); });
  for (auto* blinking : avatarRect->allInChildren<ImageAnimator>(false)) blinking->StopPlaying();
  // The id reported below is read from LocalPlayer, so the player has to be taken first. On
  // failure neither the success events nor the main scene follow.
  if (!MemberShip::TakePlayer(reply["data"])) {
    tell("Error", Localization::GetText("Connection_Problem"));
    co_return;
  }
  auto& device = ApplicationManager::Instance();
  AnalyticsManager::LogParamedEvent("RegisterNewUserSuccess", {{"PlayerID", LocalPlayer::GetInstance().id},
                                                               {"DeviceIdentifier", device.GetUDID()},
                                                               {"GoogleAdID", device.GetAdvertisingID()}});
  AnalyticsManager::LogMilestone("RegisterNewUser");
  SceneNavigator::OpenAsyncScene(SceneNavigator::MainSceneName);
}

void RegisterLoginScript::GoToLoginScene() {
  AnalyticsManager::LogEvent("LoginPageButtonClick");
  ShowAvatar(false);
  if (auto* page = SceneNavigator::OpenMainState(loginController)) page->Setup();
}

void RegisterLoginScript::goToWebView() {
  AnalyticsManager::LogEvent("PrivacyAcception");
  // There may be no selected node, and then the web view is opened without a button.
  Node* button = Input::selected();
  WebView::Open(AppConstants::privacyPolicyUrl, {.clickedButton = button ? button->get<Button>() : nullptr});
}

void RegisterLoginScript::describe(Describe& t) {
  using R = RegisterLoginScript;
  t.members<&R::loginController, &R::avatarRect, &R::newUpdateController>()
      .optional<&R::versionText>()
      .handlers<&R::FastRegister, &R::GoToLoginScene, &R::goToWebView>();
}

}  // namespace velmora
