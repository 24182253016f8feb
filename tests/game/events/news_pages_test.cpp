#include "core/main_thread.h"
#include "engine/game_loop.h"
#include "features/settings/deep_link_manager.h"
#include "features/settings/web_view.h"
#include "support/display.h"
#include "support/model_client.h"

namespace velmora {
namespace {

TEST(NewsPages, LeadFromTheWebViewBackIntoTheGame) {
  if (!Files::exists(BUILD_DIR "/velmora-web")) GTEST_SKIP() << "built without WebKit";
  const Display display;
  if (display.name.empty()) GTEST_SKIP() << "there is no Xvfb";
  LocalServer server;
  TemporaryFolder home;
  const ModelClient client(home.path(), server.settings());
  GameLoop loop(std::make_unique<Window>("Velmora"));
  std::string reached;
  DeepLinkManager::AddUI("newgame", [&reached] { reached = "newgame"; });
  DeepLinkManager::AddUI("friends", [&reached] { reached = "friends"; });
  for (const std::string& language : {"ar", "fa", "en"})
    for (const auto& [page, goal] :
         {std::pair("news", "newgame"), std::pair("riddle_night", "friends"), std::pair("quiz_week", "newgame")}) {
      reached.clear();
      bool loaded = false;
      WebView::Open(Settings::text("server.mena") + "/pages/" + language + "/" + page + ".html?username=Samira",
                    {.OnLoadedCallback = [&loaded] { loaded = true; }});
      for (int i = 0; i < 3000 && reached.empty(); ++i) {
        loop.tick(0.01);
        if (loaded && i % 20 == 0)
          NativeWebView::Instance()->run("document.querySelector('section[lang=" + language +
                                         "]:not([hidden]) a').click()");
        MainThread::wait(0.01);
      }
      EXPECT_EQ(reached, goal) << language << " " << page;
      EXPECT_FALSE(Stage::get().find("WebViewToolbar"));
    }
}

}  // namespace
}  // namespace velmora
