/*
 * Sets up a world in which clan games can be sought, played and rewarded within a test. The
 * constructor settles the server's people and clans, then founds Amal's clan and has it made
 * ready. A test usually goes on with begun, which gives the id of a game, and with play for a
 * round. Players act through requests, whereas order speaks to the server's clan control directly.
 */
#pragma once
#include "clan_fixture.h"
#include "server/clans/clan_control.h"
#include "server/clans/own_clans.h"
#include "server/due.h"
#include "server/players/people.h"
#include "server/questions/asking.h"

namespace velmora::server {

// Amal leads a clan of ten, in which Badr plays too.
struct ClanGames : ClanTest {
  int64_t clan = 0;

  ClanGames() {
    world.work([&] { settlePeople(world); });
    world.work([&] { settleClans(world); });
    clan = found(amal);
    join(badr, clan);
    order("clan_ready", Json::object({{"player", amal}}));
  }
  Json order(const char* what, Json command) {
    Json done;
    world.work([&] { done = controlClan(world, command.set("do", what)); });
    return done;
  }
  // A copy, which can be read outside of the world's work. Changing it changes nothing in the
  // world.
  Clan clanWith(int64_t id) {
    Clan copy;
    world.work([&] { copy = world.clan(id); });
    return copy;
  }
  void letPass(int seconds) {
    // Repeated until nothing is left, as one thing done can make another one due.
    Clock::advance(seconds);
    while (doWhatIsDue(world)) continue;
  }
  Json seek(int64_t who, const std::string& tap = "") {
    return post("/clan/game/random", Json::object({{"request_id", tap}}), who);
  }
  int64_t begun() {
    // The clan has to be seeking before it can be given an opponent.
    seek(amal);
    return order("clan_opponent", Json::object({{"id", clan}}))["game"].toInt64();
  }
  Json game(int64_t who, int64_t id) {
    return post("/clan/game/fetch", Json::object({{"game_id", id}}), who)["data"]["game"];
  }
  Json ask(const std::string& path, int64_t round, int64_t who) {
    return post(path, Json::object({{"round_id", round}}), who);
  }
  std::string open(const Json& token, const std::string& id) {
    return world.cipher.Decrypt(token.toText(), id);
  }
  // So many right ones.
  Json answers(const Json& round, int correct) {
    Json all = Json::array();
    for (const auto& question : round["questions"].items()) {
      // The id comes first, because the answer can be opened only with it.
      const auto id = open(question["id_enc"], "");
      const int right = std::stoi(open(question["answer"], id));
      all.add(Json::object({{"question_id", Json(id).toInt64()},
                            {"answer", static_cast<int>(all.size()) < correct ? right : 0},
                            {"hint", sealed(world, "-1", id)}}));
    }
    return all;
  }
  Json submit(int64_t round, const Json& answers, int64_t who) {
    // The answers travel as text within the form, not as a nested array.
    return post("/clan/game/submit", Json::object({{"round_id", round}, {"answers", answers.dump()}}), who);
  }
  void play(int64_t round, int correct, int64_t who) {
    // The questions come with the reply to this request, so a round has to be begun before it can
    // be answered.
    const auto begun = ask("/clan/game/play", round, who)["data"]["round"];
    EXPECT_TRUE(submit(round, answers(begun, correct), who)["status"].toBool());
  }
  // As the clan lists them.
  Json member(int64_t who) {
    const auto mine = clanOf(who);
    for (const auto& one : mine["clan"]["members"].items())
      if (one["player"]["id"] == who) return one;
    // Empty for somebody whom the list doesn't hold.
    return {};
  }
  Json rewards(int64_t who) {
    Json found = Json::array();
    // Rewards are found among the events that wait for the player at loading.
    const auto load = post("/player/load", Json::object(), who)["data"];
    for (const auto& event : load["events"].items())
      if (event["type"] == static_cast<int>(Event::Player_Clan_Reward)) found.add(event["data"]);
    return found;
  }
  Json claim(int64_t who, int64_t game) {
    const auto reply = post("/clan/game/claim", Json::object({{"game_id", game}}), who);
    EXPECT_TRUE(reply["status"].toBool());
    return reply["data"];
  }
};

}  // namespace velmora::server
