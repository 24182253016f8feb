/*
 * Fills the variables that requests, messaging and the store links draw on, from the settings and
 * a few choices of language, market and server. Initialize sets what no server name is needed for;
 * SetServer and SetPathsForLanguage then choose the addresses. Several of these variables are also
 * written by the server's configuration, so the defaults here go only where a value is still empty
 * or zero. The privacy link follows Localization::currentLanguage, which therefore has to be set
 * before Initialize.
 */
#include "config/app_constants.h"

#include <algorithm>

#include "config/server_flags.h"
#include "core/prices.h"
#include "core/settings.h"
#include "core/text/text.h"
#include "core/utils.h"

namespace velmora::AppConstants {

namespace {

// What the server's configuration may have replaced since stays when a reload comes here again.
void readSettings() {
  recordTabShowsStatistics = !Settings::flag("recordMode");
  recordBaseUrl = Settings::text("server.iran") + "/api/v1/record";
  // Stays in use with a test server too, because SetServer changes only baseUrl for those.
  if (paymentBaseUrl.empty()) paymentBaseUrl = Settings::text("server.mena") + "/api/v2";
  if (!mqttPort) mqttPort = Settings::number("mqtt.port");
  if (ServerFlags::hqLandingUrl.empty()) ServerFlags::hqLandingUrl = Settings::link("landing");
  if (ServerFlags::communityUrl.empty()) ServerFlags::communityUrl = Settings::link("community");
  // Without an end from the server the record runs for 12 hours from now: 43200 seconds, on the
  // local clock.
  if (!ServerFlags::recordFinishedAt) ServerFlags::recordFinishedAt = Utils::LocalNowSeconds() + 43200;
}

void useRegion(std::string_view setting) {
  auto origin = Settings::text(setting);
  baseUrl = origin + "/api/v1";
  paymentBaseUrl = origin + "/api/v2";
}

}  // namespace

Language editionLanguage() {
  auto code = Settings::text("language");
  if (code == "ar") return Language::Ar;
  if (code == "fa") return Language::Fa;
  if (code == "en") return Language::Eng;
  throw SettingsError("The setting language is \"" + code + "\"; it can be \"ar\", \"fa\" or \"en\".");
}

void Initialize() {
  readSettings();
  SetDefaultHintPrices();
  SetUpMarket(market);
  SetPrivacyPolicyUrl();
}

void SetDefaultHintPrices() {
  // insert leaves a key that exists alone, so a price from the server survives. The types count
  // from 1: kHintPrices[0] belongs to HintType 1.
  for (int i = 0; i < static_cast<int>(std::size(kHintPrices)); ++i)
    hintPriceTable.insert({HintType{i + 1}, kHintPrices[i]});
}

void SetUpMarket(StoreMarket edition) {
  auto use = [](std::string_view keys, std::string_view store) {
    analyticsApiKey = Settings::text("analytics." + std::string(keys));
    attributionKey = Settings::text("attribution." + std::string(keys));
    storeLink = Settings::link(store);
  };
  switch (edition) {
    case StoreMarket::Bazaar:
    case StoreMarket::Iranapps:
    case StoreMarket::Parshub:
    case StoreMarket::Ario:
      return use("regional", "storeBazaar");
    case StoreMarket::Myket:
      return use("regional", "storeMyket");
    // Sibche and Apple set the analytics key alone; attributionKey and storeLink keep what they
    // held.
    case StoreMarket::Sibche:
      analyticsApiKey = Settings::text("analytics.sibche");
      return;
    case StoreMarket::Apple:
      analyticsApiKey = Settings::text("analytics.ios");
      return;
    case StoreMarket::Direct:
      return use("direct", "storeDirect");
    default:
      return use("international", "storeInternational");
  }
}

void SetPrivacyPolicyUrl() {
  switch (Localization::currentLanguage) {
    case Language::Ar:
      privacyPolicyUrl = Settings::link("privacyArabic");
      return;
    case Language::Fa:
      privacyPolicyUrl = Settings::link("privacyPersian");
      return;
    case Language::Eng:
      privacyPolicyUrl = Settings::link("privacyEnglish");
      return;
  }
}

void SetServer(std::string_view name) {
  const std::string server = lowerCase(name);
  // Looked up in lower case, so a test server's key in the settings has to be written that way.
  const Json& test = Settings::get("server.tests")[server];
  if (server == "secure")
    useRegion("server.iran");
  else if (server == "europe")
    useRegion("server.europe");
  else if (!test.empty())
    baseUrl = test.toText() + "/api/v1";
  else
    useRegion("server.mena");
  // Copied last, once a branch has settled baseUrl.
  factoryBaseUrl = baseUrl;
}

// Raise these with each change of a catalogue, or only new players get it.
void SetLanguageValue(Language language) { assetVersion = language == Language::Fa ? 204 : 188; }

void SetPathsForLanguage(Language language) {
  mqttHost = Settings::text(language == Language::Fa ? "mqtt.regional" : "mqtt.international");
  // Arabic players get "/international/mena/player/", English ones "/international/player/" and
  // Persian ones plain "/player/".
  std::string prefix = language == Language::Ar    ? "/international/mena"
                       : language == Language::Eng ? "/international"
                                                   : "";
  playerTopicPrefix = prefix + "/player/";
  clanTopicPrefix = prefix + "/clan/";
}

void SetMarketFromCountry(std::string_view countryCode) {
  // Changes the market alone; the keys and the link follow when SetUpMarket runs with it.
  if (!countryCode.empty()) market = StoreMarket::GooglePlay;
}

}  // namespace velmora::AppConstants
