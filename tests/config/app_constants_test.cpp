/*
 * Checks the program-wide values that depend on the server, language, store and device. The
 * setters write to shared variables, which the tests then read directly, so the order of calls
 * inside a test matters. Expected addresses are built from the host names that the Installation
 * fixture puts into the settings.
 */
#include "config/app_constants.h"

#include "config/analytics_event_tokens.h"
#include "config/market_links.h"
#include "installation.h"

using namespace velmora;
using namespace AppConstants;

using AppConstantsTest = Installation;

TEST_F(AppConstantsTest, AServerHasAllItsBases) {
  Initialize();
  struct {
    const char *name, *base, *payment;
  } cases[] = {
      {"international", "https://mena:5443/api/v1", "https://mena:5443/api/v2"},
      {"Europe", "https://europe:5443/api/v1", "https://europe:5443/api/v2"},
      {"secure", "https://iran:5443/api/v1", "https://iran:5443/api/v2"},
      {"lab", "http://127.0.0.1:8081/api/v1", "https://iran:5443/api/v2"},  // payments stay where they were
      {"no such", "https://mena:5443/api/v1", "https://mena:5443/api/v2"},
  };
  // The rows must run in this order: "lab" changes no payment address, so it expects the one
  // "secure" left behind. An unknown name falls back to the international server.
  for (const auto& c : cases) {
    SetServer(c.name);
    EXPECT_EQ(baseUrl, c.base);
    EXPECT_EQ(factoryBaseUrl, c.base);
    EXPECT_EQ(paymentBaseUrl, c.payment);
    // The record address stays on one host whichever server is chosen.
    EXPECT_EQ(recordBaseUrl, "https://iran:5443/api/v1/record");
  }
}

TEST_F(AppConstantsTest, EachLanguageHasItsTopicsAndBroker) {
  SetPathsForLanguage(Language::Ar);
  // The parts are joined without a separator, so the double slash is the end of the player prefix
  // meeting the start of the clan prefix.
  EXPECT_EQ(mqttHost + playerTopicPrefix + clanTopicPrefix,
            "broker/international/mena/player//international/mena/clan/");
  SetPathsForLanguage(Language::Eng);
  EXPECT_EQ(mqttHost + playerTopicPrefix, "broker/international/player/");
  SetPathsForLanguage(Language::Fa);
  EXPECT_EQ(mqttHost + playerTopicPrefix + clanTopicPrefix, "regional-broker/player//clan/");
}

TEST_F(AppConstantsTest, TheSettingsNameTheLanguage) {
  EXPECT_EQ(editionLanguage(), Language::Ar);
  Settings::use(Json::object({{"language", "english"}}));
  // An unknown language name is refused, not replaced by a default.
  EXPECT_THROW(editionLanguage(), SettingsError);
}

TEST_F(AppConstantsTest, AReloadKeepsWhatTheServerSet) {
  Initialize();
  EXPECT_EQ(mqttPort, 64529);
  mqttPort = 8883;
  hintPriceTable[HintType::freezeTime] = 99;
  // A second Initialize must not undo values changed since the first. The price nobody touched
  // still has its starting value, 60.
  Initialize();
  EXPECT_EQ(mqttPort, 8883);
  EXPECT_EQ(hintPriceTable[HintType::freezeTime], 99);
  EXPECT_EQ(hintPriceTable[HintType::popularAnswers], 60);
}

TEST_F(AppConstantsTest, AStoreWithoutAnAttributionAccountKeepsTheOneBefore) {
  SetUpMarket(StoreMarket::Direct);
  // Taken before the next call, which writes to the same variables.
  auto attribution = attributionKey, store = storeLink;
  SetUpMarket(StoreMarket::Sibche);
  EXPECT_EQ(analyticsApiKey, Settings::text("analytics.sibche"));
  EXPECT_EQ(attributionKey, attribution);
  EXPECT_EQ(storeLink, store);
}

TEST_F(AppConstantsTest, LinksFollowStoreAndLanguage) {
  using namespace MarketLinks;
  auto redirect = Settings::link("redirect");
  SetMarket(StoreMarket::Parshub);
  // The market's name and the last part of its link need not be the same word.
  EXPECT_EQ(MarketName + " " + DownloadLink, "myket " + redirect + "/parshub");
  EXPECT_EQ(ShareLink, DownloadLink);
  EXPECT_TRUE(IsLocalMarket());
  SetMarket(StoreMarket::Ario);
  EXPECT_FALSE(IsLocalMarket());

  SetMarket(StoreMarket::GooglePlay);
  EXPECT_EQ(DownloadLink, Settings::link("downloadTracker"));
  // The link is chosen while SetMarket runs, so the market is set again after the language
  // changes. Arabic is put back before the checks, and the link stays as chosen.
  Localization::currentLanguage = Language::Fa;
  SetMarket(StoreMarket::GooglePlay);
  Localization::currentLanguage = Language::Ar;
  EXPECT_EQ(DownloadLink, redirect + "/plastore");
  EXPECT_EQ(ShareLink, Settings::link("shareTracker"));
}

TEST_F(AppConstantsTest, ADeviceKeepsItsIdentifier) {
  auto id = MarketLinks::GetDeviceId();
  EXPECT_GE(id.size(), 3u);
  EXPECT_EQ(MarketLinks::GetDeviceId(), id);
  TemporaryFolder other;
  // The identifier is kept under the home folder, so another home gets another one.
  Files::setHome(other.path());
  EXPECT_NE(MarketLinks::GetDeviceId(), id);
}

TEST_F(AppConstantsTest, EventsHaveTokensOfTheirOwn) {
  // Events find their tokens by position in the settings list, here the first and the thirty-third
  // entry, so reordering that list would mix them up.
  EXPECT_EQ(AnalyticsEventTokens::get("GamePercentageHint"), Settings::get("attribution.events")[0].toText());
  EXPECT_EQ(AnalyticsEventTokens::get("Level 10"), Settings::get("attribution.events")[32].toText());
  EXPECT_THROW(AnalyticsEventTokens::get("Level 11"), std::out_of_range);
}
