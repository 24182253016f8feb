/*
 * Fills the settings list and opens the web pages behind it. Setup can run again at any time: it
 * reads the guest state, the server flags and the club news anew and sets the buttons to match.
 * The club button's light depends on a time kept in the preferences, which OpenVoriClub writes and
 * HasClubNews compares with the server's.
 */
#include "features/settings/settings_main_page.h"

#include "analytics/analytics_manager.h"
#include "config/market_links.h"
#include "config/server_flags.h"
#include "core/localization.h"
#include "core/settings.h"
#include "core/text/text.h"
#include "core/utils.h"
#include "engine/describe.h"
#include "engine/preferences.h"
#include "model/local_player.h"
#include "ui/sign_up_offer.h"
#include "ui/theme_colors.h"
#include "ui/web_view.h"

namespace velmora {
namespace {

const Registered<SettingsMainPage> type("SettingsMainPage");

constexpr auto kClubLastSeen = "voriClubHasLastSeen";  // server time

LocalPlayer& me() { return LocalPlayer::GetInstance(); }

}  // namespace

void SettingsMainPage::Setup() {
  signUpButton->setActive(me().guest);
  bugReportButton->setActive(ServerFlags::bugReportButtonEnabled);
  voriBlogButton->setActive(hasBlog);
  tutorialManager->SelectTutorial({{"14", {}}});
  RefreshClubButton();
}

// Setup goes along as the callback, so that the sign-up button can follow a changed guest state.
void SettingsMainPage::goToSignUpScene() { OfferSignUp({this, &SettingsMainPage::Setup}); }

// ---- Web pages

void SettingsMainPage::ShowFAQView() { WebView::Open(FAQAddress()); }

void SettingsMainPage::OpenVoriBlog() { WebView::Open(Settings::link("blog")); }

void SettingsMainPage::ShowPrivacyPolicy() { WebView::Open(AppConstants::privacyPolicyUrl); }

std::string SettingsMainPage::FAQAddress() {
  const bool international = Localization::currentLanguage == Language::Ar;
  // "lang=" is appended directly, so the link has to end where a query parameter can begin.
  std::string address = Settings::link(international ? "faqInternational" : "faqRegional") +
                        "lang=" + Localization::GetLanguageCode();
  auto add = [&](const char* key, const std::string& value) {
    // Encoding keeps a value from breaking up the query: the name "a&b" goes out as "a%26b".
    address += std::string("&&") + key + "=" + percentEncoded(value);
  };
  add("username", me().username);
  add("coins", std::to_string(me().coin->amount));
  add("level", std::to_string(me().level));
  add("userId", std::to_string(me().id));
  add("platform", MarketLinks::PlatformName);
  add("appversion", AppConstants::appVersion);
  if (me().isEmailVerified) add("email", me().email);
  return address;
}

// ---- The players' community, whose button is lit while there is something new

bool SettingsMainPage::HasClubNews() {
  const int64_t news = ServerFlags::communityNotifDateTime;
  // With news set for 1000 and a last visit at 900, the button is lit from 1000 on. A visit at
  // 1100 puts it out, as 1000 is not later than 1100.
  return hasClub && Utils::SecondsUntil(news) <= 0 && news > Preferences::getInt(kClubLastSeen);
}

void SettingsMainPage::RefreshClubButton() {
  // Starts from the default colors, so a lit button returns to them once the news is seen.
  Button::Colors colors;
  if (HasClubNews()) colors.normal = colors.highlighted = colors.selected = ThemeColors::GetOrange(2);
  voriClubButton->setColors(colors);
  voriClubButton->node().setActive(hasClub);
}

void SettingsMainPage::OpenVoriClub() {
  WebView::Open(ServerFlags::communityUrl);
  // Stored before the refresh, which compares against it; otherwise the button would stay lit.
  Preferences::setInt(kClubLastSeen, Utils::Now());
  RefreshClubButton();
  LogCommunityButtonEvent();
}

void SettingsMainPage::LogCommunityButtonEvent() {
  AnalyticsManager::LogParamedEvent(
      "VoriCommunityButton",
      {{"PlayerId", me().id}, {"PlayerLVL", me().level}, {"PlayerCoins", me().coin->amount}});
}

void SettingsMainPage::describe(Describe& t) {
  using S = SettingsMainPage;
  t.members<&S::signUpButton, &S::bugReportButton, &S::voriBlogButton, &S::voriClubButton,
            &S::tutorialManager>()
      .handlers<&S::goToSignUpScene, &S::ShowFAQView, &S::OpenVoriBlog, &S::OpenVoriClub,
                &S::ShowPrivacyPolicy>();
}

}  // namespace velmora
