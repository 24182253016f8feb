/*
 * Gives client tests a signed-in player by setting process-wide state: home folder, settings,
 * texts, clock, game link and log listener. The installation's settings are built once and shared,
 * while the fixture points the rest at its own members before each test. The destructor undoes
 * this in an order that matters, because the hooks capture the fixture. Tests then drive the stage
 * frame by frame and read back the recorded events and log lines.
 */
#pragma once
#include <gtest/gtest.h>

#include <algorithm>
#include <mutex>

#include "config/market_links.h"
#include "core/cipher/base64.h"
#include "core/cipher/payload_cipher.h"
#include "core/clock.h"
#include "core/files.h"
#include "core/localization.h"
#include "core/log.h"
#include "core/main_thread.h"
#include "core/settings.h"
#include "engine/stage.h"
#include "engine/wall.h"
#include "net/game_link.h"
#include "net/message_pipe.h"
#include "net/token_store.h"
#include "server/net/authority.h"
#include "temporary_folder.h"

namespace velmora {

// What one installation has for good, whichever test runs: keys, certificates and the folder that they lie
// in.
struct Keys {
  TemporaryFolder folder;
  // Needs the folder's path, so it is declared after the folder: members are built in this order
  // and destroyed in reverse.
  server::Authority authority{folder.path().string()};
  Json settings = Settings::fresh();

  Keys() {
    auto password = settings["tls.clientCertificatePassword"].toText();
    PayloadCipher cipher({settings["cipher.keyPart"].toText(), settings["cipher.saltPart"].toText(),
                          settings["cipher.initText"].toText()});
    settings.set("tls.clientCertificate",
                 cipher.XorTransform(Base64::encode(authority.clientContainer(password)),
                                     settings["tls.clientCertificateKey"].toText()));
    settings.set("tls.authorityFile", authority.authorityFile);
    for (const char* region : {"server.mena", "server.europe", "server.iran"})
      settings.set(region, "https://nowhere:1");
    settings.set("mqtt.international", "127.0.0.1");
    settings.set("mqtt.regional", "127.0.0.1");
  }
  static const Keys& get() {
    static const Keys keys;
    return keys;
  }
};

// Listens to events.
struct Listener : Component {
  void on(const Json& event) { heard.push_back(event); }
  std::vector<Json> heard;
};

// A player of the Arabic edition in Cairo, on an installation of their own and an empty stage.
struct SignedInPlayer : testing::Test {
  TemporaryFolder home;
  Stage& stage = Stage::get();
  // The hook below reads this at each call, so a test may change it midway.
  int64_t playerId = 42;
  std::vector<std::pair<std::string, Form>> events;  // of analytics

  SignedInPlayer() {
    Files::setHome(home.path());
    Settings::use(Keys::get().settings);
    Localization::textResource = [](std::string_view name) {
      auto path = SOURCE_DIR "/assets/" + std::string(name);
      auto text = Files::read(path + ".json");
      return text ? text : Files::read(path + ".csv");
    };
    Clock::hold(1'700'000'000'000, "Africa/Cairo");
    AppConstants::Initialize();
    // Reads the market from AppConstants, so Initialize has to run first.
    MarketLinks::SetMarket(AppConstants::market);
    MarketLinks::DetectDevice();
    AppConstants::SetPathsForLanguage(Localization::currentLanguage);
    gameLink = {};
    gameLink.playerId = [this] { return playerId; };
    gameLink.logEvent = [this](const std::string& name, const Form& parameters) {
      events.emplace_back(name, parameters);
    };
    Log::listen([this](LogKind, const std::string& line) {
      std::lock_guard guard(logLock_);
      log_.push_back(line);
    });
  }
  ~SignedInPlayer() override {
    MessagePipe::DestroyMessagePipe();
    Network::SetJwtToken("", "");
    stage.destroyEverything();
    frame();
    // This listener and the hooks capture the fixture, so they go before its members do.
    Log::listen(nullptr);
    gameLink = {};
    Clock::release();
    Files::setHome("");
  }

  void frame() {
    stage.frame(0);
    stage.endFrame();
  }
  // Frames go on until it holds; false after ten seconds.
  template <class Condition>
  bool waitFor(Condition condition) {
    // A steady clock, since the game's own clock is held still. The condition is tested before the
    // first frame, so one that already holds costs no frame.
    auto end = std::chrono::steady_clock::now() + std::chrono::seconds(10);
    while (!condition()) {
      if (std::chrono::steady_clock::now() > end) return false;
      MainThread::wait(0.02);
      frame();
    }
    return true;
  }
  // Counts lines, not occurrences: a line with the part in it twice counts once. The lock is the
  // one that the listener takes while it adds lines.
  int logged(std::string_view part) {
    std::lock_guard guard(logLock_);
    return static_cast<int>(std::ranges::count_if(
        log_, [&](const std::string& line) { return line.find(part) != std::string::npos; }));
  }

 private:
  std::mutex logLock_;
  std::vector<std::string> log_;
};

}  // namespace velmora
