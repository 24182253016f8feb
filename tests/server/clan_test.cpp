#include "server/clans.h"

#include "server/broker.h"
#include "world_fixture.h"

using namespace velmora;
using namespace velmora::server;

TEST_F(WorldTest, AClanHearsWhatHappensAndFindsItAgainLater) {
  constexpr auto kJoinRequest = static_cast<Event>(18);
  constexpr int64_t kClan = 3, kOther = 4;
  signUp("");
  const auto me = world.row("SELECT MAX(id) AS id FROM players")["id"].toInt64();
  world.work([&] { setClan(world, world.player(me), kClan); });
  EXPECT_EQ(published.back().first, Broker::kPlayers);
  EXPECT_EQ(published.back().second[std::to_string(me)]["clan"], kClan);

  int64_t id = 0;
  world.work([&] {
    auto about = Json::object({{"player", Json::object({{"id", 7}})}});
    id = tellClan(world, kClan, kJoinRequest, about, Json::object({{"join_type", "SEARCH"}}));
    tellClan(world, kOther, kJoinRequest, about);
    keepClanMessage(world, *Json::parse(R"({"type": 103, "recipient": 3, "sender": 7, "timestamp": 1,
                                            "content": "Hello", "message": {"text": "Hello"}})"));
  });
  const auto& [topic, told] = published.back();
  EXPECT_EQ(topic, "/international/clan/3") << "nobody is in the other one";
  EXPECT_EQ(told["type"], 18);
  EXPECT_EQ(told["join_type"], "SEARCH");
  for (const auto& shape : {told, told["data"]}) {
    EXPECT_EQ(shape["id"], id);
    EXPECT_EQ(shape["created_at"], now());
  }

  const auto feed = clanFeed(world, kClan);
  ASSERT_EQ(feed["new_events"].size(), 1u);
  const auto& event = feed["new_events"][0];
  for (const char* member : {"type", "id", "created_at", "join_type"}) EXPECT_EQ(event[member], told[member]);
  EXPECT_EQ(event["data"]["player"]["id"], 7);
  ASSERT_EQ(feed["new_messages"].size(), 1u);
  const auto& message = feed["new_messages"][0];
  EXPECT_GT(message["id"].toInt64(), id);
  EXPECT_EQ(message["type"], 103);
  EXPECT_EQ(message["sender"], 7);
  EXPECT_EQ(message["timestamp"], now()) << "the server's clock, not the sender's";
  EXPECT_EQ(message["message"]["text"], "Hello");
  EXPECT_FALSE(message.has("content")) << "clients take that for a message that is new";
}
