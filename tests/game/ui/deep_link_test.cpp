/*
 * Checks which handler a deep link runs, which web addresses may be opened, and how links from
 * outside wait for a listener. DeepLinkManager splits a link into a key and a value and calls what
 * was registered for that key; web pages end at Links::opener. The fixture puts its own opener
 * there and collects the addresses, so no real browser starts and a test can compare them.
 */
#include "app/floors.h"
#include "engine/image.h"
#include "platform/ads.h"
#include "platform/link_activation.h"
#include "platform/links.h"
#include "support/services_fixture.h"
#include "ui/deep_link_manager.h"
#include "ui/support_link.h"
#include "ui/web_view.h"

namespace velmora {
namespace {

struct DeepLinks : GameParts {
  // Read before the constructor's body replaces it. The replacement captures this, so the
  // destructor has to put the old opener back before the fixture is gone.
  const decltype(Links::opener) opener = Links::opener;
  std::vector<std::string> opened;  // in the system's browser

  DeepLinks() {
    Links::opener = [this](const std::string& address) {
      // Cuts off cachebust and what follows, but keeps the ? or & before it. In an address without
      // that word find gives npos, and the whole address is kept.
      opened.push_back(address.substr(0, address.find("cachebust")));
      return true;
    };
  }
  ~DeepLinks() override { Links::opener = opener; }
};

TEST_F(DeepLinks, RunTheOrderOfTheirKey) {
  std::string told;
  auto &gone = stage.root().add("gone").add<Image>(), &page = stage.root().add("page").add<Image>();
  DeepLinkManager::AddOrder("gift", {&gone, [&told](Image&) { told += "gone"; }});
  gone.node().destroy();
  // The image of the first handler is destroyed, so this one takes over the key. The next handler
  // finds the key held by a living image and never runs.
  DeepLinkManager::AddOrder("gift",
                            {&page, [&told](Image&, const std::string& code) { told += code + "."; }});
  DeepLinkManager::AddOrder("gift", {&page, [&told](Image&) { told += "second"; }});
  DeepLinkManager::AddUI("shop", {&page, [&told](Image&) { told += "shop."; }});
  // Only the first order of a link counts, and only its first value: gift!A2!more gives A2, and
  // gift!A3?gift!A4 gives A3. Keys are case-sensitive.
  for (const char* link :
       {"xeldp://go?gift!A1", "xeldp://go?gift!A2!more", "xeldp://go?gift!A3?gift!A4", "xeldp://go?ui!shop",
        // None of these is an order.
        "", "xeldp://go", "xeldp://go?", "xeldp://go?gift", "xeldp://go?Gift!A5", "xeldp://go?ui!nothing",
        "?!"})
    DeepLinkManager::onDeepLinkActivated(link);
  EXPECT_EQ(told, "A1.A2.A3.shop.");
}

TEST_F(DeepLinks, OpenPagesOfTheGamesOwnSitesOnly) {
  Json values = Settings::fresh();
  values.set("links.site", "https://velmora.example");
  for (auto name : {"server.mena", "server.europe", "server.iran"})
    values.set(name, "https://localhost:5443");
  Settings::use(values);
  // Near misses: another scheme, a host that merely begins with the site's name, the site as user
  // part or in the path, a missing port, nothing at all.
  for (const char* address :
       {"http://velmora.example/a", "https://velmora.example.evil.example/",
        "https://velmora.example@evil.example/", "https://evil.example/https://velmora.example",
        "file:///etc/passwd", "https://localhost/", ""})
    DeepLinkManager::onDeepLinkActivated(std::string("xeldp://go?web!") + address);
  EXPECT_EQ(opened, std::vector<std::string>{});
  DeepLinkManager::onDeepLinkActivated("xeldp://go?web!https://velmora.example/news");
  DeepLinkManager::onDeepLinkActivated("xeldp://go?web!https://localhost:5443/");
  EXPECT_EQ(opened, (std::vector<std::string>{"https://velmora.example/news?", "https://localhost:5443/?"}));
}

// Help, adverts and channels lead to the game's own sites, whose certificate a browser may not trust. Tests
// have no web view: a browser takes its place, and the player is told.
TEST_F(DeepLinks, OnlyOtherSitesNeedABrowser) {
  connectFloors();
  Json values = Settings::fresh();
  values.set("links.site", "https://velmora.example").set("links.faqInternational", "/help?");
  for (auto name : {"server.mena", "server.europe", "server.iran"})
    values.set(name, "https://localhost:5443");
  Settings::use(values);
  // The flag tells whether the player must be told that the page is in the browser, which holds
  // for the game's own sites.
  const std::pair<std::function<void()>, bool> links[] = {
      {[] { Links::open("https://store.example/velmora"); }, false},
      {[] { Links::open("mailto:a@b.example"); }, false},
      {[] { Utils::OpenSupportLink(); }, true},
      {[] { NativeAd{.address = "https://localhost:5443/pages/gift"}.follow(); }, true}};
  for (const auto& [follow, inGame] : links) {
    opened.clear();
    follow();
    player.settle();
    EXPECT_EQ(opened.size(), 1u);
    EXPECT_EQ(player.sees("Page_In_Browser"), inGame) << opened[0];
    if (inGame) player.tap("OK");
    player.settle();
  }
}

TEST_F(DeepLinks, ReachTheGameFromOutsideAlsoBeforeItsMainScreen) {
  std::string heard;
  EXPECT_FALSE(LinkActivation::handOver("xeldp://go?ui!nobody"));
  // This link waits for the first listener and reaches it within the call of listen. One that is
  // handed over later takes some time, hence the waitFor.
  LinkActivation::begin("first ");
  LinkActivation::listen([&heard](const std::string& link) { heard += link; });
  EXPECT_EQ(heard, "first ");
  EXPECT_TRUE(LinkActivation::handOver("second"));
  player.waitFor([&] { return heard == "first second"; }, "the link");

  heard.clear();
  LinkActivation::listen({});
  EXPECT_TRUE(LinkActivation::handOver("third"));
  // Listens for a moment and stops again if nothing came, so that the link can arrive while nobody
  // listens and has to be kept until the next try.
  const auto isKept = [&] {
    LinkActivation::listen([&heard](const std::string& link) { heard += link; });
    if (heard.empty()) LinkActivation::listen({});
    return !heard.empty();
  };
  player.waitFor(isKept, "the link");
  EXPECT_EQ(heard, "third");
  // The listener refers to heard, which ends with this test.
  LinkActivation::listen({});
}

// Where pages can't be shown inside the game.
TEST_F(DeepLinks, PagesOpenInTheBrowserAndTheGameSaysSo) {
  int left = 0;
  // False means that no web view was opened. The callback still runs, once, but not before the
  // player has confirmed the notice.
  EXPECT_FALSE(WebView::Open("https://velmora.example/a b?c=d", {.OnBackCallback = [&left] { ++left; }}));
  // The space is escaped, and since the address already has a query, & is appended; an address
  // without one gets ?.
  EXPECT_EQ(opened, std::vector<std::string>{"https://velmora.example/a%20b?c=d&"});
  player.settle();
  EXPECT_TRUE(player.sees("Page_In_Browser"));
  EXPECT_EQ(left, 0);
  player.tap("OK");
  player.settle();
  EXPECT_EQ(left, 1);
  EXPECT_FALSE(player.sees("Page_In_Browser"));
  EXPECT_EQ(player.errors(), std::vector<std::string>{});
}

}  // namespace
}  // namespace velmora
