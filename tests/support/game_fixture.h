#pragma once
#include <gtest/gtest.h>

#include <functional>

#include "support/local_server.h"
#include "support/phone.h"
#include "support/player_client.h"

namespace velmora {

// The whole game on a device of its own, with somebody before it and the real server behind it. Other people
// play by PlayerClient, or by SecondPhone:
//
//   TEST_F(Game, ...) {
//     signUp();                           a new guest stands on the main screen
//     player.tap("Play");
//     PlayerClient friend_(server.settings());
//     friend_.signUp();
//   }
//
// A test fails when any callback of the game has failed meanwhile.
struct Game : testing::Test, Phone {
  LocalServer server;
  TemporaryFolder home;

  explicit Game(const std::string& language = "ar") : server(language) {
    settings = server.settings();
    Files::setHome(home.path());
  }
  ~Game() override {
    close();
    EXPECT_EQ(player.errors(), std::vector<std::string>());
    Files::setHome("");
  }

  // For everybody.
  void pass(double seconds) {
    server.letPass(seconds);
    Clock::advance(seconds);
  }
  // What comes round every so many days is at that hour, by UTC.
  void waitUntil(int days, double hour) {
    const int64_t round = int64_t{days} * 24 * 3600;
    pass(static_cast<double>(round - Clock::unixSeconds() % round) + hour * 3600);
  }
  // A special event and a quiz pass have just been announced, and there is a card about them.
  void waitForNews() {
    waitUntil(14, 0.02);
    server.news(true);
  }

  // Both have asked for it.
  void befriend(PlayerClient& other) {
    AbstractPlayer asked;
    asked.id = other.id;
    asked.username = other.name;
    me().AddFriend(asked, {}, {});
    player.settle();
    other.data("/player/newfriend", {{"player_id", std::to_string(me().id)}});
  }

  // Asks while the server refuses that request: the player reads why, and can go on.
  void refuse(const std::string& path, const std::function<void()>& ask) {
    server.refuse(path, "ليس الآن");
    ask();
    EXPECT_TRUE(player.sees("ليس الآن")) << path;
    press("OK");
    server.refuse("");
  }
  // Asks, and goes on while the answer is on its way, which knows nothing of what happens from then on.
  void askSlowly(const std::string& path, const std::function<void()>& ask) {
    const size_t before = server.log().size();
    server.answerAfter(1);
    ask();
    player.waitFor([&] { return server.log().find(path + ": ok", before) != std::string::npos; }, path);
    server.answerAfter(0);
  }

  void picture(const std::string& name) {
    player.picture(std::string(BUILD_DIR "/pictures/") + name + ".png");
  }
};

}  // namespace velmora
