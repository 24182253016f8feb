/*
 * Tests a payment from both ends. The first test goes through a whole payment with a local server,
 * a real window and a web view, and presses the page's own button by script; the second feeds
 * addresses to the function that finds a payment's result in them. The first needs WebKit and a
 * virtual display and is skipped where either is missing.
 */
#include "engine/game_loop.h"
#include "features/shop/payment/direct_payment_page.h"
#include "support/display.h"
#include "support/model_client.h"
#include "ui/app_link.h"
#include "ui/web_view.h"

namespace velmora {
namespace {

TEST(PaymentPage, IsServedInsideTheGameAndEndsWithWhatThePlayerHas) {
  if (!Files::exists(BUILD_DIR "/velmora-web")) GTEST_SKIP() << "built without WebKit";
  const Display display;
  if (display.name.empty()) GTEST_SKIP() << "there is no Xvfb";
  // Locals are destroyed in reverse order, so the loop and the client are gone before the server
  // and the folder that they were given.
  LocalServer server;
  TemporaryFolder home;
  ModelClient client(home.path(), server.settings());
  GameLoop loop(std::make_unique<Window>("Velmora"));
  const Json opened = client
                          .post(AppConstants::paymentBaseUrl + "/payments/init",
                                {{"payment_gateway", 7}, {"package_id", "coins_200"}}, "init")
                          .value();
  Json paid;
  DirectPaymentPage::OpenPaymentUrl(
      opened["data"]["pay_url"].toText() + "&gateway=ZarinPal",
      [&paid](const Json& result) { paid = result; }, [](const std::string& why) { ADD_FAILURE() << why; });
  ASSERT_TRUE(Stage::get().find("WebViewToolbar"));
  EXPECT_GT(appLink.outlastingScreens, 0) << "the bank's code may be in another app";
  // At most 3000 turns with a wait of 0.01 seconds, so about half a minute for the page to load
  // and pay; the loop ends as soon as the callback has filled in the result.
  for (int i = 0; i < 3000 && paid.isNull(); ++i) {
    loop.tick(0.01);
    // Runs on every turn, but taps once: click() returns undefined, its negation is true, and
    // window.tapped then blocks the next turns. Before the price has a text nothing is tapped.
    NativeWebView::Instance()->run(  // once the page says what it costs
        "if (document.querySelector('section:not([hidden]) .price')?.textContent && !window.tapped)"
        "  window.tapped = !document.querySelector('section:not([hidden]) .pay').click()");
    MainThread::wait(0.01);
  }
  // The client's own amount is still the one from before the payment, hence the 200 on top.
  EXPECT_EQ(paid["coins"].toInt(0), client.me().coin->amount + 200);
  EXPECT_FALSE(Stage::get().find("WebViewToolbar"));
}

// Its pages lead to banks and others, whose addresses say whatever they like.
TEST(PaymentPage, BelievesOnlyTheSiteThatWasOpened) {
  const std::string site = "https://pay.example:5443", opened = site + "/pages/payment.html?lang=ar";
  // An empty text means that no result is taken. With two results in one address the first counts,
  // so {} wins over the 9 coins behind it. Scheme, host and port must all match: a longer host
  // that merely begins with the site's text is another site.
  const std::pair<std::string, const char*> cases[] = {
      {site + "/done?result=%7B%22coins%22%3A120%7D", "{\"coins\":120}"},
      {site + "/done?result=%7B%7D?result=%7B%22coins%22%3A9%7D", "{}"},
      {site + "/bank?back=https%3A%2F%2Fpay.example%3Fresult%3D%7B%7D", ""},
      {"https://pay.example:5443.evil.example/?result=%7B%7D", ""},
      {"https://bank.example/?result=%7B%7D", ""},
      {"http://pay.example:5443/?result=%7B%7D", ""},
  };
  for (const auto& [address, result] : cases)
    EXPECT_EQ(DirectPaymentPage::ResultIn(address, opened), result) << address;
  // Even the opened site itself gives no result when it was opened over plain http.
  EXPECT_EQ(DirectPaymentPage::ResultIn("http://a/?result=1", "http://a/"), "");
}

}  // namespace
}  // namespace velmora
