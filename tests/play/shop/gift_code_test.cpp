/*
 * Redeems gift codes on their page and through links, and checks that the rewards are booked once
 * even when the server's reply gets lost. The tests compare the coins with those at the start, and
 * restart the game to see what the server has really kept.
 */
#include "content/asset_update_manager.h"
#include "support/customer.h"
#include "ui/deep_link_manager.h"

using namespace velmora;

namespace {

struct GiftCodes : Customer, testing::WithParamInterface<const char*> {
  GiftCodes() : Customer(GetParam()) {}

  void use(std::string_view code) {
    player.type("Gift Code", code);
    press("Use Code");
  }
  void look(const std::string& name) { picture(std::string("gifts/") + GetParam() + "_" + name); }
  // Owning a part isn't enough: one that asks for a higher level than the player's can't be worn
  // yet.
  bool canWear(int id) {
    const auto part = AssetUpdateManager::Instance().AvatarData()->GetAvatarComponent(id);
    return part->isPurchased && part->level <= me().level;
  }
};

}  // namespace

TEST_P(GiftCodes, BringTheirRewardsOneByOne) {
  const int before = coins();
  press("Settings");
  press("Gift Code");
  look("page");
  press("Use Code");
  EXPECT_TRUE(player.sees("Fill_All_Field"));
  press("OK");
  // The valid code stands in the middle of this text, which must be refused as a whole. Blanks
  // around a code are forgiven, as the next use shows.
  use("هدیه‌ای (friends) برای دوستم که خیلی خوب بازی می‌کند [2026]");
  look("refused");
  press("OK");
  EXPECT_EQ(coins(), before);
  leaveFor(600);  // to look the code up

  // The server has given it all, but the game doesn't know.
  server.loseReply("/store/gift/use");
  use(" friends ");
  EXPECT_TRUE(player.sees("network error"));
  press("OK");
  // The repeated code must bring what is already booked: 250 coins, neither 500 nor a message that
  // it is used.
  press("Use Code");
  EXPECT_EQ(coins(), before + 250);
  EXPECT_TRUE(canWear(204) && canWear(206)) << "before anything is tapped";
  EXPECT_TRUE(player.sees("Unlimited_Game_Reward"));
  look("games");
  press("OK");
  EXPECT_FALSE(player.sees("Unlimited_Game_Reward"));
  look("coins");
  leave();
  look("first_part");
  press("OK");
  look("second_part");
  leave();
  EXPECT_FALSE(player.sees("Voucher Popup"));

  // Now that the rewards have been shown, the same code counts as used.
  press("Use Code");
  look("used");
  press("OK");
  leave();
  leave();
  EXPECT_TRUE(player.sees(std::to_string(before + 250))) << "the upper bar";
  player.scrollTo("Unlimited Games");
  EXPECT_TRUE(player.sees("Unlimited_Game_Is_Active")) << "the main screen";
  restart();
  EXPECT_EQ(coins(), before + 250);
  EXPECT_TRUE(me().unlimitedGames.hasUnlimitedGames() && canWear(204));
}

INSTANTIATE_TEST_SUITE_P(Languages, GiftCodes, testing::Values("ar", "fa", "en"),
                         [](const auto& language) { return language.param; });

using GiftLinks = Customer;
TEST_F(GiftLinks, FillInTheirCodeAndSendNothing) {
  const int before = coins();
  // The second link comes while the page of the first is open, and its code must take the place of
  // the other.
  for (const char* code : {"FRIENDS", "WELCOME"}) {
    DeepLinkManager::onDeepLinkActivated(std::string("xeldp://go?voucherscene!") + code);
    player.settle();
  }
  EXPECT_TRUE(player.sees("WELCOME"));
  EXPECT_EQ(coins(), before);
  server.loseReply("/store/gift/use");
  press("Use Code");
  // The 100 coins were booked before the reply got lost, so a restart is enough to show them.
  restart();
  EXPECT_EQ(coins(), before + 100);
}
