/*
 * Ties the settings list to the pages it leads to. The page registration calls Initialized, which
 * makes the list the default view. Bug report, game settings and social media open as sub-states
 * of this scene, while profile, voucher and question factory are opened in the parent of its node.
 */
#include "features/settings/settings_scene.h"

#include "engine/describe.h"
#include "features/factory/question_factory.h"
#include "features/settings/bug_report.h"
#include "features/settings/game_settings.h"
#include "features/settings/settings_main_page.h"
#include "features/settings/social_media.h"
#include "features/settings/user_profile_page.h"
#include "features/shop/giftcode/voucher_page.h"
#include "model/local_player.h"
#include "ui/pages.h"
#include "ui/scene_navigator.h"

namespace velmora {
namespace {

const Registered<SettingsSceneController> type("SettingsSceneController");
const Pages::Registered<SettingsSceneController> page(Page::Settings, "settings",
                                                      [](auto& settings) { settings.Initialized(); });

}  // namespace

void SettingsSceneController::Initialized() {
  // Setup as the back action brings the list up to date on return, for instance after the guest
  // state has changed.
  SceneNavigator::OpenSubState(
      settingsPage, {.isDefaultView = true, .onBackAction = {settingsPage.get(), &SettingsMainPage::Setup}});
  // The first showing is no return, so the list is filled here directly.
  settingsPage->Setup();
}

void SettingsSceneController::OpenReportPage() {
  SceneNavigator::OpenSubState(bugReportPage, {.bars = NoBars});
}

void SettingsSceneController::OpenGameSettings() {
  // The page is filled only if the navigator did open it.
  if (SceneNavigator::OpenSubState(gameSettingPage, {.bars = NoBars})) gameSettingPage->Setup();
}

void SettingsSceneController::OpenSocialMedia() {
  SceneNavigator::OpenSubState(socialMediaPage, {.bars = NoBars});
}

void SettingsSceneController::OpenUserProfile() {
  // Goes through the list's own method, so that its Setup is the callback of the sign-up offer
  // here too.
  if (LocalPlayer::GetInstance().guest) return settingsPage->goToSignUpScene();
  UserProfilePage::Open(node().parent());
}

void SettingsSceneController::OpenVoucher() { VoucherPage::Open(node().parent()); }

void SettingsSceneController::OpenQuestionFactory() {
  if (auto* factory = QuestionFactoryController::Open(node().parent())) factory->Setup("SettingScene");
}

void SettingsSceneController::describe(Describe& t) {
  using S = SettingsSceneController;
  t.members<&S::settingsPage, &S::bugReportPage, &S::gameSettingPage, &S::socialMediaPage>()
      .handlers<&S::OpenReportPage, &S::OpenGameSettings, &S::OpenSocialMedia, &S::OpenUserProfile,
                &S::OpenVoucher, &S::OpenQuestionFactory>();
}

}  // namespace velmora
