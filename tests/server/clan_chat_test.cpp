/*
 * Checks who is heard on a clan's topic and what the server keeps of it. Before a test Amal has
 * founded the clan, Badr has joined it and both are subscribed, while the stranger stays outside.
 * Messages take their time, so the tests wait for a known event, let a last message mark the end
 * of what could still come, and load the clan again until the expected messages are kept.
 */
#include <gtest/gtest.h>

#include "support/local_server.h"
#include "support/player_client.h"

using namespace velmora;

namespace {

constexpr int kAccepted = 19, kKick = 21, kPromote = 23, kMessage = 103;

// With the real broker.
struct ClanChat : testing::Test {
  LocalServer server;
  PlayerClient amal{server.settings()}, badr{server.settings()}, stranger{server.settings()};
  int64_t clan = 0;

  void SetUp() override {
    for (auto* player : {&amal, &badr, &stranger}) {
      player->signUp();
      player->load();
      server.setPlayer(player->id, "level", 6);
    }
    server.setPlayer(amal.id, "coins", 1000);
    clan = amal.foundClan("الأصدقاء");
    ASSERT_TRUE(amal.subscribe(amal.clanTopic(clan)));
    ASSERT_TRUE(badr.joinClan(clan));
    amal.event(kAccepted);  // so that it doesn't come later
    // Has to follow the joining, since the topic is closed to people outside the clan.
    ASSERT_TRUE(badr.subscribe(amal.clanTopic(clan)));
  }
  // Looks like an event from the server, but is published by a client.
  Json forged(const PlayerClient& sender, int type) {
    return Json::object({{"type", type},
                         {"recipient", clan},
                         {"sender", sender.id},
                         {"data", Json::object({{"clan_member", Json::object({{"role", "OWNER"}})}})}});
  }
};

}  // namespace

TEST_F(ClanChat, OnlyMembersAreHeardAndOnlyTheServerTellsOfChanges) {
  EXPECT_FALSE(stranger.subscribe(amal.clanTopic(clan)));
  stranger.say(clan, "من الخارج");
  badr.publish(amal.clanTopic(clan), forged(badr, kPromote));
  badr.publish(amal.clanTopic(clan), forged(badr, kKick));
  // Waits until all of it is on its way. Had any of it been let through, Amal would get it before
  // Badr's greeting.
  for (auto* player : {&stranger, &badr}) player->waitUntilPublished();
  badr.say(clan, "مرحبا");
  const auto heard = amal.nextEvent();
  EXPECT_EQ(heard["type"], kMessage) << heard.dump();
  EXPECT_EQ(heard["sender"], badr.id);

  amal.remove(badr.id);
  EXPECT_EQ(badr.event(kKick)["clan_member"]["player"]["id"], badr.id);
  badr.say(clan, "ما زلت هنا");
  // Again his words go out before Amal's, so they would come first in what is kept.
  badr.waitUntilPublished();
  amal.say(clan, "انتهى");
  // Passes over other events, such as the one about Badr's removal.
  Json message;
  do message = amal.nextEvent();
  while (message["type"] != kMessage);
  EXPECT_EQ(message["sender"], amal.id) << "a former member says nothing more";
  Json kept;
  do kept = amal.clan()["new_messages"];
  while (kept.size() < 2);
  EXPECT_EQ(kept[0]["message"]["text"], "مرحبا");
  EXPECT_EQ(kept[1]["message"]["text"], "انتهى");
}

TEST_F(ClanChat, MembersHearEachOtherInAllLanguages) {
  // A second device of Amal's, in another language.
  PlayerClient tablet{server.settings(), "en"};
  tablet.signIn(amal);
  tablet.load();
  amal.load();
  ASSERT_TRUE(tablet.subscribe(tablet.clanTopic(clan)));
  badr.say(clan, "هل من أحد؟");
  for (auto* hers : {&amal, &tablet}) EXPECT_EQ(hers->event(kMessage)["sender"], badr.id);
  amal.promote(badr.id);
  EXPECT_EQ(tablet.event(kPromote)["clan_member"]["player"]["id"], badr.id);

  PlayerClient eyad{server.settings(), "en"};
  eyad.signUp();
  eyad.load();
  // The server puts Eyad into the clan directly, without a request of his.
  server.joinClan(eyad.id, clan);
  ASSERT_TRUE(eyad.subscribe(eyad.clanTopic(clan)));
  eyad.say(clan, "Hello");
  EXPECT_EQ(amal.event(kMessage)["sender"], eyad.id);
  EXPECT_EQ(eyad.event(kMessage)["sender"], eyad.id);
  amal.say(clan, "مرحبا");
  EXPECT_EQ(eyad.event(kMessage)["sender"], amal.id);
  amal.say(clan, "انتهى");
  Json kept;
  // The last message is the mark: once it is kept, those before it can be counted.
  do kept = amal.clan()["new_messages"];
  while (kept[kept.size() - 1]["message"]["text"] != "انتهى");
  // One from Badr, one from Eyad and two from Amal. A copy kept for another language would make it
  // more.
  EXPECT_EQ(kept.size(), 4u) << "each is kept once";
}

TEST_F(ClanChat, TheServersOwnPlayersTalkToo) {
  server.fillClan(clan, 5);
  server.letPass(600);
  const auto heard = amal.event(kMessage);
  // Neither of the two people spoke, so it was one of the players that the server added.
  EXPECT_NE(heard["sender"], amal.id);
  EXPECT_NE(heard["sender"], badr.id);
  Json kept;
  do kept = amal.clan()["new_messages"];
  while (kept.empty());
  EXPECT_EQ(kept[0]["message"], heard["message"]);
}

TEST_F(ClanChat, AMemberCanBeGivenAnyRole) {
  const auto role = [](PlayerClient& player) { return player.load()["clan_member"]["role"].toText(""); };
  server.joinClan(stranger.id, clan, "OWNER");
  EXPECT_EQ(role(stranger), "OWNER");
  // A new owner takes the place of the old one, who stays in the clan as an admin.
  EXPECT_EQ(role(amal), "ADMIN");
  EXPECT_EQ(stranger.clan()["clan"]["owner_id"], stranger.id);
  // Without a role given she becomes a plain member, although she belongs to the clan already.
  server.joinClan(amal.id, clan);
  EXPECT_EQ(role(amal), "MEMBER");
  server.setPlayer(amal.id, "clan", 0);
  EXPECT_EQ(role(amal), "");
  server.fillClan(clan, 38);
  // The stranger and Badr are among the 38.
  EXPECT_EQ(stranger.clan()["clan"]["members"].size(), 38u);
  EXPECT_FALSE(amal.refusal("/clan/join/request", {{"clan_id", std::to_string(clan)}}).empty()) << "full";
}
