/*
 * Plays the lucky wheel by taps on the screen, against a server that is told beforehand where the
 * wheel stops and which request goes wrong. A turn runs from Spin through the prize request and
 * the turning to the prize that is taken; the day's free turn comes first, later ones cost a
 * video. The tests compare the client's coins with a sum of their own, and restart to see what the
 * server has booked. A place set with wheelStopsAt() also holds for later turns, until another is
 * set.
 */
#include <algorithm>

#include "engine/controls/button.h"
#include "features/freecoins/lucky_wheel_service.h"
#include "platform/ads.h"
#include "support/customer.h"
#include "ui/ui_animations.h"

using namespace velmora;

namespace {

constexpr double kDay = 86400, kTurn = 5;
constexpr int kFiftyCoins = 0, kHundredCoins = 4, kUnlimitedGames = 6;
constexpr auto kPrize = "/users/*/lucky_spin/prize";

struct AtTheWheel : Customer {
  using Customer::Customer;
  void TearDown() override { AdNetwork::script = {}; }

  void restart() override {
    Customer::restart();
    press("Lucky Wheel");
  }
  void letPass(double seconds) {
    pass(seconds);
    player.step(1);
  }
  float angle() const { return Stage::get().find("Wheel Body")->turn(); }
  // The angle alone would not do, for the wheel may stand anywhere while the prize is shown. A
  // wheel that waits for its turn has to be at 0, or spin() would return before anything moves.
  bool turning() const { return !player.sees("Lucky Wheel Prize") && angle() != 0; }
  // The highest one on the screen.
  int placeUnderPointer() const {
    // The children turn with the wheel, so their height is taken in the world and not within the
    // parent. The index counts in the order of LuckyWheelService::rewards: 4 means rewards.at(4).
    const auto places = Stage::get().find("Wheel Body")->children();
    const auto height = [](const Node* place) { return place->child("Text")->worldPosition().y; };
    return static_cast<int>(std::ranges::max_element(places, {}, height) - places.begin());
  }
  void spin() {
    player.tap("Spin");
    player.stepUntil([&] { return turning(); }, "the wheel to turn");
  }
  void takePrize() {
    player.see("Lucky Wheel Prize", kTurn + 1);
    player.step(2);
    press("Take Prize");
  }
  // The turn follows from closing the video, without another tap on Spin. Callers go on with
  // takePrize() or, where a request fails, with reads().
  void watch() {
    player.step(1);  // the next one loads
    player.tap("Spin");
    player.see("Advert_Prize_Earned");
    player.tap("Close");
  }
  void reads(std::string_view message) {
    player.see(message);
    player.settle();
    press("OK");
  }
  // Leaves the server set to kFiftyCoins, so a test that wants another prize next has to call
  // wheelStopsAt() again.
  void useFreeTurn() {
    server.wheelStopsAt(kFiftyCoins);
    spin();
    takePrize();
  }
  std::string wheel() const { return "/users/" + std::to_string(me().id) + "/lucky_spin"; }
  void look(const std::string& name) { picture("lucky_wheel/" + name); }
};

struct LuckyWheel : AtTheWheel, testing::WithParamInterface<const char*> {
  LuckyWheel() : AtTheWheel(GetParam()) {}
};

}  // namespace

TEST_P(LuckyWheel, BringsEachPrizeAndShowsItEverywhere) {
  const std::string language = GetParam();
  player.step(1);
  look(language + "_page");
  int expected = coins();
  for (int place = 0; place < 8; ++place) {
    server.wheelStopsAt(place);
    const int hearts = me().hearts.amount;
    spin();
    // Keeps the place seen in the last frame before the prize is shown, when turning() becomes
    // false. It stays -1, which is no place, if there was no such frame.
    int last = -1;
    for (; turning(); player.step()) last = placeUnderPointer();
    EXPECT_EQ(last, place);
    const auto& prize = LuckyWheelService::rewards.at(static_cast<size_t>(place));
    const int amount = Json(prize.description).toInt(0);
    player.step(2);
    look(language + "_prize" + std::to_string(place));
    EXPECT_TRUE(player.sees(prize.description));
    press("Take Prize");
    expected += prize.type == "coin" ? amount : 0;
    EXPECT_EQ(coins(), expected);
    EXPECT_EQ(me().hearts.amount, hearts + (prize.type == "heart" ? amount : 0));
    if (place == 0) look(language + "_waiting");
    leave();
    EXPECT_TRUE(player.sees(std::to_string(expected))) << "the upper bar";
    EXPECT_TRUE(player.sees("Next Spin"));
    EXPECT_EQ(me().booster.IsActive, prize.type == "booster") << "for an hour";
    EXPECT_EQ(player.sees("Unlimited_Game"), prize.type != "unlimited_game") << "its button counts down";
    if (place == 0) look(language + "_main");
    press("Lucky Wheel");
    // Brings back the free turn, as Spin would otherwise ask for a video, and lets a won booster
    // or unlimited game run out before the next place is checked.
    letPass(kDay);
  }
  restart();
  EXPECT_EQ(coins(), expected) << "what the server has booked";
}

INSTANTIATE_TEST_SUITE_P(Languages, LuckyWheel, testing::Values("ar", "fa", "en"),
                         [](const auto& language) { return language.param; });

TEST_F(AtTheWheel, AWatchedVideoBringsOnePrizeWhateverFails) {
  server.refuse(kPrize, "ليس الآن");
  player.tap("Spin");
  reads("ليس الآن");
  server.refuse("");
  useFreeTurn();
  int expected = coins();
  EXPECT_TRUE(player.sees("Video First"));
  look("video");
  player.tap("Spin");
  player.see("AdCard");
  press("Close");
  reads("Video_Ad_Skipped");
  EXPECT_TRUE(player.sees("Video First"));

  // One watched video now goes through a refused confirmation, a refused prize, a lost request and
  // a lost reply. Spin takes up the owed turn again after each, and a single prize of 100 may come
  // of it.
  server.wheelStopsAt(kHundredCoins);
  server.refuse("/advertise/video", "ليس الآن");
  watch();
  reads("ليس الآن");
  server.refuse(kPrize, "ليس بعد");
  press("Spin");
  reads("ليس بعد");
  EXPECT_FALSE(player.sees("Video First"));
  look("owed");
  server.refuse("");
  server.loseRequest("/advertise/video");
  press("Spin");
  reads("network error");
  EXPECT_EQ(coins(), expected);
  // The server books the 100 and the answer gets lost. As the place is then set to 50 coins, the
  // sum below tells the booked prize, brought again, from a new one.
  server.loseReply(wheel() + "/prize");
  press("Spin");
  reads("network error");
  server.wheelStopsAt(kFiftyCoins);
  spin();  // and no other video
  takePrize();
  EXPECT_EQ(coins(), expected += 100);
  EXPECT_TRUE(player.sees("Video First"));

  server.loseReply(wheel() + "/prize");
  watch();
  reads("network error");
  restart();
  EXPECT_EQ(coins(), expected += 50);
  spin();  // it hasn't been seen yet
  takePrize();
  EXPECT_EQ(coins(), expected);

  letPass(600);  // the restart has set the game's clock back to the server's, and no two videos end at once
  watch();
  takePrize();
  EXPECT_EQ(coins(), expected += 50);
  EXPECT_FALSE(player.sees("Video First")) << "three a day";
  press("Spin");
  EXPECT_EQ(angle(), 0) << "until the next free turn";
  look("none");
  leave();
  press("Lucky Wheel");  // it opens while its clock runs
  EXPECT_TRUE(player.sees("Next_Spin"));
  restart();
  EXPECT_EQ(coins(), expected);
}

TEST_F(AtTheWheel, AFreeTurnWhoseReplyGetsLostIsTheSameTurn) {
  server.wheelStopsAt(kHundredCoins);
  const int before = coins();
  server.loseReply(wheel() + "/prize");
  press("Spin");
  reads("network error");
  leave();
  press("Lucky Wheel");
  server.wheelStopsAt(kFiftyCoins);
  spin();
  takePrize();
  EXPECT_EQ(coins(), before + 100);
  EXPECT_TRUE(player.sees("Video First"));

  server.loseReply(wheel() + "/prize");
  watch();
  reads("network error");
  // Without this day the next spin would just show the lost prize again. The restart finds its 50
  // among the coins, 150 in all, and the new free turn makes it 200.
  pass(kDay);
  restart();
  EXPECT_EQ(coins(), before + 150);
  spin();
  takePrize();
  EXPECT_EQ(coins(), before + 200) << "a new day, and a new prize";
}

TEST_F(AtTheWheel, ATurnOnAnotherDeviceIsTheSameTurn) {
  PlayerClient tablet(server.settings());
  tablet.accessToken = Network::accessToken();
  tablet.data(wheel() + "/prize");
  player.tap("Spin");
  reads("لا توجد لفة متاحة الآن. عد لاحقا.");
  EXPECT_TRUE(player.sees("Video First"));

  int videos = 0;
  // The player's client confirms the video and the tablet fetches the prize, so the confirmation
  // has to be settled first. The running number keeps the ids apart: 1 to 3 on the first day, 4 to
  // 6 on the second.
  const auto watchOnTablet = [&] {
    LuckyWheelService::VerifyWatchAd(std::to_string(++videos), {}, {});
    player.settle();
    tablet.data(wheel() + "/prize");
  };
  const auto isDark = [&] { return !player.find("Spin").need<Button>().interactable(); };
  for (int video = 0; video < 3; ++video) watchOnTablet();
  press("Spin");
  reads("No_Ad_To_Play");
  EXPECT_TRUE(isDark());

  letPass(kDay);
  useFreeTurn();
  tablet.accessToken = Network::accessToken();
  // Two of the day's three are gone when the player starts a video. The tablet uses up the third
  // before that one is closed, so the player's own comes too late.
  for (int video = 0; video < 2; ++video) watchOnTablet();
  player.tap("Spin");
  player.see("Advert_Prize_Earned");
  watchOnTablet();
  player.tap("Close");
  reads("لا توجد لفة متاحة الآن. عد لاحقا.");
  EXPECT_TRUE(isDark()) << "though a video was watched for it";
}

TEST_F(AtTheWheel, NobodyIsLockedInWhileItTurns) {
  const int before = coins();
  // Set once for four turns, so the hundreds above the starting sum tell how many have been
  // booked.
  server.wheelStopsAt(kHundredCoins);
  spin();
  player.back();
  player.tap("Back Button");
  player.step(0.5);
  EXPECT_TRUE(turning());
  leaveFor(80);
  EXPECT_TRUE(turning());
  UiAnimations::KillAllTweens();  // as other screens do
  player.see("Lucky Wheel Prize", 1);
  player.step(2);
  player.back();  // closes the prize alone
  player.settle();
  EXPECT_FALSE(player.sees("Lucky Wheel Prize"));
  EXPECT_TRUE(player.sees("Spin"));
  leave();
  EXPECT_TRUE(player.sees(std::to_string(before + 100)));

  letPass(kDay);
  press("Lucky Wheel");
  spin();
  restart();  // killed in the middle
  EXPECT_EQ(coins(), before + 200);
  EXPECT_TRUE(player.sees("Video First"));
  letPass(kDay);
  player.tap("Spin");
  player.back();  // before anything has come
  player.settle();
  EXPECT_EQ(coins(), before + 300);
  player.see("Lucky Wheel Prize");
  player.step(2);
  press("Take Prize");
  restart();
  letPass(kDay);
  spin();
  leaveFor(600);  // for so long that the game begins anew
  seeMainScreen();
  EXPECT_EQ(coins(), before + 400);
  press("Lucky Wheel");
  leave();
  EXPECT_TRUE(player.sees("New Game"));
}

TEST_F(AtTheWheel, WonUnlimitedGamesComeOnTopOfWhatRuns) {
  server.wheelStopsAt(kUnlimitedGames);
  spin();
  takePrize();
  // The second hour has to begin where the first one ends. Counted from the moment of winning, it
  // would end mere seconds after this, not 3600 later.
  const int64_t first = me().unlimitedGames.expiresAt;
  watch();
  takePrize();
  EXPECT_EQ(me().unlimitedGames.expiresAt, first + 3600);
  leave();
  EXPECT_FALSE(player.sees("Unlimited_Game")) << "its button counts down";
}

// A frame every 1/30 s or every 1/120 s shows the wheel in the same places.
TEST_F(AtTheWheel, TurnsAlikeOnEveryPhone) {
  std::vector<float> seen[2];
  for (const int rate : {30, 120}) {
    server.wheelStopsAt(5);
    spin();
    auto& angles = seen[rate == 120];
    player.step(1.0 / 60);
    const float begun = angle();
    for (int frame = 1; frame <= 4 * rate; ++frame) {
      // Clock and stage are moved by hand, since the length of a frame is what differs here. A
      // sample is due after 6 frames at a rate of 30 and after 24 at 120, a fifth of a second in
      // both cases, which makes 20 in four seconds.
      Clock::advance(1.0 / rate);
      Stage::get().frame(1.0f / static_cast<float>(rate));
      Stage::get().endFrame();
      if (frame % (rate / 5)) continue;
      angles.push_back(angle());
      if (rate == 30) look("turn" + std::to_string(angles.size()));
    }
    EXPECT_LT(angles.front(), begun);
    takePrize();
    letPass(kDay);
  }
  ASSERT_EQ(seen[0].size(), 20u);
  for (size_t i = 0; i < seen[0].size(); ++i) EXPECT_NEAR(seen[0][i], seen[1][i], 0.5) << i;
}

TEST_F(AtTheWheel, FreeCoinsLeadThereToo) {
  leave();
  press("Free Coins");
  press("Lucky Wheel");
  useFreeTurn();
  leave();
  EXPECT_TRUE(player.sees("Watch Video"));
}
