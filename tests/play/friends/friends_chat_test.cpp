/*
 * Plays a conversation between the player on the screen and Layla, a bare client of the same
 * server. A message can reach the page in two ways, as an event from the broker and in the
 * conversation fetched by request. The tests pull the two apart by holding back replies, cutting
 * the broker or hiding the page, and then count how often a text is shown. Before each test a game
 * against Layla is begun and accepted, since the chat opens from that game's page.
 */
#include "app/main_scene.h"
#include "engine/preferences.h"
#include "model/games/current_game_holder.h"
#include "net/mqtt.h"
#include "support/friends_fixture.h"

using namespace velmora;

namespace {

struct Chat : Friends {
  // The page of a running game against Layla.
  void SetUp() override {
    Friends::SetUp();
    me().GameInvite(layla.id, {}, {}, false);
    player.settle();
    layla.data("/game/accept", {{"game_id", text(me().games[0]->id)}});
    openGame();
  }
  void openGame() {
    // Needs the main screen, and has the list drawn anew first, so that a game begun or changed
    // since then has its row to press.
    Stage::get().find<MainScene>()->UpdateGameList();
    player.settle();
    press("Layla");
    player.step(0.6);  // from then on it listens
  }
  void openChat() { press("Chat"); }
  void choose(const std::string& menuItem) {
    player.tap("Chat Menu Button");
    player.step(0.7);
    press(menuItem);
  }
  // Counts labels whose whole text is the given one. Where a message might be shown twice, sees()
  // would not notice it.
  int count(const std::string& written) {
    int found = 0;
    for (auto* label : Stage::get().root().allInChildren<Label>(false)) found += label->text() == written;
    return found;
  }
  // It sees messages in their order, so once it has kept a later one it knows of all before.
  void letTheServerCatchUp() {
    const PlayerClient::Form herself{{"player_id", text(layla.id)}};
    // Clears what an earlier call has left behind; an old "done" would end the wait below before
    // the server has got to the new one.
    layla.data("/player/messages/delete", herself);
    layla.publish(topicOf(layla.id), message(layla.id, layla.id, "done"));
    player.waitFor([&] { return layla.data("/player/messages", herself)["messages"].size() > 0; },
                   "the server");
  }
  void say(const std::string& written) {
    player.type("Write Message", written);
    player.tap("Send");
    player.step();
  }
};

}  // namespace

TEST_F(Chat, BeginsAsSoonAsTheOpponentHasAccepted) {
  leave();
  PlayerClient omar(server.settings());
  join(omar, "Omar");
  me().GameInvite(omar.id, {}, {}, false);
  player.settle();
  Stage::get().find<MainScene>()->UpdateGameList();
  press("Omar");
  player.step(0.6);  // from then on it listens
  openChat();
  EXPECT_TRUE(player.sees("Opponent_Has_Not_Accepted"));
  omar.data("/game/accept", {{"game_id", text(CurrentGameHolder::Game->id)}});
  player.waitFor([] { return CurrentGameHolder::Game->state == GameState::WAITING_FOR_OPPONENT_PLAYER; },
                 "the opponent");
  press("OK");
  openChat();
  EXPECT_TRUE(player.sees("Start_Chatting"));
}

TEST_F(Chat, GoesForthAndBack) {
  openChat();
  // A space and a zero-width non-joiner, so nothing that could be seen. It must not become a
  // message, and the page still invites the player to begin.
  say(" \u200C");
  EXPECT_TRUE(player.sees("Start_Chatting"));
  picture("chat/empty");
  say("مرحبا! كيف حالك؟");
  EXPECT_EQ(layla.event(101)["message"]["text"].toText(), "مرحبا! كيف حالك؟");
  writes(layla, "أهلا");
  hear("أهلا");
  // Tags, a placeholder, angle brackets and a percent sign have to appear as they were written,
  // not be taken for markup or filled in.
  writes(layla, "<b>Hello</b> $$username, I am <Layla> (100%) و أنا جاهزة 123");
  hear("<b>Hello</b> $$username, I am <Layla> (100%) و أنا جاهزة 123");
  writes(layla,
         "هذه رسالة طويلة جدا لأرى كيف تنكسر الأسطر في الفقاعة عندما لا يكفيها سطر واحد ولا حتى سطران اثنان");
  writes(layla, "Hello (again), how are you?");
  const std::string english =
      "This one is in English only, but it is long enough to need two lines or even three!";
  writes(layla, english);
  hear(english);
  say("😀 OK, let's play! نلعب الآن؟");
  say("هههه 😂😂 دورك ❤️");
  say("👍🏽👍🎉");
  player.settle();
  picture("chat/messages");
}

TEST_F(Chat, GoesOnWhenTheOpponentChoosesAnotherLanguage) {
  // The same account as Layla's, now in English. Its message comes over another topic than
  // topicOf() gives, and the player has to hear it there and still find it just once when the chat
  // is opened again.
  PlayerClient abroad(server.settings(), "en");
  abroad.signIn(layla);
  abroad.load();
  openChat();
  say("أين أنت؟");
  EXPECT_EQ(abroad.event(101)["message"]["text"], "أين أنت؟");
  abroad.publish("/international/player/" + text(me().id), message(layla.id, me().id, "In London!"));
  hear("In London!");
  leave();
  openChat();
  EXPECT_EQ(count("In London!"), 1);
}

TEST_F(Chat, WhatComesWhileItIsClosedIsCountedAndThenShownOnce) {
  writes(layla, "one");
  writes(layla, "two");
  player.waitFor([&] { return me().games[0]->unseenMessages == 2; }, "two messages");
  EXPECT_TRUE(player.sees("Unseen Messages"));
  picture("chat/unseen");
  openChat();
  EXPECT_FALSE(player.sees("Unseen Messages"));
  EXPECT_EQ(count("one") + count("two"), 2);

  // As while a round is played; the event is handed over after the conversation has been fetched.
  Node& page = player.find("GameSceneController");
  for (const auto& [written, secondsAgo] : {std::pair("late", 60), {"three", 0}}) {
    leave();
    page.setActive(false);
    layla.publish(
        topicOf(me().id),
        message(layla.id, me().id, written).set("timestamp", int64_t{std::time(nullptr)} - secondsAgo));
    letTheServerCatchUp();
    page.setActive(true);
    player.step(0.25);
    openChat();
    EXPECT_EQ(count(written), 1) << "also when the server was away since";
  }
  // Sender and text are those of a message already shown, so text alone must not decide what is a
  // repetition. Once "four" is heard, this one has come too, and the count is 2.
  writes(layla, "three");  // another one
  writes(layla, "four");
  hear("four");
  EXPECT_EQ(count("three"), 2);
}

TEST_F(Chat, WhatOvertakesALoadIsCountedNevertheless) {
  leave();
  askSlowly("/player/load", [] { Stage::get().find<MainScene>()->CatchUp(); });
  writes(layla, "one");
  player.waitFor([&] { return me().games[0]->unseenMessages == 1; }, "the message");
  // Now the slow reply comes in as well. It may have been put together before the message, and
  // must neither set the count back to 0 nor raise it to 2.
  player.settle();
  EXPECT_EQ(me().games[0]->unseenMessages, 1);
  EXPECT_TRUE(player.sees("Unseen Messages"));
}

TEST_F(Chat, IsErasedAsFarAsItWasHeard) {
  openChat();
  writes(layla, "old");
  hear("old");
  letTheServerCatchUp();
  const auto erase = [this] {
    player.tap("Chat Menu Button");
    player.step(0.7);
    player.tap("Delete Chat");
    player.step(0.5);
    player.tap("Yes");
  };
  // Being tuned in makes the chat fetch the conversation again. That reply still holds "old",
  // which the server has stored by now, and arrives when the player has already erased it.
  askSlowly("/player/messages",
            [] { MessagePipe::CreateEvent(PushEventType::TUNED_IN, Json::object(), false); });
  erase();
  player.settle();
  EXPECT_EQ(count("old"), 0) << "though a reply from before comes later";

  writes(layla, "older");
  hear("older");
  // Here the erasing itself is slow, and "newer" comes before it is answered. It was not there
  // when the player said Yes, so it has to stay.
  askSlowly("/player/messages/delete", erase);
  writes(layla, "newer");
  player.waitFor([&] { return count("newer") == 1; }, "the message");
  player.settle();
  EXPECT_EQ(count("older"), 0);
  EXPECT_EQ(count("newer"), 1);
}

TEST_F(Chat, WhatIsReadWhileItOpensIsSeen) {
  askSlowly("/player/messages", [this] { player.tap("Chat"); });
  writes(layla, "one");
  letTheServerCatchUp();
  player.settle();
  EXPECT_EQ(count("one"), 1);
  // Leaves the open page a little over a second to report the message as read. The restart then
  // takes the count from the server, where it would otherwise still be unseen.
  player.step(1.1);
  player.settle();
  restart();
  EXPECT_FALSE(player.sees("Unseen Messages"));
  EXPECT_LT(me().games[0]->unseenMessages, 1);
}

TEST_F(Chat, WhatWasWrittenWithoutAConnectionArrivesLater) {
  auto arrive = [&](size_t messages) {
    player.waitFor([&] { return layla.data("/player/messages", toMe())["messages"].size() == messages; },
                   std::to_string(messages) + " messages");
  };
  openChat();
  say("before");
  arrive(1);
  server.broker(false);
  // The client has to have noticed the loss before the next message is written; otherwise the test
  // might send it over a connection that still seems to be up.
  player.waitFor([] { return !Stage::get().find<Mqtt>()->IsConnected(); }, "the end of the connection");
  say("alone");
  server.broker(true);
  player.waitFor([] { return Stage::get().find<Mqtt>()->IsTunedIn(); }, "the connection");
  player.settle();
  EXPECT_EQ(count("before"), 1);
  EXPECT_EQ(count("alone"), 1);
  arrive(2);

  // Also for who has left the chat meanwhile, for so long that the game begins anew.
  server.broker(false);
  player.waitFor([] { return !Stage::get().find<Mqtt>()->IsConnected(); }, "the end of the connection");
  say("bye");
  leaveFor(95);
  seeMainScreen();
  server.broker(true);
  arrive(3);
}

TEST_F(Chat, ShowsTheSameWordTwice) {
  leave();
  writes(layla, "Hi");
  player.waitFor([&] { return me().games[0]->unseenMessages == 1; }, "the message");
  openGame();
  openChat();
  writes(layla, "Hi");
  // The first "Hi" came with the fetched conversation and the second as an event. They must not be
  // merged for being alike, nor be added again once the client has been online anew: 2, not 1, 3
  // or 4.
  letTheServerCatchUp();
  getOnline();
  player.step(1.5);
  player.settle();
  EXPECT_EQ(count("Hi"), 2);
}

TEST_F(Chat, OnlyTheOpponentIsHeard) {
  PlayerClient stranger(server.settings());
  join(stranger, "Stranger");
  openChat();
  writes(stranger, "Buy my coins!");
  stranger.publish(topicOf(me().id), message(layla.id, me().id, "I am Layla!"));
  stranger.publish(topicOf(me().id),
                   Json::object({{"type", 101}, {"sender", stranger.id}, {"recipient", me().id}}));
  // That something is missing can be told only after something later has come, so a real message
  // closes the row.
  writes(layla, "Hello");
  hear("Hello");
  letTheServerCatchUp();
  EXPECT_EQ(count("Buy my coins!") + count("I am Layla!"), 0);
  player.errors();  // the message without a text
}

TEST_F(Chat, CanBeReportedErasedAndEndedForAWhile) {
  openChat();
  writes(layla, "rude");
  hear("rude");
  player.tap("Chat Menu Button");
  player.step(0.7);
  picture("chat/menu");
  press("Report Chat");
  press("Yes");
  picture("chat/reported");
  press("OK");

  choose("Delete Chat");
  press("Yes");
  EXPECT_EQ(count("rude"), 0);
  EXPECT_TRUE(player.sees("Start_Chatting"));

  choose("Block Player");
  picture("chat/blocked");
  writes(layla, "let me in");
  // The server has to deal with "let me in" while the block still holds. Were the player unblocked
  // before that, the message would rightly be delivered and the last check would fail.
  letTheServerCatchUp();
  leave();
  EXPECT_FALSE(player.sees("Unseen Messages"));
  openChat();
  EXPECT_FALSE(player.sees("Write Message"));
  press("Unblock Player");
  writes(layla, "thanks");
  hear("thanks");
  EXPECT_EQ(count("let me in"), 0);
}

TEST_F(Chat, GoesOnAfterRequestsThatFail) {
  auto read = [&](const char* why) {
    EXPECT_TRUE(player.sees(why)) << why;
    press("OK");
  };
  server.refuse("/player/messages", "Not now.");
  openChat();
  picture("chat/failure");
  read("Not now.");
  EXPECT_FALSE(player.sees("Chat Page"));
  server.refuse("");
  openChat();
  writes(layla, "Hello");
  hear("Hello");
  for (auto [path, item] : {std::pair{"/chats/report", "Report Chat"},
                            {"/player/messages/delete", "Delete Chat"},
                            {"/player/block", "Block Player"}}) {
    server.refuse(path, "Not that.");
    choose(item);
    // Not all three commands ask for a confirmation, so Yes is pressed just where it is offered.
    if (player.sees("Yes")) press("Yes");
    read("Not that.");
  }
  server.loseRequest("/player/block");
  choose("Block Player");
  read("network error");
  // Neither the refused erasing nor the blocking that failed twice may have touched the
  // conversation, and writing still works.
  EXPECT_TRUE(player.sees("Hello"));
  say("Still here");
  EXPECT_EQ(layla.event(101)["message"]["text"].toText(), "Still here");
}

TEST_F(Chat, SaysWhyItIsClosed) {
  auto& game = *CurrentGameHolder::Game;
  auto refuses = [&](const char* why) {
    press("Chat");
    EXPECT_TRUE(player.sees(why)) << why;
    leave();
    EXPECT_FALSE(player.sees("Chat Page"));
  };
  game.state = GameState::WAITING_FOR_ACCEPTION;
  refuses("Opponent_Has_Not_Accepted");
  // Thirteen hours back is past the time allowed for chatting. The state is still the unaccepted
  // one, so this also shows that the age of the game is judged before its state.
  game.updatedAt -= 13 * 3600;
  refuses("Chat_Time_After_Game_Finish");
  game.updatedAt += 13 * 3600;
  game.state = GameState::CAN_PLAY_FIRST;
  // Takes the opponent out and leaves an empty one in its place; it is put back below, as the last
  // case needs Layla to be known but no friend.
  const Opponent opponent = std::exchange(game.opponent, {});
  refuses("Opponent_Is_Not_Set");
  game.opponent = opponent;

  Preferences::setText("receiveChatMessagesOption", "friends");
  refuses("User_Sent_Message_Isnt_Your_Friend_You_Want_To_See_Message");
  openChat();
  press("Show_Message");
  EXPECT_TRUE(player.sees("Start_Chatting"));
}

// The game begins anew after a long absence, and what was asked for before is answered only then.
TEST_F(Chat, MayBeLeftForLongWhileTheServerAnswers) {
  // A short delay is enough, because the taps before each absence do not wait for the reply.
  // Opening, unblocking and blocking are each cut off in this way, and the last page has to show
  // that the block took effect.
  server.answerAfter(0.05);
  player.tap("Chat");
  leaveFor(95);
  seeMainScreen();
  openGame();
  openChat();
  choose("Block Player");
  player.tap("Unblock Player");
  leaveFor(95);
  seeMainScreen();
  openGame();
  openChat();
  player.tap("Chat Menu Button");
  player.step(0.7);
  player.tap("Block Player");
  leaveFor(95);
  seeMainScreen();
  openGame();
  openChat();
  EXPECT_TRUE(player.sees("Unblock Player"));
}
