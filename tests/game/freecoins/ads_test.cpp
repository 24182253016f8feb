/*
 * Plays rewarded videos, interstitials and an ad in a panel from a scripted ad network and checks
 * what the game is told about them. `LoadAdService` only begins loading, so a test has to let time
 * pass before an ad can be shown; showing one uses it up, and the next must load again. Outcomes
 * arrive through callbacks that write into strings, and addresses that an ad opens are collected
 * in `visited`.
 */
#include "config/ad_placement_ids.h"
#include "config/server_flags.h"
#include "core/localization.h"
#include "engine/scene_file.h"
#include "features/freecoins/ads/ads_manager.h"
#include "features/freecoins/ads/native_ad_view.h"
#include "features/freecoins/ads/rewarded_video.h"
#include "platform/links.h"
#include "support/services_fixture.h"

namespace velmora {
namespace {

struct Ads : GameParts {
  std::string outcome;
  const decltype(Links::opener) opener = Links::opener;
  std::vector<std::string> visited;

  Ads() {
    // The script and the flags are static and outlive a test, so each fixture sets them anew. A
    // test that needs something else changes them before it loads the service.
    AdNetwork::script = {};
    ServerFlags::pvpInterstitialMode = CategoryInterstitialMode::INACTIVE;
    ServerFlags::tapsellBannersEnabled = false;
    Links::opener = [this](const std::string& address) {
      visited.push_back(address);
      return true;
    };
  }
  ~Ads() override { Links::opener = opener; }
  static AdsManager& ads() { return AdsManager::Instance(); }

  // Asks for a video; its outcome is told in `outcome`.
  void watch(const std::string& zone = AdPlacementIds::FreeCoinUnitId()) {
    outcome.clear();
    ads().ShowRewardedVideo([this] { outcome = "reward"; },
                            [this](const std::string& message, AdFailureReason reason) {
                              outcome = message + "/" + std::to_string(static_cast<int>(reason));
                            },
                            zone);
  }
  // Builds the same text as the failure callback in `watch`, message and number of the reason, so
  // that both can be compared as strings.
  static std::string failure(const char* key, AdFailureReason reason) {
    return Localization::GetText(key) + "/" + std::to_string(static_cast<int>(reason));
  }
  static std::string events() {
    return Files::read(Files::dataFolder() + "/analytics/events.log").value_or("");
  }
};

TEST_F(Ads, AVideoPaysOnlyWhenItWasWatchedToTheEnd) {
  // Two failures that must be told apart: first there is no service at all, then there is one, but
  // no time has passed in which it could load a video.
  watch();
  EXPECT_EQ(outcome, failure("Ad_Service_Not_Initialized", AdFailureReason::AdFailed));
  ads().LoadAdService();
  watch();
  EXPECT_EQ(outcome, failure("No_Ad_To_Play", AdFailureReason::AD_Unavailable));

  player.step(1);
  watch();
  player.step(5);
  player.picture(BUILD_DIR "/pictures/ad.png");
  EXPECT_EQ(outcome, "");
  // Five seconds are too few for a reward. Nothing is reported while the video is open; closing it
  // early reports that it was skipped.
  player.tap("Close");
  EXPECT_EQ(outcome, failure("Video_Ad_Skipped", AdFailureReason::AD_NotCompletelyWatched));
  watch();  // the next one is still on its way
  EXPECT_EQ(outcome, failure("No_Ad_To_Play", AdFailureReason::AD_Unavailable));

  player.step(1);
  EXPECT_FALSE(player.sees("AdCard"));
  watch();
  // Sixteen seconds are enough to earn the reward, yet it is paid only once the video is closed,
  // here with the back key.
  player.step(16);
  player.picture(BUILD_DIR "/pictures/ad_earned.png");
  EXPECT_EQ(outcome, "");
  player.back();
  EXPECT_EQ(outcome, "reward");
  EXPECT_EQ(player.errors(), std::vector<std::string>{});
}

TEST_F(Ads, SaysWhyThereIsNoVideo) {
  AdNetwork::script.fills = false;
  ads().LoadAdService();
  player.step(5);
  watch();
  EXPECT_EQ(outcome, failure("No_Ad_To_Play", AdFailureReason::AD_Unavailable));

  AdNetwork::script = {.loadSeconds = 3, .showError = "no picture"};
  ads().LoadAdService();
  // Loading takes three seconds: after two there is no video yet, after two more there is one.
  player.step(2);
  watch();
  EXPECT_EQ(outcome, failure("No_Ad_To_Play", AdFailureReason::AD_Unavailable));
  player.step(2);
  // Asking with a wrong zone fails without using up the loaded video, which the next call gets.
  watch("Free Coin");  // its name is not its unit
  EXPECT_EQ(outcome, failure("No_Ad_To_Play", AdFailureReason::AD_Unavailable));
  watch();
  player.step();
  // An error while showing reaches the caller in the network's own words, with the reason that has
  // the number 0.
  EXPECT_EQ(outcome, "no picture/0");
}

TEST_F(Ads, ReportsNameWhereTheVideoWouldComeFromOnceThatIsKnown) {
  for (const char* source : {"", "network"}) {
    ads().CurrentAdService = source;
    RewardedVideo::Watch(AdPlacementIds::FreeCoinUnitId(), "coin", "FreeCoin", {});
    ads().LoadAdService();
    // No time passes after loading, so this one finds no video either; what matters here is what
    // the report says about it.
    RewardedVideo::Watch(AdPlacementIds::FreeCoinUnitId(), "coin", "FreeCoin", {});
    const std::string log = events();
    EXPECT_NE(log.find("AD_Unavailable"), log.npos);
    EXPECT_EQ(log.find(R"("ADSource":"network")") != log.npos, *source != 0);
  }
}

TEST_F(Ads, ARewardArrivesWhenItsScreenIsClosed) {
  struct Page : Component {
    int coins = 0;
  };
  ads().LoadAdService();
  player.step(1);
  Node& node = stage.root().add("page");
  // Static because the callback below captures nothing and could not reach a local variable. It
  // keeps its value between runs and is therefore reset.
  static int paid;
  paid = 0;
  ads().ShowRewardedVideo({&node.add<Page>(), [](Page& page) { paid = page.coins += 30; }}, {},
                          AdPlacementIds::WheelOfFortuneUnitId());
  player.step(1);
  // The page goes while the video is still playing. The reward bound to it must be paid all the
  // same: 0 and 30 coins make 30.
  node.destroy();
  player.step(16);
  player.tap("Close");
  EXPECT_EQ(paid, 30);
}

TEST_F(Ads, AnInterstitialIsClosedAfterItsCountdownAndCounted) {
  ServerFlags::pvpInterstitialMode = CategoryInterstitialMode::ALL_ROUNDS_AFTER_SET_CATEGORY;
  ads().LoadAdService();
  player.step(1);
  std::string told;
  auto finished = [&told] { told += "finished "; };
  auto left = [&told] { told += "left "; };
  // Neither of these two calls may show a card or call back: at the end `told` holds only what the
  // third call has added.
  ads().ShowInterstitial(AdPlacementIds::TournamentInterstitialZone, finished, left);
  ads().ShowInterstitial(AdPlacementIds::PvpInterstitialUnitId(), finished, left);
  player.step(1);
  EXPECT_FALSE(player.sees("AdCard"));

  ads().ShowInterstitial(AdPlacementIds::PvpInterstitialZone, finished, left);
  player.step(2);
  // During the countdown the back key does nothing and there is no button to close the ad. Two
  // seconds and four more are past its end.
  player.back();
  EXPECT_FALSE(player.sees("Close"));
  player.tap("Visit");
  player.step(4);
  player.tap("Close");
  // The visit is reported when it happens and the end when the ad is closed, so "left" comes
  // first.
  EXPECT_EQ(told, "left finished ");
  EXPECT_EQ(visited.size(), 1u);
  const std::string log = events();
  EXPECT_LT(log.find("InterstitialAD Shown"), log.find("InterstitialAD Clicked"));
  EXPECT_NE(log.find(R"("IsUserClicked":"True")"), log.npos);

  // Without an ad `finished` is called at once. Whoever waits for it to go on with the game would
  // otherwise be stuck.
  ads().ShowInterstitial(AdPlacementIds::PvpInterstitialZone, finished, left);  // none is loaded yet
  EXPECT_EQ(told, "left finished finished ");
}

TEST_F(Ads, ANativeAdFillsItsPanelWhenItComesAndGoesWithItsSwitch) {
  ServerFlags::tapsellBannersEnabled = true;
  Node& view = instantiate("native_ad", stage.root());
  player.step();
  EXPECT_FALSE(player.sees("AdPanel"));
  ads().LoadAdService();
  player.step(1);
  player.picture(BUILD_DIR "/pictures/native_ad.png");
  player.tap("AdPanel");
  EXPECT_EQ(visited.size(), 1u);

  ServerFlags::tapsellBannersEnabled = false;
  // The view is switched off and on again so that it meets the changed flag as it becomes active;
  // the ad shown before must not remain.
  view.setActive(false);
  view.setActive(true);
  EXPECT_FALSE(player.sees("AdPanel"));
  EXPECT_EQ(player.errors(), std::vector<std::string>{});
}

}  // namespace
}  // namespace velmora
