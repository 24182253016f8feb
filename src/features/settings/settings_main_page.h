#pragma once
#include <string>

#include "config/app_constants.h"
#include "engine/controls/button.h"
#include "ui/tutorial_manager.h"

namespace velmora {

// The list of all that the settings hold.
class SettingsMainPage : public Component {
 public:
  Ref<Node> signUpButton;  // for guests
  Ref<Node> bugReportButton;
  Ref<Node> voriBlogButton;    // what the game's makers write
  Ref<Button> voriClubButton;  // the players' community
  Ref<TutorialManager> tutorialManager;
  static inline bool hasBlog = AppConstants::blogButton, hasClub = AppConstants::clubButton;

  void Setup();  // also on the way back to it

  void goToSignUpScene();
  void ShowFAQView();
  void OpenVoriBlog();
  void OpenVoriClub();
  void ShowPrivacyPolicy();

  static std::string FAQAddress();  // tells the page who asks
  static bool HasClubNews();        // that the player hasn't looked at yet

  static void describe(Describe& t);

 private:
  void RefreshClubButton();
  void LogCommunityButtonEvent();
};

}  // namespace velmora
