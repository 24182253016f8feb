/*
 * Prepares a player who is online and a second one, Layla, who acts through her own client against
 * the same server. Invitations go to the server as requests, whereas chat messages are published
 * straight to the player's topic.
 */
#pragma once
#include <ctime>

#include "support/customer.h"

namespace velmora {

// The player before the screen, past the first steps, and Layla on another device.
struct Friends : Customer {
  PlayerClient layla{server.settings()};
  int64_t myId = 0;  // also while the game is closed

  void SetUp() override {
    Customer::SetUp();
    getOnline();
    myId = me().id;
    join(layla, "Layla");
    // The server's own opponents are off, so that only those the test moves take part in games.
    server.opponents(false);
  }
  static void join(PlayerClient& other, const std::string& name) {
    other.signUp(name);
    other.load();
  }

  static std::string text(int64_t id) { return std::to_string(id); }
  PlayerClient::Form toMe() { return {{"player_id", text(myId)}}; }
  // Works while the game is closed, since toMe uses the kept myId; writes asks me() and needs the
  // player loaded.
  int64_t invites(PlayerClient& other) { return other.data("/game/invite", toMe())["game"]["id"].toInt64(); }

  static std::string topicOf(int64_t player) { return AppConstants::playerTopicPrefix + text(player); }
  static Json message(int64_t sender, int64_t recipient, const std::string& written) {
    return Json::object({{"recipient", recipient},
                         {"type", 101},
                         {"message", Json::object({{"text", written}})},
                         {"timestamp", int64_t{std::time(nullptr)}},  // the server's clock
                         {"content", written},
                         {"sender", sender}});
  }
  void writes(PlayerClient& other, const std::string& written) {
    other.publish(topicOf(me().id), message(other.id, me().id, written));
  }
};

}  // namespace velmora
