#pragma once
#include <gtest/gtest.h>

#include <condition_variable>
#include <map>
#include <mutex>

#include "content/asset_update_manager.h"
#include "server/net/https.h"
#include "support/services_fixture.h"

namespace velmora {

// A picture server of the test's own, over real TLS. What it sends is set while it runs.
class PictureServer {
 public:
  struct Answer {
    std::string body;
    int status = 200;
    bool cutOff = false;  // the connection breaks in the middle of the body
  };

  explicit PictureServer(const server::Authority& authority)
      : https_(authority, 0, [this](const auto& request) -> std::optional<server::Https::Reply> {
          const Answer answer = take(request.path);
          server::Https::Reply reply{answer.status, "image/png", answer.body};
          if (!answer.cutOff) return reply;
          reply.headers = {{"Content-Length", std::to_string(2 * answer.body.size())},
                           {"Connection", "close"}};
          return reply;
        }) {}
  ~PictureServer() { hold(false); }

  std::string address(const std::string& path) const {
    return "https://localhost:" + std::to_string(https_.port()) + path;
  }
  void put(const std::string& path, Answer answer) {
    std::lock_guard guard(lock_);
    answers_[path] = std::move(answer);
  }
  // A slow server: requests wait until it is let go.
  void hold(bool held) {
    std::lock_guard guard(lock_);
    held_ = held;
    changed_.notify_all();
  }
  std::vector<std::string> asked() {
    std::lock_guard guard(lock_);
    return asked_;
  }

 private:
  Answer take(const std::string& path) {
    std::unique_lock guard(lock_);
    asked_.push_back(path);
    changed_.wait(guard, [this] { return !held_; });
    const auto found = answers_.find(path);
    return found == answers_.end() ? Answer{"<html>not here</html>", 404} : found->second;
  }

  std::mutex lock_;
  std::condition_variable changed_;
  std::map<std::string, Answer> answers_;
  std::vector<std::string> asked_;
  bool held_ = false;
  server::Https https_;
};

// The Arabic edition on a fresh device that trusts the picture server.
struct ContentTest : GameParts {
  struct Keys {
    TemporaryFolder folder;
    server::Authority authority{folder.path().string()};
  };
  static const Keys& keys() {
    static const Keys made;
    return made;
  }

  Node& root = stage.root().add("Test");
  AssetUpdateManager& manager() { return AssetUpdateManager::Instance(); }

  ContentTest() {
    Json settings = Settings::fresh();
    settings.set("tls.authorityFile", keys().authority.authorityFile);
    Settings::use(settings);
    AppConstants::SetLanguageValue(Localization::currentLanguage);
  }
  void reload() {
    stage.destroyEverything();
    player.step();
  }
  Image& image() { return root.add("picture").add<Image>(); }
};

}  // namespace velmora
