/*
 * Checks where the settings page leads and when its buttons show: the address of the questions
 * page, the light on the community button and the link to the blog. The page reads the local
 * player, the server's flags and its own static switches, so the tests set these, run Setup again
 * and look at the result. Because that state is shared by the whole program, the fixture puts it
 * back at the end.
 */
#include "features/settings/settings_main_page.h"

#include "config/market_links.h"
#include "config/server_flags.h"
#include "core/settings.h"
#include "core/utils.h"
#include "engine/preferences.h"
#include "engine/scene_file.h"
#include "model/local_player.h"
#include "platform/links.h"
#include "support/services_fixture.h"
#include "ui/theme_colors.h"

namespace velmora {
namespace {

struct MainPage : GameParts {
  LocalPlayer& me = LocalPlayer::GetInstance();
  SettingsMainPage& page = *instantiate("settings", stage.root()).inChildren<SettingsMainPage>(true);

  std::string opened;  // the last address
  // Installs the recorder and keeps the former opener in one step, so that the destructor can
  // restore it.
  std::function<bool(const std::string&)> opener =
      std::exchange(Links::opener, [this](const std::string& address) {
        opened = address;
        return true;
      });

  ~MainPage() override {
    Links::opener = opener;
    LocalPlayer::ResetInstance();
    ServerFlags::communityNotifDateTime = 0;
    SettingsMainPage::hasClub = AppConstants::clubButton;
    SettingsMainPage::hasBlog = AppConstants::blogButton;
  }
};

TEST_F(MainPage, TellsTheQuestionsPageWhoAsks) {
  MarketLinks::DetectDevice();
  me.id = 7;
  me.username = "a&b=c #1%";
  me.email = "a+b@velmora.example";
  me.level = 3;
  me.coin->amount = 40;
  const std::string unverified = SettingsMainPage::FAQAddress();
  // The name is full of characters that mean something in an address. Encoded, "a&b=c #1%" becomes
  // a%26b%3Dc%20%231%25 and stays one value. An unverified email is left out, and a verified one
  // is added at the very end.
  EXPECT_TRUE(
      unverified.ends_with("/?lang=ar&&username=a%26b%3Dc%20%231%25&&coins=40&&level=3&&userId=7"
                           "&&platform=Android&&appversion=" +
                           AppConstants::appVersion))
      << unverified;
  me.isEmailVerified = true;
  EXPECT_EQ(SettingsMainPage::FAQAddress(), unverified + "&&email=a%2Bb%40velmora.example");
}

TEST_F(MainPage, LightsTheCommunityWhileItHasNews) {
  auto lit = [&](int64_t news) {
    ServerFlags::communityNotifDateTime = news;
    page.Setup();
    return page.voriClubButton->colors().normal != Color();
  };
  // Called for its Setup alone: without a club the button is not even there.
  lit(0);
  EXPECT_FALSE(page.voriClubButton->node().active());
  page.hasClub = true;
  EXPECT_FALSE(lit(0));
  EXPECT_TRUE(page.voriClubButton->node().active());
  // News dated a minute ahead does not light the button yet, news of this second does, and opening
  // the community puts the light out for news of the same date.
  EXPECT_FALSE(lit(Utils::Now() + 60));
  EXPECT_TRUE(lit(Utils::Now()));
  page.OpenVoriClub();
  EXPECT_FALSE(lit(Utils::Now()));
}

TEST_F(MainPage, LeadsToTheBlogInBuildsThatHaveOne) {
  page.Setup();
  EXPECT_FALSE(page.voriBlogButton->active());
  page.hasBlog = true;
  page.Setup();
  EXPECT_TRUE(page.voriBlogButton->active());
  page.voriBlogButton->need<Button>().click();
  EXPECT_TRUE(opened.starts_with(Settings::link("blog"))) << opened;
}

}  // namespace
}  // namespace velmora
