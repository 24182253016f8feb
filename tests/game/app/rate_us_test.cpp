/*
 * Checks when the main screen asks for the player's opinion and where each answer leads. The
 * question depends on the stored record, on a pending flag and on the screen being shown for a
 * second time, which the tests bring about by switching its node off and on. It comes after a
 * short delay, and a popup or a tutorial step in the meantime holds it back.
 */
#include "app/rate_us.h"

#include "platform/device.h"
#include "platform/links.h"
#include "support/main_fixture.h"
#include "ui/popup_view.h"

namespace velmora {
namespace {

struct RateUs : MainScreen {
  static constexpr int64_t pause = int64_t{60} * 24 * 3600;
  // Takes the real function before the constructor's body replaces it, so the destructor can put
  // it back.
  std::function<bool()> isOnline = Device::isOnline;

  RateUs() {
    Device::isOnline = [] { return true; };
    AppConstants::market = StoreMarket::GooglePlay;
  }
  ~RateUs() override { Device::isOnline = isOnline; }

  // The second time in a run that the player comes to the main screen.
  bool isAsked(const std::string& record) {
    Preferences::setText("rateUsData", record);
    AppConstants::rateUsDataPending = true;
    Node& screen = open().node();
    EXPECT_FALSE(player.sees("RateUp_YourOpinion"));
    // Off and on again counts as coming back; the first opening alone must not ask.
    screen.setActive(false);
    screen.setActive(true);
    player.step(0.6);
    return player.sees("RateUp_YourOpinion");
  }
  Json record() { return *Json::parse(Preferences::getText("rateUsData")); }
  void answer(const char* button) {
    player.tap(button);
    player.step(0.5);
  }
};

TEST_F(RateUs, AsksEverySixtyDays) {
  auto shownAt = [](int64_t time) { return Json::object({{"shouldShow", true}, {"lastShow", time}}).dump(); };
  EXPECT_TRUE(isAsked(""));
  EXPECT_NEAR(static_cast<double>(record()["lastShow"].toInt64()), now, 5);
  EXPECT_FALSE(isAsked(shownAt(now - pause + 60)));
  // Exactly sixty days are enough, while a minute less is not.
  EXPECT_TRUE(isAsked(shownAt(now - pause)));
  EXPECT_FALSE(isAsked(R"({"shouldShow": false, "lastShow": 0})"));
}

TEST_F(RateUs, WaitsForAnotherTimeWhileThePlayerReadsSomethingElse) {
  Preferences::setText("rateUsData", "");
  Node& screen = open().node();
  auto comeBack = [&] {
    screen.setActive(false);
    screen.setActive(true);
  };
  comeBack();
  // The popup opens before the 0.6 seconds are over, so the question is put off to the next
  // return.
  tell("Attention", "an invitation");
  player.step(0.6);
  EXPECT_FALSE(player.sees("RateUp_YourOpinion"));
  answer("OK");
  comeBack();
  player.step(0.6);
  EXPECT_TRUE(player.sees("RateUp_YourOpinion"));
}

// That waits for a game, which may come before the question or after it.
TEST_F(RateUs, NeverLiesOverAFirstStep) {
  for (const bool isFirst : {true, false}) {
    TutorialManager::ResetTutorial("1");
    me.games.clear();
    Preferences::setText("rateUsData", "");
    AppConstants::rateUsDataPending = true;
    auto& screen = open();
    screen.node().setActive(false);
    screen.node().setActive(true);
    // After 0.1 seconds the question is not up yet and the tutorial gets ahead of it. After 0.6 it
    // is, and the tutorial must wait until it is closed.
    player.step(isFirst ? 0.1 : 0.6);
    add(GameState::CAN_PLAY_FIRST, "Layla");
    screen.UpdateGameList();
    player.step(0.6);
    EXPECT_EQ(player.sees("Tutorial1_Text"), isFirst);
    EXPECT_EQ(player.sees("RateUp_YourOpinion"), !isFirst);
    if (isFirst) continue;
    SceneNavigator::Back();
    player.settle();
    EXPECT_TRUE(player.sees("Tutorial1_Text"));
  }
}

TEST_F(RateUs, LeadsTheHappyToTheStoreAndOthersToTheSupport) {
  std::string opened;
  // The lambda refers to a local variable, so the former opener is put back before the test ends.
  const auto opener =
      std::exchange(Links::opener, [&](const std::string& address) { return opened = address, true; });
  ASSERT_TRUE(isAsked(""));
  picture("rate-opinion");
  answer("RateUp_ItIsNotGood");
  answer("CallSupport");
  EXPECT_FALSE(opened.empty());
  EXPECT_TRUE(record()["shouldShow"].toBool());

  ASSERT_TRUE(isAsked(""));
  answer("RateUp_ItsGood");
  picture("rate-stars");
  // Without a connection the rating cannot be given, so the record must go on asking. Only the
  // same answer online, further down, ends the question for good.
  Device::isOnline = [] { return false; };
  answer("RateUp_RateIt");
  EXPECT_TRUE(record()["shouldShow"].toBool());

  Device::isOnline = [] { return true; };
  ASSERT_TRUE(isAsked(""));
  answer("RateUp_ItsGood");
  answer("RateUp_RateIt");
  EXPECT_TRUE(player.sees("ReviewWindow"));
  EXPECT_FALSE(record()["shouldShow"].toBool());
  Links::opener = opener;
}

}  // namespace
}  // namespace velmora
