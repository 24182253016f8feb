/*
 * Checks what the server keeps of a clan's messages and events, and how it counts what a member
 * has not seen. Messages are put into the feed directly, without a broker, while joining and
 * donating go through requests. Loading the clan returns both kinds and also counts as seeing
 * them, unless the form says that the client tells of that itself. A call of clanOf in the middle
 * of a test therefore changes the later counts.
 */
#include "server/clans/clan_feed.h"

#include "clan_fixture.h"
#include "server/chat.h"

using namespace velmora;
using namespace velmora::server;

namespace {

struct ClanFeed : ClanTest {
  const int64_t clan = found(amal);

  // The default time is taken anew at each call, so it follows the test's clock.
  void say(int64_t who, const std::string& text, int64_t at = now()) {
    world.work([&] {
      keepMessage(world, topic("clan", clan),
                  Json::object({{"type", 103},
                                {"recipient", clan},
                                {"sender", who},
                                {"timestamp", at},
                                {"content", text},
                                {"message", Json::object({{"text", text}})}}));
    });
  }
  // Messages first, then events. Asking for the counts doesn't reset them.
  std::pair<int, int> unseen(int64_t who) {
    const auto load = post("/player/load", Json::object(), who)["data"];
    return {load["clan_messages_count"].toInt(), load["clan_events_count"].toInt()};
  }
};

}  // namespace

TEST_F(ClanFeed, HoldsAnEventAsItWasTold) {
  join(badr, clan);
  const auto live = told(topic("clan", clan), Event::CLAN_USER_ACCEPTED);
  EXPECT_FALSE(live["data"].has("type")) << "clients take that for history";
  const auto events = clanOf(amal)["new_events"];
  ASSERT_EQ(events.size(), 1u);
  EXPECT_EQ(events[0], live);
  for (const auto& shape : {live, live["data"]}) {
    EXPECT_GT(shape["id"].toInt64(), 0);
    EXPECT_EQ(shape["created_at"], now());
  }
}

TEST_F(ClanFeed, KeepsTheSendersTimeUnlessTheirClockIsWrong) {
  for (int64_t at : {now() - 5, now() + 5, now() + 3600, int64_t{1}}) say(amal, "Hello", at);
  const auto messages = clanOf(amal)["new_messages"];
  ASSERT_EQ(messages.size(), 4u);
  // Five seconds either way are kept, while an hour ahead and the year 1970 become the server's
  // time. The order is that of arrival, even where the times go backwards.
  const int64_t kept[] = {now() - 5, now() + 5, now(), now()};
  for (size_t i = 0; i < 4; ++i) EXPECT_EQ(messages[i]["timestamp"], kept[i]);
  EXPECT_EQ(messages[0]["sender"], amal);
  EXPECT_EQ(messages[0]["message"]["text"], "Hello");
  EXPECT_FALSE(messages[0].has("content")) << "clients take that for a message that is new";
}

TEST_F(ClanFeed, CountsWhatOthersSayUntilThePlayerHasSeenIt) {
  say(amal, "Is anybody there?");
  join(badr, clan);
  EXPECT_EQ(unseen(badr), std::pair(0, 0)) << "the answer held the whole clan";
  say(amal, "Welcome!");
  say(amal, "Who plays?");
  join(dana, clan);
  // Two messages from Amal, and Dana's joining as the one event.
  EXPECT_EQ(unseen(badr), std::pair(2, 1));
  post("/clan/load", Json::object({{"tells_of_seeing", 1}}), badr);
  EXPECT_EQ(unseen(badr), std::pair(2, 1)) << "nothing of it has been shown yet";
  clanOf(badr);
  EXPECT_EQ(unseen(badr), std::pair(0, 0));
  say(amal, "Now?");
  post("/clan/seen", Json::object(), badr);
  EXPECT_EQ(unseen(badr), std::pair(0, 0)) << "he has heard it live";
  post("/clan/seen", Json::object(), amal);
  say(badr, "Me!");
  EXPECT_EQ(unseen(badr), std::pair(0, 0));
  say(amal, "Well played!");
  say(badr, "Who else?");  // written before, without a connection
  post("/clan/donate", Json::object({{"amount", 50}}), badr);
  EXPECT_EQ(unseen(badr), std::pair(1, 0)) << "his own doing is no news to him, and all else still is";
  // For Amal these are Badr's two messages and his donation. Her own message in between is not
  // counted and doesn't mark his first as seen.
  EXPECT_EQ(unseen(amal), std::pair(2, 1));
  EXPECT_EQ(unseen(eyad), std::pair(0, 0)) << "without a clan";
}

TEST_F(ClanFeed, BringsTheNewestThousandEntriesAndEveryOpenRequest) {
  // Closes the clan, so that both who join next remain open requests.
  post("/clan/edit", form("Owls", false), amal);
  join(badr, clan);
  join(dana, clan);
  for (int i = 0; i < 1001; ++i) say(amal, std::to_string(i));
  const auto feed = clanOf(amal);
  EXPECT_EQ(feed["new_events"].size(), 2u);
  ASSERT_EQ(feed["new_messages"].size(), 1000u);
  // Of the messages 0 to 1000 the oldest is left out, while the two requests, older still, are
  // there.
  EXPECT_EQ(feed["new_messages"][0]["message"]["text"], "1");
  world.work([&] { forgetFormerEntries(world); });
  EXPECT_EQ(clanOf(amal), feed);
  // What no load would bring is deleted: 1000 messages and two requests remain.
  EXPECT_EQ(world.row("SELECT COUNT(*) AS entries FROM clan_feed")["entries"], 1002);
}
