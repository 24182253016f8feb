/*
 * Checks what the program stores and works out at its first starts: option defaults and counters,
 * the country told by the time zone, and the built-in catalogues. Results are read back through
 * Preferences, and the clock is held where the time matters.
 */
#include "config/app_constants.h"
#include "config/local_data_loader.h"
#include "config/local_prefs.h"
#include "config/time_zone_country_detector.h"
#include "core/clock.h"
#include "core/file_helper.h"
#include "engine/preferences.h"
#include "installation.h"

using namespace velmora;

using FirstStart = Installation;

TEST_F(FirstStart, OptionsGetTheirFirstValuesOnce) {
  Clock::hold(1'800'000'000'000, "Asia/Dubai");
  LocalPrefs::InitDefaults();
  Clock::advance(1000);
  EXPECT_EQ(Preferences::getText("receiveChatMessagesOption"), "everyone");
  EXPECT_EQ(Preferences::getInt("appLaunchedCounter"), 1);
  Preferences::setText("receiveChatMessagesOption", "friends");
  for (int start = 2; start <= 12; ++start) LocalPrefs::InitDefaults();
  EXPECT_EQ(Preferences::getText("receiveChatMessagesOption"), "friends");
  // Twelve starts were made, one above and eleven in the loop, but the counter stops at 10.
  EXPECT_EQ(Preferences::getInt("appLaunchedCounter"), 10);
  // The held clock counts milliseconds and this value seconds. It stays at the first start,
  // although the clock moved on by a second.
  EXPECT_EQ(Preferences::getInt("timeOnFirstEnterance"), 1'800'000'000);
  for (int round = 0; round < 19; ++round) LocalPrefs::IncrementPopupCounters();
  EXPECT_EQ(Preferences::getInt("invitePopupCounter"), 20);
  Clock::release();
}

TEST_F(FirstStart, TheTimeZoneTellsTheCountry) {
  TimeZoneCountryDetector detector;
  Clock::hold(0, "Africa/Cairo");
  EXPECT_EQ(detector.GetCountryCode(detector.GetTimeZoneId()), "EG");
  Clock::release();
  EXPECT_EQ(detector.GetCountryCode("Asia/Tehran"), "IR");
  // An unknown zone counts as AE.
  EXPECT_EQ(detector.GetCountryCode("Mars/Base"), "AE");
  EXPECT_TRUE(detector.IsSupportedCountry("MT"));
  // A country can be detected without being supported, and codes must be in capitals.
  EXPECT_FALSE(detector.IsSupportedCountry("IR"));
  EXPECT_FALSE(detector.IsSupportedCountry("ae"));
}

TEST_F(FirstStart, TheBuiltInCataloguesCarryTheirVersion) {
  Preferences::setInt("assetUpdateVersion", 500);
  AppConstants::SetLanguageValue(Language::Ar);
  LocalDataLoader::LoadAll();
  // The built-in version replaces the stored one even when that is higher.
  EXPECT_EQ(Preferences::getInt("assetUpdateVersion"), 188);
  for (auto name :
       {"AvatarDataModel", "RewardDataModel", "BoosterDataModel", "ShopPackageDataModel", "ReasonDataModel"})
    EXPECT_GT(FileBytesIO::LoadModel(name).value_or(Json()).size(), 0u) << name;
}
