/*
 * Opens the game's social channels, with addresses looked up by name in Settings, and handles the
 * buttons of the popup that invites to follow. The popup's answers are logged, and one of them is
 * also kept in the preferences.
 */
#include "features/settings/social_media.h"

#include "analytics/analytics_manager.h"
#include "core/settings.h"
#include "engine/describe.h"
#include "engine/preferences.h"
#include "platform/links.h"

namespace velmora {

static const Registered<SocialMediaPage> type("SocialMediaPage");
static const Registered<SocialPopup> popupType("SocialPopup");

void SocialMediaPage::GoToTelegram() { Links::open(Settings::link("telegram")); }
void SocialMediaPage::GoToInstagram() { Links::open(Settings::link("instagram")); }
void SocialMediaPage::GoToFacebook() { Links::open(Settings::link("facebook")); }
void SocialMediaPage::GoToTwitter() { Links::open(Settings::link("twitter")); }

void SocialMediaPage::describe(Describe& t) {
  using S = SocialMediaPage;
  t.handlers<&S::GoToTelegram, &S::GoToInstagram, &S::GoToFacebook, &S::GoToTwitter>();
}

// Leaves shouldShowSocialPopup as it is, so this answer holds for the moment only, unlike Never.
void SocialPopup::NotNow() { AnalyticsManager::LogEvent("PressNotNowInSocialPopup"); }

void SocialPopup::Never() {
  AnalyticsManager::LogEvent("PressNeverSocialPopUp");
  // Kept in the preferences, so the refusal outlasts this popup.
  Preferences::setInt("shouldShowSocialPopup", 0);
}

void SocialPopup::Follow() {
  // Two events go out for one press: this one names the place, the next one the button.
  AnalyticsManager::LogParamedEvent("SocialEvent", {{"sceneName", "PopUp"}});
  AnalyticsManager::LogEvent("PressSocialFromPopup");
  Links::open(Settings::link("instagram"));
}

void SocialPopup::describe(Describe& t) {
  using S = SocialPopup;
  t.handlers<&S::NotNow, &S::Never, &S::Follow>();
}

}  // namespace velmora
