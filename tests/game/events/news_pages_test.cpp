/*
 * Opens pages of a local server in the real web view and checks that their links lead back into
 * the game. The fixture registers two link targets that merely write their name into `reached`.
 * `follow` opens a page, turns the game loop and runs a script that clicks the link once it is
 * there; the tests then compare `reached` with the target they expect.
 */
#include "core/clock.h"
#include "core/main_thread.h"
#include "engine/game_loop.h"
#include "support/display.h"
#include "support/model_client.h"
#include "ui/deep_link_manager.h"
#include "ui/web_view.h"

namespace velmora {
namespace {

struct NewsPages : testing::Test {
  const Display display;
  LocalServer server;
  TemporaryFolder home;
  // Built from `home` and `server`, so it has to be declared after them: members are initialised
  // in the order of declaration.
  const ModelClient client{home.path(), server.settings()};
  std::unique_ptr<GameLoop> loop;
  std::string reached;  // in the game, by a link of the page

  void SetUp() override {
    if (!Files::exists(BUILD_DIR "/velmora-web")) GTEST_SKIP() << "built without WebKit";
    if (display.name.empty()) GTEST_SKIP() << "there is no Xvfb";
    loop = std::make_unique<GameLoop>(std::make_unique<Window>("Velmora"));
    for (const char* goal : {"newgame", "friends"})
      DeepLinkManager::AddUI(goal, [this, goal] { reached = goal; });
  }
  // Looks for the link in that page again and again, and follows it once: the next page would hear of another
  // time.
  void follow(const std::string& page, const std::string& link) {
    const std::string script = "if (!window.followed && (window.followed = " + link + ")) followed.click()";
    reached.clear();
    bool loaded = false;
    WebView::Open(Settings::text("server.mena") + "/pages/" + page,
                  {.OnLoadedCallback = [&loaded] { loaded = true; }});
    // At most 3000 turns with a wait of 0.01 seconds, so about half a minute passes before a
    // missing link leaves `reached` empty.
    for (int i = 0; i < 3000 && reached.empty(); ++i) {
      loop->tick(0.01);
      if (loaded && i % 20 == 0) NativeWebView::Instance()->run(script);
      MainThread::wait(0.01);
    }
  }
};

TEST_F(NewsPages, LeadFromTheWebViewBackIntoTheGame) {
  for (const std::string& language : {"ar", "fa", "en"})
    for (const auto& [page, goal] : {std::pair("news", "newgame"), std::pair("riddle_night", "friends"),
                                     std::pair("quiz_week", "newgame")}) {
      follow(language + "/" + page + ".html?username=Samira",
             "document.querySelector('section[lang=" + language + "]:not([hidden]) a')");
      EXPECT_EQ(reached, goal) << language << " " << page;
      EXPECT_FALSE(Stage::get().find("WebViewToolbar"));
    }
}

// This machine's clock is four days behind the server's.
TEST_F(NewsPages, AskAQuestionADayWhateverThePhonesClockSays) {
  server.letPass(4 * 86400);
  // The server is four days ahead, so a start two days less a minute from now lies two days and a
  // minute behind it. The third day has begun there, hence three questions, while by this
  // machine's clock the quiz has not even started.
  follow("en/quiz_week.html?start=" + std::to_string(Clock::unixSeconds() + 2 * 86400 - 60),
         "document.querySelectorAll('section:not([hidden]) details:not([hidden])').length === 3 && "
         "document.querySelector('section:not([hidden]) a')");
  EXPECT_EQ(reached, "newgame");
}

}  // namespace
}  // namespace velmora
