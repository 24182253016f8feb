/*
 * Buys coins and boosters and lets replies, requests and the game itself fail on the way. A
 * purchase of coins asks the game server twice, with init before the payment and verify after it;
 * the tests cut this exchange at different points and check that whatever was paid arrives exactly
 * once. Shop runs for each store market, WebShop pays on a web page, ShopWindow spends coins on
 * boosters in each language, and the plain Customer tests cover the ways into the shop and a sale.
 */
#include "config/app_constants.h"
#include "core/file_helper.h"
#include "platform/links.h"
#include "support/customer.h"
#include "ui/deep_link_manager.h"

using namespace velmora;

namespace {

// On a phone whose store is that of the market.
struct Shop : Customer, testing::WithParamInterface<StoreMarket> {
  // The market is set after the base class has started the game again. Where the game starts
  // without this method, a test has to set it itself.
  void restart() override {
    Customer::restart();
    AppConstants::market = GetParam();
  }
  // The market is a static value that outlives the fixture, so it is put back for the tests that
  // follow.
  void TearDown() override { AppConstants::market = StoreMarket::GooglePlay; }
  // As far as the store's sheet.
  void choose() { press("200 عملة"); }
};

// As far as the ways to pay on a web page.
struct WebShop : Shop {};

// In each language, with the name of its booster catalogue.
struct ShopWindow : Customer, testing::WithParamInterface<std::pair<const char*, const char*>> {
  ShopWindow() : Customer(GetParam().first) {}
};

}  // namespace

TEST_P(Shop, APlayerWithoutCoinsForOneMoreGameBuysSomeAndPlays) {
  // With nobody to play against, the started games stay open and use up activeGameLimit, so one
  // more has to be paid for. The 20 coins set below are too few for that, and a package of 200
  // makes them 220.
  server.opponents(false);
  for (int i = 0; i < AppConstants::activeGameLimit; ++i) me().StartRandomGame([](const Json&) {}, {}, false);
  player.settle();
  server.setPlayer(me().id, "coins", 20);
  restart();
  press("New Game");
  press("Random Opponent");
  press("One More Game");
  picture("shop/too_few_coins");
  press("Yes");
  picture("shop/shop");
  choose();
  picture("shop/sheet");
  press("Pay");
  EXPECT_EQ(coins(), 220);
  EXPECT_FALSE(player.sees("220")) << "the coins still have to fly";
  picture("shop/bought");
  player.tap("OK");
  // Half a second catches the coins on their way; only when all is settled does the upper bar have
  // to say 220.
  player.step(0.5);
  picture("shop/coins_fly");
  EXPECT_TRUE(player.sees("itemImage"));
  player.settle();
  EXPECT_TRUE(player.sees("220"));
  leave();
  server.opponents(true);
  // Leaving the shop may end where Random Opponent is already offered, so New Game is pressed only
  // when it is needed.
  if (!player.sees("Random Opponent")) press("New Game");
  press("Random Opponent");
  press("One More Game");
  player.see("Board");
  EXPECT_EQ(coins(), 220 - AppConstants::extraGameCost);
}

TEST_P(Shop, SellsAgainWhenTheGameHasBegunAnewDuringAPurchase) {
  openShop();
  // A reply takes 0.3 seconds and the player leaves after 0.1, so the purchase is still under way
  // when the game begins anew.
  server.answerAfter(0.3);
  player.tap("200 عملة");
  player.step(0.1);
  leaveFor(95);
  server.answerAfter(0);
  seeMainScreen();
  // This start was the game's own and didn't go through restart of the fixture, so the market has
  // to be set again.
  AppConstants::market = GetParam();
  openShop();
  choose();
  // Both a cancelled and a paid purchase must work now: the one that was cut off must not keep the
  // shop busy.
  press("Cancel Payment");
  press("OK");
  choose();
  press("Pay");
  press("OK");
  EXPECT_TRUE(player.sees("Coin_Packets"));
}

TEST_P(Shop, EveryOutcomeOfAPaymentLeavesThePlayerWithWhatIsPaid) {
  const int before = coins();
  server.refuse("/phone_store/products");
  openShop();
  server.refuse("");  // the store is there again while the shop is open
  // While the game server refuses init, the choice can't lead to a payment. Choosing the same
  // package once more must then reach the sheet.
  refuse("/v2/payments/init", [&] { choose(); });
  choose();
  press("Cancel Payment");
  EXPECT_TRUE(player.sees("Prandel_Purchase_Error_UserCancelled"));
  press("OK");
  choose();
  leaveFor(600);  // for the card
  EXPECT_TRUE(player.sees("PaymentSheet"));
  leave();  // the back key cancels, too
  press("OK");
  EXPECT_EQ(coins(), before);

  // The store has the money, but the game server's word is lost: the next purchase is this one.
  server.loseReply("/v2/payments/verify");
  choose();
  press("Pay");
  EXPECT_TRUE(player.sees("network error"));
  press("OK");
  EXPECT_EQ(coins(), before);
  choose();
  // The package is already paid, so choosing it again must ask for no money and only fetch the 200
  // coins.
  EXPECT_FALSE(player.sees("PaymentSheet"));
  press("OK");
  EXPECT_EQ(coins(), before + 200);

  // It arrives before anything can be tapped, also in another run, and only once.
  server.loseRequest("/v2/payments/verify");
  choose();
  press("Pay");
  // Here the server never got the request, unlike with a lost reply, so a restart alone shows no
  // new coins. Opening the shop sends it again.
  restart();
  EXPECT_EQ(coins(), before + 200);
  // The first visit brings the 200 coins; the second must find the same before + 400.
  for (int visit = 0; visit < 2; ++visit) {
    openShop();
    EXPECT_EQ(coins(), before + 400);
    EXPECT_TRUE(player.sees(std::to_string(before + 400)));
    restart();
  }

  // The store doesn't hear that the purchase has arrived.
  openShop();
  // The coins are given although the store has no confirmation. The next visit must neither add
  // them again, so the balance stays at before + 600, nor keep the package from being sold once
  // more.
  server.refuse("/phone_store/confirm");
  choose();
  press("Pay");
  EXPECT_EQ(coins(), before + 600);
  press("OK");
  server.refuse("");
  restart();
  openShop();
  EXPECT_EQ(coins(), before + 600);
  choose();
  EXPECT_TRUE(player.sees("PaymentSheet"));

  // The word about it gets lost, and the player wants something else next: both are to be paid.
  server.loseReply("/v2/payments/verify");
  press("Pay");
  press("OK");
  // The 200 coins still owed are credited first, which makes before + 800, while the sheet for the
  // 500 is already open. Paying that one makes before + 1300.
  press("500 عملة");
  EXPECT_TRUE(player.sees("PaymentSheet"));
  EXPECT_TRUE(player.sees(std::to_string(before + 800)));
  press("Pay");
  press("OK");
  EXPECT_EQ(coins(), before + 1300);
}

// In numbers of its own, which the player reads in words.
TEST_P(Shop, SaysWhatTheStoreHasAgainstAPurchase) {
  // One refusal: the store's request that fails, the number it fails with, and the end of the text
  // key for either market. The question mark stands for an answer the game has no words for.
  struct Case {
    const char *request, *number, *worldwide, *local;
  };
  constexpr Case kCases[] = {
      {"products", "3", "Init_Error_PurchasingUnavailable", "Billing_Unavailable"},
      {"products", "5", "Init_Error_AppNotKnown", "Developer_Error"},
      {"products", "?", "Init_Error_Unknown", "Unknown"},
      {"pay", "4", "Purchase_Error_ProductUnavailable", "Item_Unavailable"},
      {"pay", "6", "Purchase_Error_PaymentDeclined", "Result_Error"},
      {"pay", "7", "Purchase_Error_DuplicateTransaction", "Item_Already_Owned"},
      {"pay", "?", "Purchase_Error_Unknown", "Unknown"},
  };
  for (const auto& [request, number, worldwide, local] : kCases) {
    server.refuse(std::string("/phone_store/") + request, number);
    if (!player.sees("Coin_Packets")) openShop();
    choose();
    // A failure of products shows before there is a sheet, one of pay only after the tap on Pay.
    // So pay with number 6 ends in Prandel_Purchase_Error_PaymentDeclined on Google Play and in
    // NativeIAP_Error_Result_Error on the other market.
    if (player.sees("PaymentSheet")) press("Pay");
    const std::string reason = GetParam() == StoreMarket::GooglePlay
                                   ? std::string("Prandel_") + worldwide
                                   : std::string("NativeIAP_Error_") + local;
    EXPECT_TRUE(player.sees(reason)) << reason;
    press("OK");
  }
}

INSTANTIATE_TEST_SUITE_P(Markets, Shop, testing::Values(StoreMarket::GooglePlay, StoreMarket::Bazaar),
                         [](const auto& market) {
                           // The name becomes part of the test's name, where only letters, digits
                           // and underscores are allowed.
                           return market.param == StoreMarket::Bazaar ? "Local" : "Worldwide";
                         });

// Without a web view the system's browser shows the page.
TEST_P(WebShop, APaymentOnAWebPageArrivesHoweverThePageIsLeft) {
  const int before = coins();
  std::string page;
  // Keeps the address instead of opening it, so that the test can pay in the browser's place.
  const auto opener = std::exchange(Links::opener, [&page](const std::string& address) {
    page = address;
    return true;
  });
  openShop();
  choose();
  picture("shop/ways_to_pay");
  // Leaving the choice between the ways to pay must not open a page.
  leave();
  EXPECT_TRUE(page.empty());
  choose();
  press("ZarinPal");
  ASSERT_NE(page.find("&gateway=ZarinPal"), std::string::npos) << page;
  // Coming back without having paid must bring nothing. The second time the page is paid first,
  // and the same tap brings the 200 coins.
  press("OK");
  EXPECT_EQ(coins(), before) << "not paid yet";
  choose();
  press("ZarinPal");
  // The 8 is the length of "payment=". From payment=42&gateway=ZarinPal this takes 42; without a
  // following ampersand, substr would take all the rest.
  const size_t payment = page.find("payment=") + 8;
  PlayerClient browser(server.settings());
  browser.data("/v2/payments/page/pay",
               {{"payment", page.substr(payment, page.find('&', payment) - payment)}});
  press("OK");
  EXPECT_EQ(coins(), before + 200);
  Links::opener = opener;
}

// A fixture of its own lets the Direct market run this test alone, without those of Shop that
// expect the store's sheet.
INSTANTIATE_TEST_SUITE_P(Markets, WebShop, testing::Values(StoreMarket::Direct));

TEST_F(Customer, EveryWayLeadsToTheShopAndBack) {
  server.setPlayer(me().id, "coins", 20);
  restart();
  server.refuse("/v2/payments/get_store");  // then the catalogues on the device serve
  openShop();
  EXPECT_TRUE(player.sees("200 عملة"));
  picture("shop/of_the_device");
  leave();
  // The server still refuses its catalogue, so once those on the device are empty as well, nothing
  // is left to sell and the shop has to say so.
  for (const char* catalogue : {"ShopPackageDataModel", "BoosterDataModel"})
    FileBytesIO::SaveModel(catalogue, Json::object());
  openShop();
  EXPECT_TRUE(player.sees("No_Packages"));
  picture("shop/empty");
  server.refuse("");
  leave();
  const std::pair<const char*, std::function<void()>> ways[] = {
      {"tab", [&] { press("Shop"); }},
      {"upper bar", [&] { press("Coins"); }},
      {"unlimited games",
       [&] {
         player.scrollTo("Unlimited Games");
         press("Unlimited Games");
         press("Yes");
       }},
      {"link", [&] { DeepLinkManager::onDeepLinkActivated("xeldp://go?ui!shop"), player.settle(); }},
  };
  for (const auto& [way, go] : ways) {
    go();
    EXPECT_TRUE(player.sees("200 عملة")) << way;
    EXPECT_TRUE(player.sees("Coin")) << way;  // the upper bar
    // After this detour a single step back must end at the main screen, with no shop left
    // underneath.
    press("Avatar");
    leave();
    EXPECT_TRUE(player.sees("New Game")) << way;
    EXPECT_FALSE(player.sees("200 عملة")) << way;
  }
}

TEST_F(Customer, PaysWhatAPackageOnSaleSaysItCosts) {
  waitUntil(12, 25);
  server.sales(true);
  restart();
  openShop();
  picture("shop/sale");
  EXPECT_TRUE(player.sees("25٪ " + Localization::GetText("Discount")));
  press("500 عملة");
  // The sheet has to ask for the price of the sale, 6 dirhams; showing the discount in the shop
  // isn't enough.
  EXPECT_TRUE(player.sees("6 درهم") && player.sees("PaymentSheet"));
}

TEST_P(ShopWindow, SellsBoostersForCoinsOncePerTap) {
  server.setPlayer(me().id, "level", 12);  // from which on there are hearts
  restart();
  const int before = coins();
  const std::string name = std::string("shop/") + GetParam().first;
  // The booster's text comes from the catalogue of the same language, so one test finds it in all
  // three. The file is read from the source folder, which must be there when the test runs.
  const auto catalogue =
      Json::parse(*Files::read(SOURCE_DIR "/assets/LocalData/" + std::string(GetParam().second)));
  const std::string booster = (*catalogue)["new_boosters"][0]["description"].toText();
  const auto buy = [&] {
    player.scrollTo(booster);
    press(booster);
    press("Yes");
    press("OK");
  };
  openShop();
  picture(name);
  player.scrollTo(booster);
  press(booster);
  picture(name + "_ask");
  // For a purchase with coins, init is already the payment. The server has taken 60 coins while
  // the player sees an error, and the second try must finish the same purchase, at before - 60 and
  // not before - 120.
  server.loseReply("/v2/payments/init");
  press("Yes");
  EXPECT_TRUE(player.sees("network error"));
  press("OK");
  press(booster);
  press("Yes");
  press("OK");
  EXPECT_EQ(coins(), before - 60);
  EXPECT_TRUE(player.sees(std::to_string(before - 60)));
  player.scrollTo(Localization::GetText("IN_USE"));
  picture(name + "_boosted");
  // A booster in use can't be bought a second time, so the tap must not lead to a purchase.
  press("IN_USE");
  EXPECT_FALSE(player.sees("Purchase"));
  restart();
  EXPECT_EQ(me().booster.ID, 1);
  EXPECT_TRUE(me().booster.IsActive);
  openShop();
  player.scrollTo(Localization::GetText("IN_USE"));
  // The booster lasts an hour, and its mark must go while the shop stays open.
  pass(3600);
  player.settle();
  EXPECT_FALSE(player.sees("IN_USE"));
  restart();
  openShop();

  server.loseReply("/v2/payments/init");
  // The OK in buy closes the error this time, so the server has sold a booster that the game
  // doesn't know of. The restart shows the lower balance, before - 120, and the buy after it must
  // be a new purchase for another 60, not a repetition of this one.
  buy();
  pass(3600);
  restart();
  EXPECT_EQ(coins(), before - 120);
  openShop();
  buy();
  EXPECT_EQ(coins(), before - 180) << "whoever has seen that the last one was paid wants another";
  EXPECT_TRUE(me().booster.IsActive);
}

INSTANTIATE_TEST_SUITE_P(Languages, ShopWindow,
                         testing::Values(std::pair("ar", "Booster.json"), std::pair("fa", "Booster-fa.json"),
                                         std::pair("en", "Booster-en.json")),
                         [](const auto& edition) { return edition.param.first; });
