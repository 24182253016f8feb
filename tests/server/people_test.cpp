/*
 * Lets players write to each other, become friends, block each other and join clans, through a
 * local server and its broker. A published message goes through the broker to the phones of the
 * recipient and is also kept by the server, while requests such as load read what the server
 * knows. These paths run side by side, so a test that expects something to be missing first sends
 * a message of its own behind it and waits for that one.
 */
#include <gtest/gtest.h>

#include <thread>

#include "support/local_server.h"
#include "support/player_client.h"

using namespace velmora;

namespace {

constexpr int kFriendRequest = 8, kNewMessage = 101, kClanMessage = 103;

std::string topicOf(const PlayerClient& player) {
  return "/international/mena/player/" + std::to_string(player.id);
}

// The server is declared first, since both clients are built from its settings and must be gone
// before it is. Amal signs up before badr, and both have loaded before a test begins.
struct People : testing::Test {
  LocalServer server;
  PlayerClient amal{server.settings()}, badr{server.settings()};

  void SetUp() override {
    for (auto* player : {&amal, &badr}) {
      player->signUp();
      player->load();
    }
  }
  // How many messages of the other reach the player until one of their own comes.
  int heardFrom(PlayerClient& other, PlayerClient& player) {
    // Everything of the other has to be out before the player sends the end mark, or the mark
    // could overtake it. The count stops at the first message from anyone but the other, so the
    // player must have none of their own still waiting.
    other.waitUntilPublished();
    player.publish(topicOf(player), message("end", player, player));
    int heard = 0;
    while (player.event(kNewMessage)["sender"].toInt64() == other.id) ++heard;
    return heard;
  }
  Json message(const std::string& text, const PlayerClient& sender) { return message(text, sender, badr); }
  Json message(const std::string& text, const PlayerClient& sender, const PlayerClient& recipient) {
    // The timestamp is fixed; tests in which time matters put their own in its place.
    return Json::object({{"recipient", recipient.id},
                         {"type", kNewMessage},
                         {"message", Json::object({{"text", text}})},
                         {"timestamp", 1700000000},
                         {"content", text},
                         {"sender", sender.id}});
  }
  PlayerClient::Form id(const PlayerClient& player) { return {{"player_id", std::to_string(player.id)}}; }
  Json messages(PlayerClient& player, const PlayerClient& with) {
    return player.data("/player/messages",
                       {{"player_id", std::to_string(with.id)}, {"length", "20"}})["messages"];
  }
  // The server keeps messages in their order, so once a new one is there it has seen all before it.
  void letTheServerCatchUp() { letTheServerCatchUp(amal); }
  void letTheServerCatchUp(PlayerClient& with) {
    // The player writes to themselves and asks only for that conversation, so messages from others
    // aren't marked as read by the waiting.
    with.publish(topicOf(with), message("done", with, with));
    while (messages(with, with).size() == 0) std::this_thread::yield();
    // Without this the next call would find the old message and return at once.
    with.data("/player/messages/delete", id(with));
  }
  size_t friendsOf(PlayerClient& player) { return player.post("/player/friends")["friends"].size(); }
};

}  // namespace

TEST_F(People, AskForFriendshipAndAnswer) {
  std::string typed;  // on an Arabic keyboard
  // Turns each digit into its Arabic form, two bytes in UTF-8: a 7 becomes D9 A7. The search must
  // find the player by either spelling.
  for (const char c : badr.name)
    typed += c >= '0' && c <= '9' ? "\xD9" + std::string(1, c - '0' + '\xA0') : std::string(1, c);
  for (const auto& name : {badr.name, typed}) {
    const auto found = amal.data("/player/search", {{"query", name}})["players"];
    ASSERT_EQ(found.size(), 1u) << name;
    EXPECT_EQ(found[0]["id"].toInt64(), badr.id);
  }
  amal.data("/player/newfriend", id(badr));
  EXPECT_EQ(badr.event(kFriendRequest)["player"]["name"].toText(), amal.name);
  auto inbox = badr.load()["events"];
  ASSERT_EQ(inbox.size(), 1u);
  EXPECT_EQ(inbox[0]["data"]["player"]["id"].toInt64(), amal.id);
  EXPECT_EQ(friendsOf(badr), 0u);

  // Asking back is the same as accepting: the request disappears and both are friends.
  badr.data("/player/newfriend", id(amal));
  EXPECT_EQ(badr.load()["events"].size(), 0u);
  // A rejection that comes too late must not end the friendship.
  badr.data("/player/reject", id(amal));  // on another phone, which still shows the request
  EXPECT_EQ(friendsOf(badr), 1u);
  badr.data("/player/unfriend_batch", {{"player_ids", "[" + std::to_string(amal.id) + "]"}});
  EXPECT_EQ(friendsOf(amal), 0u);

  amal.data("/player/newfriend", id(badr));
  badr.data("/player/reject", id(amal));
  EXPECT_EQ(badr.load()["events"].size(), 0u);
  EXPECT_EQ(friendsOf(amal), 0u);
}

TEST_F(People, WriteToEachOther) {
  // Arabic, markup and quotes have to arrive and be stored exactly as they were written.
  const char* text = "مرحبا <b>Badr</b> '; --";
  amal.publish(topicOf(badr), message(text, amal));
  amal.publish(topicOf(badr), message("ثانية", amal));
  EXPECT_EQ(badr.event(kNewMessage)["message"]["text"].toText(), text);
  letTheServerCatchUp();
  EXPECT_EQ(badr.load()["unseen_messages_count_by_sender"][0]["message_num"].toInt(), 2);
  // Fetching the conversation marks it as read, so the count of 2 has to be checked before this.
  // The newest message comes first, which puts the first one at index 1.
  auto kept = messages(badr, amal);
  ASSERT_EQ(kept.size(), 2u);
  EXPECT_EQ(kept[1]["text"].toText(), text);
  EXPECT_EQ(badr.load()["unseen_messages_count_by_sender"].size(), 0u);

  badr.data("/player/messages/delete", id(amal));
  EXPECT_EQ(messages(badr, amal).size(), 0u);
  EXPECT_EQ(messages(amal, badr).size(), 2u) << "the other keeps the conversation";
}

TEST_F(People, HearEachOtherInAllLanguages) {
  PlayerClient eyad{server.settings(), "en"};
  eyad.signUp();
  eyad.load();
  // Each writes to the topic in the form of their own language, which isn't the one the other
  // listens on.
  amal.publish("/international/mena/player/" + std::to_string(eyad.id), message("مرحبا", amal, eyad));
  EXPECT_EQ(eyad.event(kNewMessage)["message"]["text"], "مرحبا");
  eyad.publish("/international/player/" + std::to_string(amal.id), message("Hello", eyad, amal));
  EXPECT_EQ(amal.event(kNewMessage)["message"]["text"], "Hello");
  letTheServerCatchUp();
  EXPECT_EQ(messages(amal, eyad).size(), 2u) << "each is kept once";
}

// Whichever of them was the last to ask the server for something.
TEST_F(People, HearEachMessageOnceOnAllTheirPhones) {
  PlayerClient hers{server.settings(), "en"}, his{server.settings(), "en"};
  hers.signIn(amal);
  his.signIn(badr);
  his.load();
  badr.load();
  // Amal's first phone loads before a and b, her second before c and d. If a message came twice,
  // the next round would find the old text in place of the new one.
  for (const std::string text : {"a", "b", "c", "d"}) {
    (text < "c" ? amal : hers).load();
    amal.publish(topicOf(badr), message(text, amal));
    letTheServerCatchUp();
    for (auto* phone : {&badr, &his}) EXPECT_EQ(phone->event(kNewMessage)["message"]["text"], text);
  }
}

// Whoever misses the confirmation sends it again. What was refused hasn't been said.
TEST_F(People, HearWhatIsSentAgainOnlyOnce) {
  // The text serves as the id too, so sending the same text again is a repetition and not a new
  // message.
  auto sent = [&](const char* text) { return message(text, amal).set("message_id", text); };
  badr.data("/player/block", id(amal));
  amal.publish(topicOf(badr), sent("refused"));
  // The refusal has to be over before badr lifts the block, otherwise the message might still get
  // through.
  amal.waitUntilPublished();
  badr.data("/player/unblock", id(amal));
  for (const char* text : {"refused", "a", "b", "a"}) amal.publish(topicOf(badr), sent(text));
  // Four were sent, but the second a is dropped. The refused one counts as new, since its id
  // wasn't used up.
  EXPECT_EQ(heardFrom(amal, badr), 3);

  // After the restart the broker lets b through again, so here it is up to the server to keep it
  // only once: three messages, not four.
  server.broker(false);  // the next one knows nothing of them
  server.broker(true);
  amal.reconnect();
  amal.publish(topicOf(badr), sent("b"));
  letTheServerCatchUp();
  EXPECT_EQ(messages(badr, amal).size(), 3u);
}

// The answer was written without a connection, and its writer has looked at nothing since.
TEST_F(People, HaveNotReadWhatCameBeforeAnOlderAnswer) {
  const auto unread = [&] { return amal.load()["unseen_messages_count_by_sender"].size(); };
  badr.publish(topicOf(amal), message("Where are you?", badr, amal));
  letTheServerCatchUp(badr);
  // Dated a minute back, before the question came in, so it can't show that amal has read it. The
  // next answer bears the present time and does.
  amal.publish(topicOf(badr), message("Hello", amal).set("timestamp", int64_t{std::time(nullptr)} - 60));
  letTheServerCatchUp(amal);
  EXPECT_EQ(unread(), 1u);
  amal.publish(topicOf(badr), message("Here!", amal).set("timestamp", int64_t{std::time(nullptr)}));
  letTheServerCatchUp(amal);
  EXPECT_EQ(unread(), 0u);
}

TEST_F(People, FindNoMessagesFromBeforeTheyWereThere) {
  PlayerClient next(server.settings());
  // Guesses the id that the next player will get, to write to somebody who doesn't exist yet. The
  // ASSERT below makes sure that the guess was right.
  next.id = badr.id + 1;
  amal.publish(topicOf(next), message("Buy my coins!", amal, next));
  letTheServerCatchUp();
  next.signUp();
  ASSERT_EQ(next.load()["player"]["id"].toInt64(), badr.id + 1);
  EXPECT_EQ(messages(next, amal).size(), 0u);
}

TEST_F(People, BlockEachOther) {
  badr.data("/player/block", id(amal));
  EXPECT_EQ(badr.load()["block"]["blocking"][0].toInt64(), amal.id);
  EXPECT_EQ(amal.load()["block"]["blockers"][0].toInt64(), badr.id);
  EXPECT_FALSE(amal.refusal("/player/newfriend", id(badr)).empty());
  EXPECT_FALSE(amal.refusal("/game/invite", id(badr)).empty());
  amal.publish(topicOf(badr), message("unwanted", amal));
  EXPECT_EQ(heardFrom(amal, badr), 0);
  // With a zero in front the topic is another text, but it names the same player, so the block has
  // to hold for it as well.
  const std::string disguised = "0" + std::to_string(badr.id);  // the same number
  amal.publish("/international/mena/player/" + disguised,
               message("unwanted", amal).set("recipient", disguised));
  // The server must have dealt with both messages while the block was still there. It is lifted
  // before the conversation is read, so that it can't be what hides them.
  letTheServerCatchUp();
  badr.data("/player/unblock", id(amal));
  EXPECT_EQ(messages(badr, amal).size(), 0u);
}

// What the broker refuses, it drops without a word, so an honest message follows each of them.
TEST_F(People, CanSayNothingButChatInTheirOwnName) {
  // Each breaks one rule: a sender who is somebody else, a message wrapped in another, a type that
  // isn't chat, additional fields about levels, or a recipient who doesn't match the topic.
  auto forged = message("not from Badr's friend", amal).set("sender", badr.id);
  auto wrapped = message("hidden", amal).set("data", message("hidden", badr));
  auto finished = Json::object({{"type", 9}, {"data", Json::object({{"new_coin", 1000000}})}});
  auto level = message("level", amal).set("type", 200);
  auto hidden = message("hidden", amal).set("change_level", true).set("level", 99).set("max_xp", 1);
  auto misled = message("for somebody else", amal).set("recipient", amal.id);
  amal.publish(topicOf(badr), message("for ever", amal), true);
  for (const auto& bad : {forged, wrapped, finished, level, hidden, misled}) {
    amal.publish(topicOf(badr), bad);
    amal.publish(topicOf(badr), message("honest", amal));
    // Takes the next event of any type, so a bad message that got through would turn up here
    // before the honest one.
    EXPECT_EQ(badr.nextEvent()["message"]["text"].toText(""), "honest") << bad.dump();
  }
}

// Also after a new password, which ends the other sessions.
TEST_F(People, AreThereUntilTheirLastDeviceIsGone) {
  badr.data("/player/newfriend", id(amal));
  const auto isThere = [&] { return badr.post("/player/friends")["friends"][0]["online"].toBool(); };
  PlayerClient tablet(server.settings());
  amal.data("/player/profile/edit",
            {{"username", "Amal_7"}, {"new_password", "secret"}, {"confirm_new_password", "secret"}});
  tablet.signIn(amal);
  tablet.load();
  const std::string status = topicOf(amal) + "/status";
  // Badr tries to report amal as gone on her own status topic. She must stay online.
  badr.publish(status, message("She has left.", badr).set("recipient", std::to_string(amal.id) + "/status"));
  letTheServerCatchUp(badr);
  EXPECT_TRUE(isThere()) << "nobody says it for her";
  tablet.vanish();
  // The tablet's going doesn't travel with badr's messages, so their order isn't fixed; two rounds
  // give it time to arrive.
  for (int i = 0; i < 2; ++i) letTheServerCatchUp(badr);
  EXPECT_TRUE(isThere()) << "on her phone";
  amal.vanish();
  // It takes a while until the server hears of it, so this asks again until she is gone, up to
  // 10000 times.
  for (int i = 0; i < 10'000 && isThere(); ++i) std::this_thread::yield();
  EXPECT_FALSE(isThere());
}

TEST_F(People, WriteNoFasterThanTheyCanType) {
  for (int i = 0; i < 2000; ++i) amal.publish(topicOf(badr), message("Buy my coins!", amal));
  int heard = heardFrom(amal, badr);
  // A short burst is allowed, so some must arrive, but far fewer than the 2000 sent.
  EXPECT_GE(heard, 10);
  EXPECT_LT(heard, 100);

  // A tablet with a session of its own may come out of a hole in the network together with the phone.
  amal.data("/player/profile/edit",
            {{"username", "Amal_7"}, {"new_password", "secret"}, {"confirm_new_password", "secret"}});
  PlayerClient tablet(server.settings());
  tablet.accessToken =
      tablet.data("/player/login", {{"username", "Amal_7"}, {"password", "secret"}})["access_token"].toText();
  tablet.load();
  // All ten arrive although the phone has just reached its limit, so the tablet has an allowance
  // of its own.
  for (int i = 0; i < 10; ++i) tablet.publish(topicOf(badr), message("Sorry!", amal));
  EXPECT_EQ(heardFrom(tablet, badr), 10);
}

TEST_F(People, HearTheirClanAsSoonAsTheyHaveJoinedIt) {
  const std::string clan = "/international/mena/clan/3";
  for (auto* player : {&amal, &badr}) {
    EXPECT_FALSE(player->subscribe(clan));
    // Membership is checked at the moment of subscribing, so the same topic that was refused just
    // before is open now.
    server.setPlayer(player->id, "clan", 3);
    ASSERT_TRUE(player->subscribe(clan));
  }
  auto greeting = message("مرحبا", amal).set("type", kClanMessage).set("recipient", 3);
  amal.publish(clan, greeting);
  EXPECT_EQ(badr.event(kClanMessage)["message"]["text"].toText(), "مرحبا");
  server.setPlayer(badr.id, "clan", 0);
  amal.publish(clan, greeting);
  amal.waitUntilPublished();
  // Sent after the greeting is out, and read as the next event of any type: had the greeting still
  // reached badr, it would come first.
  badr.publish(topicOf(badr), message("end", badr, badr));
  EXPECT_EQ(badr.nextEvent()["type"].toInt(), kNewMessage) << "whoever has left hears nothing more";
}

TEST_F(People, HearOnlyTheirOwnTopics) {
  // Besides the topics of others these include wildcards: a plus stands for any one level and a
  // hash for all topics, so either would take in other players' messages.
  for (const auto& topic :
       {topicOf(badr), topicOf(badr) + "/status", std::string("/international/mena/player/+"),
        std::string("#"), std::string("/international/mena/clan/3")})
    EXPECT_FALSE(amal.subscribe(topic)) << topic;
  // Shows that the refusals above are due to the topics and not to the connection.
  EXPECT_TRUE(amal.subscribe(topicOf(amal)));
}
