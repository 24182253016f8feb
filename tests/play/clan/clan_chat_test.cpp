/*
 * Plays the clan chat from the player's screens, while plain clients and a second phone act as the
 * other people on the same server. Messages typed with write() go out through the text field,
 * those sent with says() come in over the channel. What has arrived is checked twice: in the
 * clan's held events, and in the labels drawn on the stage. Switching the broker off and on
 * separates what waits on the phone from what the server has.
 */
#include <ctime>
#include <set>

#include "features/chat/clan_chat.h"
#include "model/clan/clan_badges.h"
#include "support/clan_fixture.h"
#include "support/second_phone.h"

using namespace velmora;

namespace {

// The player stands before the chat of the clan "Stars", as one of its leaders.
struct ClanChat : Clans {
  void SetUp() override {
    Clans::SetUp();
    comeBackAs("ADMIN");
    press("Clan");
  }
  // Confirms with enter, not with the "Send" button, which other tests press themselves. It
  // returns once the screen has settled and doesn't wait for the server, so a test that needs the
  // message kept there has to wait for that itself.
  void write(const std::string& text) {
    press("Write");
    player.type("Write Message", text);
    player.enter();
    player.settle();
  }
  // The time is in whole seconds, so calls that follow each other closely usually carry the same
  // one.
  void says(PlayerClient& other, const std::string& text) { other.say(clan, text, std::time(nullptr)); }
  // Compares the whole text of each label, so a message drawn twice gives 2, which sees() couldn't
  // tell from 1.
  static int count(const std::string& text) {
    int found = 0;
    for (auto* label : Stage::get().root().allInChildren<Label>(false)) found += label->text() == text;
    return found;
  }
  // The list glides to what has come.
  void read(const std::string& text) {
    // The arrival is awaited in the held events first, since a message that hasn't come yet can't
    // be on the screen. Only then is it worth waiting for the list to come to rest.
    player.waitFor([&] { return texts().contains(text); }, "'" + text + "'");
    player.settle();
    EXPECT_TRUE(player.sees(text)) << text;
  }
  // A multiset keeps duplicates, so a message taken in twice has a count of 2. Clan events of
  // other kinds fail the cast and are left out.
  std::multiset<std::string> texts() const {
    std::multiset<std::string> all;
    for (const auto& entry : held().clanEvents.entries())
      if (const auto* message = dynamic_cast<const ClanChatMessageEvent*>(entry.get()))
        all.insert(message->text);
    return all;
  }
  void isRemoved() {
    layla.remove(me().id);
    player.waitFor([&] { return !me().HasClan(); }, "the removal");
    player.see("Close");  // the inbox tells it
    player.settle();
    press("Close");
  }
  // Counts over the whole log, so a caller takes the number before and after and compares.
  // Stepping one character on after each hit keeps find() from returning the same place forever.
  size_t timesToldOfSeeing() const {
    const std::string log = server.log();
    size_t times = 0;
    for (size_t at = 0; (at = log.find("/clan/seen", at)) != log.npos; ++at) ++times;
    return times;
  }
  static RecyclingList& list() { return *Stage::get().find<ClanChatController>()->chatScrollView; }
  // The phone notices the loss of the broker only after a while. Without this wait, a message
  // written next might still count as sent over a living channel.
  void isAlone() {  // the channel is away
    player.waitFor([] { return !Stage::get().find<Mqtt>()->IsTunedIn(); }, "the end of the channel");
  }
};

}  // namespace

TEST_F(ClanChat, IsHeardOnEveryPhoneOfTheClanAndNowhereElse) {
  SecondPhone omar(server.settings());
  enable(omar.id);
  server.joinClan(omar.id, clan);
  omar.restart();
  omar.press("Clan");
  PlayerClient stranger(server.settings());
  enroll(stranger, "Stranger");

  // Right-to-left text with a half-space, brackets, markup, a placeholder and a percent sign has
  // to come out unchanged on both phones.
  const std::string mixed = "سلام، می‌خواهم (بازی) کنم <b>Hello</b> $$username 100%";
  write(mixed);
  EXPECT_EQ(count(mixed), 1);
  omar.see(mixed);
  omar.press("Write");
  omar.type("Write Message", "Yes!");
  omar.press("Send");
  read("Yes!");
  EXPECT_FALSE(player.sees("On Its Way"));
  press(mixed);  // one's own leads nowhere
  EXPECT_FALSE(player.sees("See_Profile"));
  for (const char* way : {"Yes!", "Sender Face"}) {
    press(way);
    EXPECT_TRUE(player.sees("See_Profile")) << way;
    leave();
  }

  says(stranger, "Buy my coins!");
  // The sender field names Layla, but it is the stranger who publishes. Neither this text nor the
  // stranger's plain message may turn up in the chat.
  auto forged =
      Json::object({{"recipient", clan}, {"sender", layla.id}, {"timestamp", int64_t{std::time(nullptr)}}});
  forged.set("message", Json::object({{"text", "I am Layla"}})).set("content", "I am Layla");
  stranger.publish(stranger.clanTopic(clan), forged.set("type", 103));
  // Claims that the player is a mere member, published by clients and not by the server. Even from
  // Layla, who belongs to the clan, they must not cost the player the role of admin.
  const auto me_ = Json::object({{"player", Json::object({{"id", me().id}})}, {"role", "MEMBER"}});
  for (int type : {21, 24})
    for (auto* sender : {&stranger, &layla})
      sender->publish(layla.clanTopic(clan),
                      Json::object({{"type", type}, {"data", Json::object({{"clan_member", me_}})}}));
  // The forgeries have to be out before "one" and "two" are sent. Once "two" has been read, the
  // others have had their chance, and their absence means something.
  for (auto* sender : {&stranger, &layla}) sender->waitUntilPublished();
  says(layla, "one");
  says(layla, "two");  // in the same second
  read("two");
  // If messages were told apart by sender and second alone, one of the two would be missing here.
  EXPECT_EQ(texts().count("one"), 1u);
  EXPECT_EQ(texts().count("Buy my coins!") + texts().count("I am Layla"), 0u);
  EXPECT_TRUE(me().IsClanAdmin());
  picture("clan/chat");
  // The refresh loads messages that the phone already holds, and each must still be there exactly
  // once.
  press("Refresh Clan");
  for (const char* text : {"Yes!", "one", "two"}) EXPECT_EQ(texts().count(text), 1u) << text;
}

TEST_F(ClanChat, SendsWhatWasWrittenWhileTheChannelWasAway) {
  // Asks through Layla's client, so it tells what the server has stored and not what the player's
  // phone shows.
  auto isKept = [&](size_t messages) {
    player.waitFor([&] { return layla.clan()["new_messages"].size() == messages; }, "the server");
  };
  server.letPass(600);  // so that the player's clock, which goes on with each frame, isn't far ahead
  write("before");
  // "before" must have reached the server before the broker goes, otherwise two messages would be
  // waiting instead of one.
  isKept(1);
  server.broker(false);
  isAlone();
  write("alone");
  EXPECT_TRUE(player.sees("On Its Way"));
  picture("clan/chat_alone");
  // The load fails while "alone" is still waiting to be sent, and this must not throw the message
  // away.
  server.refuse("/clan/load", "ليس الآن");
  press("Refresh Clan");
  leave();
  server.refuse("");
  press("Clan");
  EXPECT_TRUE(player.sees("On Its Way")) << "also after a refresh that has failed";
  server.broker(true);
  player.waitFor([&] { return !player.sees("On Its Way"); }, "its way");
  player.settle();
  EXPECT_EQ(count("before") + count("alone"), 2);
  isKept(2);
  // Now the server's copies of both messages come back. They have to merge with those on the page:
  // a copy shown beside its original would make the sum 3.
  press("Refresh Clan");
  EXPECT_EQ(count("before") + count("alone"), 2);
}

// More than the broker passes on at once.
TEST_F(ClanChat, SendsAllOfItHoweverMuchWasWritten) {
  server.broker(false);
  isAlone();
  constexpr size_t kMany = 12;
  for (size_t i = 0; i < kMany; ++i) write("line " + std::to_string(i));
  server.broker(true);
  player.waitFor([&] { return layla.clan()["new_messages"].size() == kMany; }, "the server");
}

TEST_F(ClanChat, ShowsTheAnswerThatAnotherLeaderGives) {
  // A private clan turns joinClan() into a request, which is why it returns false below and the
  // chat offers "Accept".
  layla.data("/clan/edit", {{"ClanID", std::to_string(clan)},
                            {"title", "Stars"},
                            {"description", "Quiet"},
                            {"type", "PRIVATE"},
                            {"min_level", "6"}});
  PlayerClient omar(server.settings()), salma(server.settings());
  enroll(omar, "Omar");
  enroll(salma, "Salma");
  EXPECT_FALSE(omar.joinClan(clan));
  hear("Accept");
  picture("clan/chat_request");
  // A refused acceptance leaves the request open, so that Layla can still answer it and the button
  // then disappears here too.
  refuse("/clan/join/accept", [&] { press("Accept"); });
  layla.accept(omar.id);
  player.waitFor([&] { return !player.sees("Accept"); }, "the answer");
  EXPECT_TRUE(held().GetMemberByPlayerId(omar.id));

  EXPECT_FALSE(salma.joinClan(clan));
  hear("Accept");
  // The server accepts Salma, but the phone learns only of an error. The button has to go once the
  // news of her joining arrives.
  server.loseReply("/clan/join/accept");
  press("Accept");
  press("OK");
  player.waitFor([&] { return !player.sees("Accept"); }, "what has happened nevertheless");
  EXPECT_TRUE(held().GetMemberByPlayerId(salma.id));
}

TEST_F(ClanChat, CountsOnItsTabWhatHasNotBeenRead) {
  const auto unread = [this](int messages) {
    player.waitFor([&] { return ClanBadges::ClanMessageCount == messages; }, "the counter on the tab");
    // The wait would already be content with a number that is merely passed on the way to a higher
    // one. After settling, the counter is compared again.
    player.settle();
    EXPECT_EQ(*ClanBadges::ClanMessageCount, messages);
    EXPECT_EQ(TabBar::Find()->clanMessagesBadge->node().active(), messages > 0);
  };
  press("Home");
  for (const char* text : {"one", "two", "three"}) says(layla, text);
  unread(3);
  press("Clan");
  // The restart shows that the reading was stored and not just noted on the running phone.
  restart();
  unread(0);

  press("Clan");
  press("Home");
  for (const char* text : {"four", "five"}) says(layla, text);
  unread(2);
  server.broker(false);
  isAlone();
  server.broker(true);
  // The two messages are loaded a second time after the pause, and the counter must stay at 2
  // instead of rising to 4.
  getOnline();  // by then all of it has been loaded again
  unread(2);
  restart();
  unread(2);
  press("Clan");
  const size_t before = timesToldOfSeeing();
  for (const char* text : {"a", "b", "c", "d"}) says(layla, text);
  layla.waitUntilPublished();  // so that they come together
  read("d");
  write("e");
  // Leaves time for late calls to show up in the log before they are counted.
  player.stepUntil([end = Clock::sinceStart() + 2] { return Clock::sinceStart() > end; }, "two seconds");
  EXPECT_LE(timesToldOfSeeing() - before, 2u) << "one tells of many";
  restart();
  unread(0);
  press("Clan");
  leaveFor(95);
  seeMainScreen();
  unread(0);

  getOnline();
  press("Clan");
  // With the list of members open, the chat is out of sight, so a new message counts as unread
  // until the first tab is chosen.
  press("Clan_Members");
  says(layla, "six");
  unread(1);
  picture("clan/unread");
  press("First Tab");
  unread(0);
}

TEST_F(ClanChat, StaysWhereThePlayerReads) {
  for (int i = 0; i < 8; ++i) says(layla, "old " + std::to_string(i));  // with the two later ones all at once
  read("old 7");
  EXPECT_TRUE(list().atEnd());
  // Dragging down leaves the end of the list. From here on, other people's messages must not move
  // it, while one's own brings it back to the end.
  player.drag({540, 900}, {540, 1300});
  player.settle();
  const float read = list().offset();
  says(layla, "news");
  // read() won't do here, as it expects the message to be visible, and this one has to stay below
  // the screen.
  player.waitFor([&] { return texts().contains("news"); }, "the news");
  player.settle();
  EXPECT_EQ(list().offset(), read);
  press("old 2");
  press("See_Profile");
  EXPECT_FALSE(player.sees("Write"));
  leave();
  EXPECT_EQ(list().offset(), read);
  write("mine");
  EXPECT_TRUE(player.sees("mine"));
  EXPECT_TRUE(list().atEnd());

  player.drag({540, 900}, {540, 1300});
  press("Home");
  says(layla, "later");
  player.waitFor([&] { return texts().contains("later"); }, "what came later");
  press("Clan");
  EXPECT_TRUE(player.sees("later")) << "whoever comes back begins with the latest";
}

TEST_F(ClanChat, KeepsWhatIsNotSentYet) {
  press("Write");
  EXPECT_FALSE(player.sees("Home"));  // the tabs make way
  // Spaces around a zero-width non-joiner look empty, so nothing is sent and the field closes.
  player.type("Write Message", " \u200C ");
  player.enter();
  player.settle();
  EXPECT_TRUE(texts().empty());
  EXPECT_TRUE(player.sees("Home"));
  press("Write");
  player.type("Write Message", "a draft");
  picture("clan/chat_writing");
  leave();
  EXPECT_TRUE(player.sees("Home"));
  EXPECT_EQ(count("a draft"), 0);
  // The draft has survived the closing: "Send" works without typing anything again.
  press("Write");
  press("Send");
  EXPECT_EQ(count("a draft"), 1);

  // Another page comes while the player writes.
  press("Write");
  press("Clan_Members");
  EXPECT_TRUE(player.sees("Home"));
  press("First Tab");
  press("Write");
  isRemoved();
  EXPECT_TRUE(player.sees("Home"));
}

// The player hears neither of the removal nor of the new clan, only how things are afterwards.
TEST_F(ClanChat, IsHeardInAClanThatCameWhileTheChannelWasAway) {
  PlayerClient omar(server.settings());
  enroll(omar, "Omar");
  const int64_t other = omar.foundClan("Moons");
  press("Home");
  server.broker(false);
  isAlone();
  server.joinClan(me().id, other);
  // The first question about the player gets lost, so the phone has to ask again to learn of the
  // other clan.
  server.loseRequest("/player/load");
  server.broker(true);
  player.waitFor([] { return Stage::get().find<Mqtt>()->IsTunedIn(); }, "the channel");
  player.stepUntil([&] { return me().HasClan() && me().clan->id == other; }, "the other clan");
  press("Clan");
  getOnline();
  omar.reconnect();
  omar.say(other, "Hello", std::time(nullptr));
  read("Hello");
}

// What the members of a clan have said is nobody else's business.
TEST_F(ClanChat, BeginsAnewInAnotherClan) {
  says(layla, "secret");
  read("secret");
  PlayerClient omar(server.settings());
  enroll(omar, "Omar");
  const int64_t other = omar.foundClan("Moons");
  isRemoved();
  server.joinClan(me().id, other);
  comeBack();
  press("Clan");
  EXPECT_TRUE(player.sees("Moons"));
  EXPECT_EQ(count("secret"), 0);
  // Sent to the old clan before Omar writes to the new one. When "Hello" has arrived, a phone
  // still listening to the old clan would have shown this too.
  says(layla, "secret too");
  omar.say(other, "Hello", std::time(nullptr));
  read("Hello");
  EXPECT_EQ(count("secret too"), 0);
}
