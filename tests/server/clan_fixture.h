#pragma once
#include "world_fixture.h"

namespace velmora::server {

// Four people who may have a clan, by their ids.
struct ClanTest : WorldTest {
  const int64_t amal = newcomer("a"), badr = newcomer("b"), dana = newcomer("d"), eyad = newcomer("e");

  int64_t newcomer(const std::string& device) {
    const auto id = world.tokens.readAccess(signUp(device))->player;
    change(id, [](Player& player) {
      player.level = 6;
      player.coins = 3000;
    });
    return id;
  }
  // With a token of this moment, since they last an hour.
  Json post(const std::string& path, const Json& form, int64_t who) {
    return WorldTest::post(path, form, world.tokens.access(Tokens::newSession(world.player(who))));
  }
  Player playerOf(int64_t who) {
    Player player;
    world.work([&] { player = world.player(who); });
    return player;
  }
  template <class Change>
  void change(int64_t who, Change change) {
    world.work([&] { change(world.player(who)); });
  }

  Json form(const std::string& title, bool open) {
    return Json::object({{"title", title},
                         {"description", "We play"},
                         {"type", open ? "PUBLIC" : "PRIVATE"},
                         {"min_level", 6}});
  }
  int64_t found(int64_t who, bool open = true) {
    return post("/clan/new", form("Owls", open), who)["data"]["clan"]["id"].toInt64();
  }
  Json join(int64_t who, int64_t clan, const char* source = "SEARCH") {
    return post("/clan/join/request", Json::object({{"clan_id", clan}, {"join_type", source}}), who);
  }
  // A request whose form names nothing but another player.
  Json about(int64_t who, const std::string& path, int64_t whom) {
    const auto field = path.find("/join/") != std::string::npos ? "player_id" : "member_id";
    return post(path, Json::object({{field, whom}}), who);
  }
  Json clanOf(int64_t who) { return post("/clan/load", Json::object(), who)["data"]; }
  // The latest event of that type that was told on the topic, whole.
  Json told(const std::string& topic, Event event) {
    for (auto message = published.rbegin(); message != published.rend(); ++message)
      if (message->first == topic && message->second["type"] == static_cast<int>(event))
        return message->second;
    return {};
  }
  static std::string topic(const char* kind, int64_t id) { return topicOf(Edition::English, kind, id); }
};

}  // namespace velmora::server
