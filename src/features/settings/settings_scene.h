#pragma once
#include "engine/component.h"

namespace velmora {

class BugReportPage;
class GameSettingController;
class SettingsMainPage;
class SocialMediaPage;

// The settings as the main screen opens them: a list of ways on, and the pages that it leads to.
class SettingsSceneController : public Component {
 public:
  Ref<SettingsMainPage> settingsPage;
  Ref<BugReportPage> bugReportPage;
  Ref<GameSettingController> gameSettingPage;
  Ref<SocialMediaPage> socialMediaPage;

  void Initialized();

  void OpenReportPage();
  void OpenGameSettings();
  void OpenSocialMedia();
  void OpenUserProfile();  // guests sign up first
  void OpenVoucher();
  void OpenQuestionFactory();

  static void describe(Describe& t);
};

}  // namespace velmora
