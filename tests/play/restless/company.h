/*
 * Two more accounts that act on the server directly, without a screen, while the player is being
 * tested. meet() must come first, as it signs them up and founds the leader's clan; after that
 * each act() lets one of them do a single random thing and returns a few words about it. All
 * chance comes from the generator handed in, so the same seed and the same calls draw the same
 * choices.
 */
#pragma once
#include <array>
#include <random>

#include "config/app_constants.h"
#include "core/clock.h"
#include "support/local_server.h"
#include "support/player_client.h"

namespace velmora {

// Two others who mean well and are as restless: they write, invite, play on, give up, take the player into
// their clan and out of it. The server refuses what doesn't fit, and they don't mind.
class Company {
 public:
  // The generator is kept by reference and must outlive this object. Refusals are allowed before
  // the first request, because random deeds often don't fit the state of things.
  Company(const std::string& settingsFile, std::mt19937& random)
      : random_(random), all_{PlayerClient(settingsFile), PlayerClient(settingsFile)} {
    for (auto& one : all_) one.mayBeRefused = true;
  }

  // The order matters: signing up gives the id that the server needs for level and coins, and
  // loading makes the client know them before the clan is founded.
  void meet(LocalServer& server) {
    for (auto& one : all_) {
      one.signUp();
      server.setPlayer(one.id, "level", 8);
      server.setPlayer(one.id, "coins", 100000);
      one.load();
    }
    leader().foundClan("Friends");
  }
  PlayerClient& leader() { return all_[0]; }

  // The leader has been invited to it.
  void begin(int64_t game) {
    leader().post("/game/accept", {{"game_id", std::to_string(game)}});
    leader().playRound(game, 2);
  }

  // What has been done, for the history. `clan` is the player's.
  std::string act(int64_t player, int64_t clan) {
    PlayerClient& one = all_[below(all_.size())];
    const std::string id = std::to_string(player), ids = "[" + id + "]";
    // A deed listed twice is twice as likely. Invitations are doubled to keep games coming, and
    // unblocking outweighs blocking, so that a block seldom lasts. Fields ending in "s" take a
    // list, as in "[7]", the others the bare id.
    const std::pair<const char*, PlayerClient::Form> deeds[] = {
        {"/player/newfriend", {{"player_id", id}}},
        {"/player/unfriend_batch", {{"player_ids", ids}}},
        {"/game/invite", {{"player_id", id}}},
        {"/game/invite", {{"player_id", id}}},
        {"/player/block", {{"player_id", id}}},
        {"/player/unblock", {{"player_id", id}}},
        {"/player/unblock", {{"player_id", id}}},
        {"/clan/invitation", {{"invitee_ids", ids}}},
        {"/clan/kick", {{"member_id", id}}},
        {"/clan/membership/upgrade", {{"member_id", id}}},
        {"/clan/membership/downgrade", {{"member_id", id}}},
        {"/clan/donate", {{"amount", "100"}}},
        {"/clan/join/accept", {{"player_id", id}}},
        {"/clan/join/reject", {{"player_id", id}}},
        {"/clan/join/request", {{"clan_id", std::to_string(clan)}, {"join_type", "SEARCH"}}},
        {"/clan/leave", {}},
        {"/clan/new", {{"title", "Again"}, {"description", "-"}, {"type", "PUBLIC"}, {"min_level", "6"}}},
        {"/clan/game/random", {}},
    };
    // With 18 deeds the draw runs from 0 to 23: below 18 is a deed, 18 and 19 are a message, and
    // 20 to 23 are play. Adding deeds makes the last two rarer.
    const size_t which = below(std::size(deeds) + 6);
    if (which < std::size(deeds)) {
      one.post(deeds[which].first, deeds[which].second);
      // Names what was tried; whether the server agreed is not told.
      return deeds[which].first;
    }
    if (which < std::size(deeds) + 2) return write(one, player, clan);
    return playOn(one);
  }

 private:
  // Both ends of the distribution count, hence the minus one. A limit of 0 would wrap round to a
  // huge number, so it must be at least 1.
  size_t below(size_t limit) { return std::uniform_int_distribution<size_t>(0, limit - 1)(random_); }

  std::string write(PlayerClient& one, int64_t player, int64_t clan) {
    // Chosen to strain the display: right to left, markup, signs used for formatting, emoji and a
    // text too long for one line.
    static const char* const words[] = {
        "مرحبا", "<b>Hi</b> $$username (100%)", "هههه 😂😂 می‌آیی؟",
        "a long one, a long one, a long one, a long one, a long one, a long one"};
    const std::string text = words[below(std::size(words))];
    // A clan of 0 means none, and then the word goes to the player. Otherwise it is an even
    // chance.
    if (clan && below(2)) {
      one.say(clan, text);
      return "a word to the clan";
    }
    one.publish(AppConstants::playerTopicPrefix + std::to_string(player),
                Json::object({{"recipient", player},
                              {"type", 101},
                              {"message", Json::object({{"text", text}})},
                              {"timestamp", Clock::unixSeconds()},
                              {"content", text},
                              {"sender", one.id}}));
    return "a word to the player";
  }

  // Whatever waits for them: invitations and rounds.
  std::string playOn(PlayerClient& one) {
    // Everything below is decided from this one reply. A game accepted here is not loaded again,
    // so its new state counts only at the next call.
    const Json loaded = one.post("/player/load", {{"username", one.name}})["data"];
    const auto gameOf = [](const Json& told) {
      return PlayerClient::Form{{"game_id", told["id"].toText("")}};
    };
    // Events without a game are passed over. Of six invitations about five are accepted.
    for (const auto& event : loaded["events"].items())
      if (const Json& game = event["data"]["game"]; !game.empty())
        one.post(below(6) ? "/game/accept" : "/game/reject", gameOf(game));
    for (const auto& game : loaded["games"].items()) {
      const int state = game["state"].toInt(0);
      if (state != 2 && state != 3) continue;  // not theirs to play
      // Giving up is rare, one time in twelve, so that most games are played to their end.
      if (below(12) == 0)
        one.post("/game/giveup", gameOf(game));
      else
        one.playRound(game["id"].toInt64(), static_cast<int>(below(4)));
    }
    return "moves";
  }

  // Shared with the caller: each draw here also moves the caller's sequence on.
  std::mt19937& random_;
  std::array<PlayerClient, 2> all_;
};

}  // namespace velmora
