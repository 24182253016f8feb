/*
 * Starts a local server, loads the settings from it and fetches each page they link to, expecting
 * status 200 and a section in Arabic; the links can be looked up only once the settings are
 * loaded.
 */
#include <gtest/gtest.h>

#include "core/settings.h"
#include "support/local_server.h"
#include "support/player_client.h"

using namespace velmora;

TEST(Pages, AreThereWhereTheSettingsSay) {
  LocalServer server;
  Settings::load(server.settings());
  PlayerClient reader(server.settings());
  for (auto link :
       {"privacyArabic", "privacyPersian", "privacyEnglish", "faqInternational", "faqRegional", "blog",
        "community", "start", "telegram", "instagram", "facebook", "twitter", "storeInternational"}) {
    const std::string page = reader.get(Settings::link(link));
    EXPECT_EQ(reader.status(), 200) << link;
    EXPECT_NE(page.find("<section lang=\"ar\""), std::string::npos) << link;
  }
}
