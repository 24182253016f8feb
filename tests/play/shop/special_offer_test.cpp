/*
 * Buys the special offer, which costs coins on some days and money on others, and checks its
 * stock, its change at midnight and payments that arrive late. The tests move the clock themselves
 * and then look at the shop, either opened afresh or left open all the while.
 */
#include "support/customer.h"

using namespace velmora;

namespace {

struct SpecialOffers : Customer, testing::WithParamInterface<const char*> {
  SpecialOffers() : Customer(GetParam()) {}

  // The morning of a day on which the offer is paid in coins: none mustn't end a minute later.
  void SetUp() override {
    // The clock is moved before the base class starts the game, which so begins on the right day.
    waitUntil(2, 8);
    Customer::SetUp();
  }
  void look(const std::string& name) { picture(std::string("gifts/") + GetParam() + "_" + name); }
};

}  // namespace

TEST_P(SpecialOffers, ComeRoundAndAreSoldAsOftenAsTheyAreInStock) {
  server.setPlayer(me().id, "coins", 600);
  restart();
  openShop();
  look("offer_for_coins");
  for (const char* left : {"2/2", "1/2"}) {
    EXPECT_TRUE(player.sees(Localization::GetText("Available_Stock") + " : " + left)) << left;
    server.loseReply("/v2/payments/init");
    // The first try loses its reply, and the second has to complete the same purchase. Yes is
    // tapped four times in all, but only two pieces at 250 coins are paid, which takes 600 down to
    // 100.
    for (int tries = 0; tries < 2; ++tries) {
      press("Special Offer");
      press("Yes");
      EXPECT_EQ(player.sees("network error"), !tries);
      press("OK");
    }
  }
  EXPECT_EQ(coins(), 100);
  EXPECT_TRUE(me().booster.IsActive);
  // With enough coins again, only the stock can stop a third purchase, and all 600 must remain.
  server.setPlayer(me().id, "coins", 600);
  restart();
  openShop();
  press("Special Offer");
  press("Yes");
  look("offer_sold_out");
  press("OK");
  EXPECT_EQ(coins(), 600);

  leave();
  pass(86400);  // with the game open
  openShop();
  look("offer_for_money");
  press("Special Offer");
  press("Pay");
  press("OK");
  // This offer brings 1500 coins: 600 become 2100.
  EXPECT_EQ(coins(), 2100);
  EXPECT_TRUE(player.sees("2100")) << "no card to fly from";
  EXPECT_TRUE(me().unlimitedGames.hasUnlimitedGames());

  // What was paid for arrives when the offer is long over, too.
  server.loseRequest("/v2/payments/verify");
  press("Special Offer");
  press("Pay");
  pass(86400);
  restart();
  openShop();
  EXPECT_EQ(coins(), 3600);
}

TEST_P(SpecialOffers, ChangeAtMidnightWhileTheShopIsOpen) {
  const std::string forCoins = Localization::GetText("spend_coin", {{"$$amount", "250"}});
  waitUntil(1, -0.02);
  restart();
  openShop();
  const int before = coins();
  press("Special Offer");
  // The question was opened just before midnight, and these 120 seconds carry it into the next
  // day. The old offer must still be sold at its price.
  pass(120);
  player.settle();
  EXPECT_TRUE(player.sees(forCoins)) << "nothing comes in between";
  // The place of the latest request for the shop in the server's log. If it stays the same, the
  // shop hasn't been loaded anew; the slow reply below leaves half a second in which that could
  // happen.
  const auto visit = [this] { return server.log().rfind("/payments/get_store"); };
  const size_t last = visit();
  server.answerAfter(0.5);
  press("Yes");
  server.answerAfter(0);
  EXPECT_EQ(visit(), last) << "nor while it is paid";
  EXPECT_EQ(coins(), before - 250);
  press("OK");
  look("offer_after_midnight");
  press("Special Offer");
  EXPECT_TRUE(player.sees("PaymentSheet")) << "the next day's";
  leave();
  press("OK");

  pass(86400);
  player.settle();
  press("Special Offer");
  EXPECT_TRUE(player.sees(forCoins)) << "with the shop open all day";
}

INSTANTIATE_TEST_SUITE_P(Languages, SpecialOffers, testing::Values("ar", "fa", "en"),
                         [](const auto& language) { return language.param; });
