/*
 * Sends events through AnalyticsManager and reads back the log file that each service leaves in
 * the data folder. The three logs differ: the tests check which service gets an event, in what
 * form, and that private values and account keys are in none of those looked at.
 */
#include "analytics/analytics_manager.h"
#include "config/analytics_event_tokens.h"
#include "support/services_fixture.h"

namespace velmora {
namespace {

struct Analytics : GameParts {
  static std::string lines(const char* service) {
    // A log that was never written reads as an empty text, so 'nothing was sent' can be compared
    // like any other content.
    return Files::read(Files::dataFolder() + "/analytics/" + service + ".log").value_or("");
  }
};

TEST_F(Analytics, EventsKeepTheOrderOfTheirParametersAndNothingPrivate) {
  AnalyticsManager::LogParamedEvent("EditProfile", Form{{"PlayerID", 7},
                                                        {"InfoValue", "secret@mail"},
                                                        {"EnteredTextToSearch", "Sara"},
                                                        {"DeviceIdentifier", "1f9a"},
                                                        {"Done", true}});
  // Private parameters keep their name and place but lose their value. Numbers and truth values
  // are written as texts.
  const std::string expected =
      R"({"event":"EditProfile","parameters":{"PlayerID":"7","InfoValue":"","EnteredTextToSearch":"","DeviceIdentifier":"","Done":"True"}})"
      "\n";
  EXPECT_EQ(lines("events"), expected);
  EXPECT_EQ(lines("metrics"), expected);
  EXPECT_EQ(lines("attribution"), "");
}

TEST_F(Analytics, AFirstTimeIsCountedOnceForEachInstallation) {
  for (int i = 0; i < 2; ++i) {
    // With true the milestone counts only the first time, without it each time: two rounds give
    // three lines.
    AnalyticsManager::LogMilestone("Level 5", true);
    AnalyticsManager::LogMilestone("AdWatched");
  }
  EXPECT_EQ(lines("metrics"),
            "{\"event\":\"Level 5\"}\n{\"event\":\"AdWatched\"}\n{\"event\":\"AdWatched\"}\n");
  const std::string level = "{\"token\":\"" + AnalyticsEventTokens::get("Level 5") + "\"}\n";
  // Only the first line is compared; what the other milestone adds is left open.
  EXPECT_EQ(lines("attribution").substr(0, level.size()), level);
  EXPECT_EQ(lines("events"), "");
}

TEST_F(Analytics, NoAccountIsWrittenDown) {
  AnalyticsManager::Init();
  for (auto service : {"events", "attribution"}) {
    // An empty log would pass the searches below without proving anything.
    EXPECT_NE(lines(service), "");
    EXPECT_EQ(lines(service).find(AppConstants::analyticsApiKey), std::string::npos);
    EXPECT_EQ(lines(service).find(Settings::text("attribution.app")), std::string::npos);
  }
}

}  // namespace
}  // namespace velmora
