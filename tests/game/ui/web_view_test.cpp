/*
 * Opens real web pages from a local TLS server in the game's web view and checks what the game
 * hears of them. The server is made first, because its port goes into the settings, and the
 * settings are in use before the game loop starts. A page's final address travels through a
 * callback into a list, while the tests turn the loop until the awaited change has come. They need
 * the separate web program and a virtual display, and are skipped without them.
 */
#include <SDL.h>

#include "engine/game_loop.h"
#include "engine/image.h"
#include "platform/link_activation.h"
#include "platform/links.h"
#include "platform/share_sheet.h"
#include "server/net/https.h"
#include "support/display.h"
#include "support/services_fixture.h"
#include "ui/deep_link_manager.h"
#include "ui/web_view.h"

namespace velmora {
namespace {

// Pages with links, over real TLS.
class PageServer {
 public:
  // Port 0 lets the system pick a free one, which port() reads back. The handler holds this, so a
  // PageServer must stay where it was made.
  explicit PageServer(const server::Authority& authority)
      : https_(authority, 0, [this](const auto& request) { return page(request.path); }) {}
  std::string address(const std::string& path) const { return "https://localhost:" + port() + path; }

 private:
  std::string port() const { return std::to_string(https_.port()); }
  // Just /old redirects; other paths give the same page with their own path printed on it. The ids
  // of the links are what the tests click on.
  server::Https::Reply page(const std::string& path) const {
    if (path == "/old") return {302, "", "", {{"Location", "/paid?result=%7B%7D"}}};
    return {200, "text/html",
            "<html dir=rtl><meta charset=utf-8><body style='font:12vw sans-serif'><h1>أهلا</h1>" + path +
                "<p><a id=next href=/next>التالي</a><p><a id=last href=/last>الأخير</a>"
                "<p><a id=game href='xeldp://go?ui!shop'>المتجر</a><p><a id=file "
                "href='file:///etc/passwd'>ملف</a><p><a id=dead href='http://localhost:" +
                port() + "'>لا شيء</a>"};  // without TLS nobody answers there
  }

  server::Https https_;
};

// Members are destroyed in reverse order, so the loop with its window goes before the server and
// the display. The list and the counter go even earlier, although the callbacks write to them;
// that is why TearDown removes the views first.
struct WebPages : testing::Test {
  TemporaryFolder folder;
  std::unique_ptr<Display> display;
  std::unique_ptr<PageServer> pages;
  std::unique_ptr<GameLoop> loop;
  std::vector<std::string> loaded;
  int errors = 0;

  void SetUp() override {
    if (!Files::exists(BUILD_DIR "/velmora-web")) GTEST_SKIP() << "built without WebKit";
    display = std::make_unique<Display>();
    if (display->name.empty()) GTEST_SKIP() << "there is no Xvfb";

    Files::setHome(folder.path());
    const server::Authority authority(folder / "keys");
    Json values = Settings::fresh();
    values.set("tls.authorityFile", authority.authorityFile);
    pages = std::make_unique<PageServer>(authority);
    values.set("links.site", pages->address(""));
    Settings::use(values);
    loop = std::make_unique<GameLoop>(std::make_unique<Window>("Velmora"));
  }
  void TearDown() override {
    Stage::get().destroyEverything();
    // TearDown also runs after a skipped SetUp, when there is no loop yet.
    if (loop) loop->tick(0);
  }

  WebView* open(const std::string& path) {
    return WebView::Open(pages->address(path), {.OnLoadedCallback =
                                                    [this](const std::string& address) {
                                                      const std::string site = pages->address("");
                                                      loaded.push_back(address.starts_with(site)
                                                                           ? address.substr(site.size())
                                                                           : address);
                                                    },
                                                .OnErrorCallback = [this](const std::string&) { ++errors; }});
  }
  // Gives up after 3000 rounds of 10 ms, at least 30 seconds of real time. The web program works
  // on its own, so real waiting is needed besides the loop's ticks. A failed assertion leaves this
  // function, not the test that called it.
  void waitFor(const char* what, const std::function<bool()>& holds) {
    for (int i = 0; i < 3000 && !holds(); ++i) {
      loop->tick(0.01);
      SDL_PumpEvents();
      SDL_Delay(10);
    }
    ASSERT_TRUE(holds()) << what;
  }
  void follow(const char* link) {
    // Counted before the click, so that the page already there is not taken for the new one.
    const size_t before = loaded.size();
    NativeWebView::Instance()->run("document.getElementById('" + std::string(link) + "').click()");
    waitFor(link, [&] { return loaded.size() > before; });
  }
};

TEST_F(WebPages, ReportTheirFinalAddressAndGoBackOneByOne) {
  auto* view = open("/old?a=b c");
  ASSERT_TRUE(view);
  waitFor("the first page", [&] { return !loaded.empty(); });
  EXPECT_EQ(loaded.back(), "/paid?result=%7B%7D");
  follow("next");
  follow("last");
  // The way back leads to the target of the redirect and not to /old, which is no page of its own
  // in the history.
  for (const char* expected : {"/next", "/paid?result=%7B%7D"}) {
    view->OnBackPressed();
    waitFor(expected, [&] { return loaded.back() == expected; });
  }
  EXPECT_TRUE(view->alive());
  // Nothing lies before the first page, so this press closes the view.
  view->OnBackPressed();
  EXPECT_FALSE(Stage::get().find("WebViewToolbar"));
}

// Such as an advert, or the way back would lie hidden under it.
TEST_F(WebPages, LieOverTheWindowThatLedToThem) {
  ShareSheet::share("text");
  auto* view = open("/page");
  ASSERT_TRUE(view);
  EXPECT_GT(view->node().need<Canvas>().order(), Stage::get().find("ShareSheet")->need<Canvas>().order());
}

TEST_F(WebPages, LeadBackFromALinkThatFails) {
  auto* view = open("/page");
  waitFor("the page", [&] { return !loaded.empty(); });
  NativeWebView::Instance()->run("document.getElementById('dead').click()");
  // Both must hold before going back: with no history yet, the press would close the view instead
  // of returning to the page.
  waitFor("the error", [&] { return errors == 1 && NativeWebView::Instance()->canGoBack(); });
  EXPECT_EQ(loaded.size(), 1u);
  view->OnBackPressed();
  EXPECT_TRUE(view->alive());
  waitFor("the page again", [&] { return loaded.size() == 2; });
  EXPECT_EQ(loaded[0], loaded[1]);
  view->OnBackPressed();
  EXPECT_FALSE(Stage::get().find("WebViewToolbar"));
}

TEST_F(WebPages, ReachTheGameByItsLinksAlone) {
  int opened = 0;
  DeepLinkManager::AddUI("shop", [&opened] { ++opened; });
  open("/page");
  waitFor("the page", [&] { return !loaded.empty(); });
  NativeWebView::Instance()->run("document.getElementById('file').click()");
  NativeWebView::Instance()->run("document.getElementById('game').click()");
  waitFor("the order", [&] { return opened > 0; });
  EXPECT_FALSE(Stage::get().find("WebViewToolbar"));
  // Two entries, the page and the game link: the link to a file was clicked first but never
  // reported.
  EXPECT_EQ(loaded.size(), 2u) << Json(loaded[1]).dump();
  EXPECT_EQ(loaded.back(), "xeldp://go?ui!shop");

  open("/page");
  LinkActivation::begin("xeldp://go?ui!shop");  // from outside
  // The link came before Start and is still carried out: opened rises from 1 to 2, and the page
  // lying open is closed.
  DeepLinkManager::Start(Stage::get().root().add("main").add<Image>());
  EXPECT_EQ(opened, 2);
  EXPECT_FALSE(Stage::get().find("WebViewToolbar"));
}

TEST_F(WebPages, NeedNoProxyForThisMachine) {
  // Set before the page is opened. The page can arrive only if the proxy is left out for
  // localhost.
  const Variable proxy("https_proxy", "http://localhost:1");  // where nobody answers
  open("/page");
  waitFor("the page", [&] { return !loaded.empty(); });
}

TEST_F(WebPages, CloseWhenTheirProgramEnds) {
  int left = 0;
  // The game's own window is already open on the real display, so this affects just the web
  // program started next. Its end must be told through the same callback as a way back, once.
  const Variable nowhere("DISPLAY", "none");  // it ends at once
  ASSERT_TRUE(WebView::Open(pages->address("/page"), {.OnBackCallback = [&left] { ++left; }}));
  waitFor("the way back", [&] { return left == 1; });
  EXPECT_FALSE(Stage::get().find("WebViewToolbar"));
}

}  // namespace
}  // namespace velmora
