#include "app/loading_scene.h"

#include <array>
#include <random>

#include "analytics/analytics_manager.h"
#include "app/application_manager.h"
#include "app/native_identity.h"
#include "config/app_constants.h"
#include "config/local_prefs.h"
#include "config/market_links.h"
#include "content/asset_update_manager.h"
#include "core/localization.h"
#include "core/utils.h"
#include "engine/describe.h"
#include "engine/preferences.h"
#include "engine/stage.h"
#include "engine/wall.h"
#include "model/local_player.h"
#include "model/membership.h"
#include "net/push_notifications.h"
#include "net/token_store.h"
#include "storage/category_table.h"
#include "ui/link_popup.h"
#include "ui/popup_view.h"
#include "ui/scene_navigator.h"
#include "ui/tutorial_progress_file.h"

namespace velmora {

namespace {

const Registered<LoadingScene> type("LoadingScene");

constexpr auto kFirstTimeOpening = "FIRST_TIME_OPENING";
constexpr auto kInternationalPackage = "co.dorvik.Velmoras";

constexpr std::array kTips = {"Booster_Guide",
                              "inviting_loading_tip",
                              "hint_loading_tip",
                              "change_category_loading_hint",
                              "feedback_loading_hint",
                              "voriSocialNetwork_loading_tip",
                              "friendReq_loading_tip",
                              "usingHint_loading_tip",
                              "changeName_loading_tip",
                              "avatar_loading_tip",
                              "never_giveUp",
                              "email_submit_gift",
                              "follow_insta",
                              "unlimited_game_tip",
                              "qf_tip",
                              "statistics_tip",
                              "ad_free_coin"};

Form eventParameters() {
  return {{"PlayerID", LocalPlayer::GetInstance().id},
          {"DeviceIdentifier", ApplicationManager::Instance().GetUDID()}};
}

std::string GetFailReason(const Json& reply) {
  for (const char* reason : {"code", "statusCode"})
    if (!reply[reason].empty()) return reply[reason].toText("");
  return "Unknown";
}

// Whoever is known to the maker's other apps on this phone is signed in here at once.
void ImportNativeTokens() {
  const auto [access, refresh] = NativeIdentityBridge().LoadJwtTokens();
  if (access.empty() || refresh.empty()) return;
  Network::SaveJwtToken(refresh, access);
  TutorialProgressFile::SetAll(true);
}

}  // namespace

void LoadingScene::started() {
  if (!AppConstants::internationalEdition) ApplyTallScreenForeground();
  ApplicationManager::Instance();
  SceneNavigator::OpenMainState(this, {.jumpKey = SceneNavigator::LoadingFreezeKey});
  configure();
  prepareFirstRun();
  if (hasOtherEdition()) return tell("Error", Localization::GetText("Another_App_Error"));
  if (AssetUpdateManager::MustInitialize()) AssetUpdateManager::Instance().Initialize();
  start(RunLoading());
}

void LoadingScene::ApplyTallScreenForeground() {
  const Vec2 screen = node().size();
  if (screen.y >= 2 * screen.x) foregroundImage->setPicture("Images/loading_foreground_high_aspect");
}

void LoadingScene::configure() {
  LocalPrefs::InitDefaults();
  PushNotifications::Initialize();
  AppConstants::Initialize();
  MarketLinks::SetMarket(AppConstants::market);
  MarketLinks::DetectDevice();
  AppConstants::SetServer("international");
  AppConstants::SetLanguageValue(Localization::currentLanguage);
  AppConstants::SetPathsForLanguage(Localization::currentLanguage);
  if (AppConstants::market == StoreMarket::Direct)
    AppConstants::SetMarketFromCountry(Network::GetCountryCode());
}

void LoadingScene::prepareFirstRun() {
  if (Preferences::getInt(kFirstTimeOpening, 1) != 1) return;
  if (AppConstants::useNativeDeviceId) ImportNativeTokens();
  Preferences::setInt(kFirstTimeOpening, 0);
  Wall::around("making the table of categories", [] { CategoryTable(); });
}

bool LoadingScene::hasOtherEdition() const {
  return MarketLinks::IsEnabled() && MarketLinks::IsLocalMarket() &&
         AppConstants::checkOtherEditionInstalled &&
         ApplicationManager::IsAppInstalled(kInternationalPackage);
}

Routine LoadingScene::RunLoading() {
  while (progress_ < 100) {
    co_await seconds(0.03f);
    if (progress_ == 1) begin();
    if (progress_ == 2) loadPlayer();
    if (newUpdateController->HasNewUpdate())
      co_await until([this] { return !newUpdateController->HasNewUpdate(); });
    if (progress_ == 50 && !skipLoadWait_) co_await until([this] { return IsLoadSettled(); });
    ++progress_;
    showProgress();
    if (progress_ == 98 && !isUserLoggedIn_) OpenRegistration();
  }
}

void LoadingScene::begin() {
  tipsText->setKey(kTips[std::random_device()() % kTips.size()]);
  AnalyticsManager::Init();
  AnalyticsManager::LogParamedEvent("LoadingBegin", eventParameters());
}

void LoadingScene::loadPlayer() {
  if (Network::LoadJwtToken()) {
    MemberShip::Load({this, &LoadingScene::OnPlayerLoaded}, {this, &LoadingScene::OnPlayerLoadFailed});
    start(PreloadMainScene());
  } else {
    isUserLoggedIn_ = false;
    skipLoadWait_ = true;
  }
}

void LoadingScene::showProgress() {
  progressBar->setFill(static_cast<float>(progress_) / 100);
  progressBarPercent->setText(Utils::FormatPercent(progress_));
}

bool LoadingScene::IsLoadSettled() {
  // Once no other popup is open, and again if something else than the player closes it.
  if (loadFailed_ && SceneNavigator::IsOnTop(*this)) {
    // When the server knows this sign-in no more, no retry can help.
    const bool signedOut = Network::refreshToken().empty();
    const Action next{this, signedOut ? &LoadingScene::SignOut : &LoadingScene::RetryLoad};
    LinkPopup::Setup(loadFailure_, next, !signedOut, false, next);
    LogLoadingFinish(GetFailReason(loadFailure_));
    AnalyticsManager::LogParamedEvent("LoadingRetryPopUpShow", eventParameters());
  }
  return skipLoadWait_;
}

void LoadingScene::RetryLoad() {
  loadFailed_ = false;
  MemberShip::Load({this, &LoadingScene::OnPlayerLoaded}, {this, &LoadingScene::OnPlayerLoadFailed});
}

void LoadingScene::SignOut() {
  loadFailed_ = isUserLoggedIn_ = false;
  skipLoadWait_ = true;
}

void LoadingScene::OnPlayerLoaded(const Json& reply) {
  newUpdateController->Setup(reply);
  skipLoadWait_ = playerLoaded_ = true;
}

void LoadingScene::OnPlayerLoadFailed(const Json& reply) {
  loadFailure_ = reply;
  loadFailed_ = true;
}

Routine LoadingScene::PreloadMainScene() {
  co_await nextFrame();
  LogLoadingFinish();
  const auto load = Stage::get().loadLater(SceneNavigator::MainSceneName);
  while (isUserLoggedIn_ && !load->done() && !load->failed()) {
    if (load->ready() && progress_ >= 99 && playerLoaded_)
      SceneNavigator::ActivateLoadedScene(*load, SceneNavigator::MainSceneName);
    co_await nextFrame();
  }
  if (!isUserLoggedIn_) load->cancel();
}

void LoadingScene::OpenRegistration() { SceneNavigator::OpenMainState(registerLoginScript); }

void LoadingScene::LogLoadingFinish(const std::string& failReason) {
  Form parameters = eventParameters();
  parameters.add("FinishState", failReason.empty() ? "Success" : "Failed");
  if (!failReason.empty()) parameters.add("FailReason", failReason);
  AnalyticsManager::LogParamedEvent("LoadingFinish", parameters);
}

void LoadingScene::describe(Describe& t) {
  using L = LoadingScene;
  t.members<&L::registerLoginScript, &L::foregroundImage, &L::progressBar, &L::progressBarPercent,
            &L::tipsText, &L::newUpdateController>();
}

}  // namespace velmora
