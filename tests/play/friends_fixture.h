/*
 * Prepares the player and a second account, Layla, and offers the ways in which other accounts
 * reach the player: by requests to the server or by messages published straight to the player's
 * topic. SetUp signs up, marks the first steps as done and opens the game anew, and then Layla
 * joins. Helpers that use myId also work while the game is closed, whereas those that go through
 * me() need it open.
 */
#pragma once
#include <ctime>

#include "config/app_constants.h"
#include "support/game_fixture.h"
#include "ui/tutorial_progress_file.h"

namespace velmora {

// The player before the screen, past the first steps, and Layla on another device.
struct Friends : Game {
  PlayerClient layla{server.settings()};
  int64_t myId = 0;  // also while the game is closed

  void SetUp() override {
    signUp();
    // Set before the game is opened again, so that the new start already finds the first steps
    // done.
    TutorialProgressFile::SetAll(true);
    comeBack();
    join(layla, "Layla");
    server.opponents(false);
  }
  // Closes the game and opens it again.
  void comeBack() {
    // A test may have closed the game itself before it calls this, so closing twice has to do no
    // harm.
    close();
    open();
    seeMainScreen();
    AppConstants::rateUsShouldShow = false;
    getOnline();
    // Read after each opening, once the main screen shows that the player is loaded.
    myId = me().id;
  }
  static void join(PlayerClient& other, const std::string& name) {
    other.signUp();
    other.data("/player/profile/edit", {{"username", name},
                                        {"current_password", ""},
                                        {"new_password", "secret7"},
                                        {"confirm_new_password", "secret7"}});
    other.load();
  }

  static std::string text(int64_t id) { return std::to_string(id); }
  PlayerClient::Form toMe() { return {{"player_id", text(myId)}}; }
  // The id of the new game, for a test that wants to act on it.
  int64_t invites(PlayerClient& other) { return other.data("/game/invite", toMe())["game"]["id"].toInt64(); }

  static std::string topicOf(int64_t player) { return AppConstants::playerTopicPrefix + text(player); }
  // The written text goes in twice, as message.text and as content.
  static Json message(int64_t sender, int64_t recipient, const std::string& written) {
    return Json::object({{"recipient", recipient},
                         {"type", 101},
                         {"message", Json::object({{"text", written}})},
                         {"timestamp", int64_t{std::time(nullptr)}},  // the server's clock
                         {"content", written},
                         {"sender", sender}});
  }
  // Asks me() for the id, so the game must be open. For a closed one, publish with myId instead.
  void writes(PlayerClient& other, const std::string& written) {
    other.publish(topicOf(me().id), message(other.id, me().id, written));
  }
  void hear(const std::string& shown) {
    player.waitFor([&] { return player.sees(shown); }, "'" + shown + "'");
  }
};

}  // namespace velmora
