/*
 * Runs the parts of the game that belong to no single screen. Each frame it looks for the back
 * key, and it watches pauses and focus to decide when the screens are out of date. Realod is where
 * a long pause and a sign-out both lead: it tears everything down and opens the loading scene
 * again. Errors from the log are carried to the main thread and sent as analytics events, from
 * started() until destroyed().
 */
#include "app/application_manager.h"

#include "analytics/analytics_manager.h"
#include "config/ad_placement_ids.h"
#include "config/market_links.h"
#include "core/clock.h"
#include "core/localization.h"
#include "core/log.h"
#include "core/main_thread.h"
#include "core/utils.h"
#include "engine/controls/input.h"
#include "engine/game_loop.h"
#include "engine/scene_file.h"
#include "engine/stage.h"
#include "engine/tween.h"
#include "features/freecoins/ads/ads_manager.h"
#include "model/local_player.h"
#include "net/message_pipe.h"
#include "platform/analytics_services.h"
#include "platform/device.h"
#include "ui/app_link.h"
#include "ui/link_popup.h"
#include "ui/loading.h"
#include "ui/popup_view.h"
#include "ui/scene_navigator.h"
#include "ui/ui_animations.h"

namespace velmora {

namespace {

constexpr auto kLogListener = "application";
constexpr int64_t kLongestPause = 89;  // seconds; after a longer one the server's state has moved on too far

int64_t secondsSinceStart() { return static_cast<int64_t>(Clock::sinceStart()); }

void reportError(LogKind kind, const std::string& text) {
  // An error of the report itself must not be reported in turn.
  try {
    // The device identifier is among the fields that AnalyticsManager blanks, so the event arrives
    // with that value empty.
    AnalyticsManager::LogParamedEvent("Error REPORT",
                                      {{"PlayerID", LocalPlayer::GetInstance().id},
                                       {"DeviceIdentifier", MarketLinks::GetDeviceId()},
                                       {"Condition", text},
                                       {"StackTrace", ""},
                                       {"LogType", kind == LogKind::Error ? "Error" : "Exception"}});
  } catch (const std::exception&) {
  }
}

void OnLogMessage(LogKind kind, const std::string& text) {
  // AnalyticsManager may be used on the main thread only, so the report is posted there instead of
  // being made where the message was logged. The text is captured by value because the lambda runs
  // later.
  if (kind != LogKind::Warning) MainThread::post([kind, text] { reportError(kind, text); });
}

void FaceBookInit() {
  AnalyticsServices::start(AnalyticsServices::Service::Social, "", Json::object());
  AnalyticsServices::report(AnalyticsServices::Service::Social, Json::object({{"event", "activated"}}));
}

}  // namespace

ApplicationManager& ApplicationManager::Instance() {
  static Ref<ApplicationManager> instance;
  // The Ref is tested at each call, so an empty one is filled from the stage again.
  if (!instance) instance = Stage::get().single<ApplicationManager>("ApplicationManager");
  return *instance;
}

void ApplicationManager::created() {
  // A resume that no pause went before is none after a long one.
  pauseMark_ = Utils::LocalNowSeconds();
  udid_ = MarketLinks::GetDeviceId();
  FaceBookInit();
}

void ApplicationManager::started() {
  // Called for its request, not its result: the id arrives later through OnAdvertisingId, and
  // later callers then find it stored.
  GetAdvertisingID();
  Log::listen(&OnLogMessage, kLogListener);
}

void ApplicationManager::destroyed() { Log::listen({}, kLogListener); }

void ApplicationManager::update() {
  // A press during a transition or while loading is dropped, not kept for later. When a screen
  // masks the default, only its own callback runs; otherwise the callback follows DefaultBack.
  if (!Input::wentDown(Key::Back) || UiAnimations::IsStateTransitioning() || Loading::IsActive()) return;
  if (!appLink.isBackDefaultMasked) DefaultBack();
  appLink.OnBackCallback();
}

void ApplicationManager::DefaultBack() {
  if (SceneNavigator::IsAtMainScreen())
    ShowExitPopup();
  else
    SceneNavigator::Back();
}

void ApplicationManager::ShowExitPopup() {
  using Localization::GetText;
  auto* popup = PopupView::Open({.title = GetText("Exit"),
                                 .message = GetText("Do_U_Wanna_Exit"),
                                 .buttons = {GetText("Yes"), GetText("No")},
                                 .actions = {{this, &ApplicationManager::QuitCallBack}}});
  // Open may give no popup, and there may be no banner to show; the ad is added only when both are
  // there.
  if (popup && AdsManager::Instance().GetNativeBanner(AdPlacementIds::GameExitUnitId()))
    instantiate("native_ad", popup->node());
}

void ApplicationManager::QuitCallBack() { GameLoop::quit(); }

void ApplicationManager::appPaused(bool paused) {
  // While such screens are counted, neither the pause nor the resume is looked at, so no mark is
  // set and nothing reloads. Otherwise a pause at second 100 and a resume at 189 make 89, which is
  // still allowed; a resume at 190 starts the game anew.
  if (appLink.outlastingScreens > 0) return;
  if (paused)
    pauseMark_ = secondsSinceStart();
  else if (secondsSinceStart() - pauseMark_ > kLongestPause)
    Realod();
}

// The player may have been away to open the link that confirms an address and brings coins: the main screen
// shows them as soon as it is seen.
void ApplicationManager::appFocused(bool focused) {
  auto& player = LocalPlayer::GetInstance();
  if (!focused || !player.AwaitsEmailConfirmation()) return;
  player.isOutdated = true;
  appLink.listGames();
}

void ApplicationManager::Realod() {
  // The order matters: the tweens end and the connection goes while the nodes they may work on
  // still exist. The link state, the player and the stack of scenes are emptied before the loading
  // scene opens, so that it finds nothing of the earlier run.
  Tweens::completeAll(false);
  MessagePipe::DestroyMessagePipe();
  Stage::get().destroyEverything();
  appLink = {};
  LocalPlayer::ResetInstance();
  SceneNavigator::ClearStack();
  SceneNavigator::OpenScene(AppConstants::internationalEdition ? "Loading Scene International"
                                                               : "Loading Scene");
}

// No screen can go on with it. The start leads to the ways back in.
void ApplicationManager::OnSignedOut(const Json& refusal) {
  // Outside the main scene the refusal is ignored here, so no popup comes up over the loading
  // scene.
  if (Stage::get().sceneName() != SceneNavigator::MainSceneName) return;
  const Action beginAnew{this, &ApplicationManager::Realod};
  LinkPopup::Setup(refusal, beginAnew, false, false, beginAnew);
}

std::string ApplicationManager::GetAdvertisingID() {
  // Only an id with tracking allowed is final. In the other cases each call asks the device again
  // and meanwhile answers "blocked" without permission, or "notDetected" with permission but no
  // id.
  if (!advertisingId_.empty() && isTrackingEnabled_) return advertisingId_;
  Device::requestAdvertisingId({this, &ApplicationManager::OnAdvertisingId});
  if (!isTrackingEnabled_) return "blocked";
  return advertisingId_.empty() ? "notDetected" : advertisingId_;
}

void ApplicationManager::OnAdvertisingId(const std::string& id, bool trackingEnabled) {
  advertisingId_ = id;
  isTrackingEnabled_ = trackingEnabled;
}

bool ApplicationManager::IsAppInstalled(const std::string& packageName) {
  return Device::isInstalled(packageName);
}

}  // namespace velmora
