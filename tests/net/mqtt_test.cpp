/*
 * Runs the game's real-time connection against a real broker and breaks it in many ways: stopping
 * or killing the broker, cutting the line at a chosen packet, ending the game, or changing
 * players. The fixture's listening opens the connection, send() and reaches() test the way to the
 * player, and write() and hasSaid() the way back. The broker's callbacks fill lists that are
 * shared under a lock, while waitFor lets the game run on until a condition holds. Tests compare
 * whole lists where they can, which shows loss, repetition and wrong order at once.
 */
#include "net/mqtt.h"

#include <dlfcn.h>
#include <netdb.h>
#include <netinet/in.h>
#include <signal.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include <fstream>

#include "breakable_line.h"
#include "core/chat_pace.h"
#include "core/push_event_type.h"
#include "net/mqtt_connection_status_controller.h"
#include "net/received_messages.h"
#include "server/net/broker.h"
#include "server/net/signature.h"
#include "signed_in_player.h"

using namespace velmora;

// DNS answers for this host when nobody holds its lock.
static constexpr std::string_view kSilentHost = "silent";
// A test that holds this keeps the look-up below from returning.
static std::mutex silence;
// Defined in the program itself, this takes the place of the C library's function for the whole
// process. Other hosts are passed on.
extern "C" int getaddrinfo(const char* host, const char* service, const addrinfo* hints, addrinfo** found) {
  if (host && host == kSilentHost) {
    std::lock_guard wait(silence);
    return EAI_AGAIN;
  }
  // RTLD_NEXT finds the definition after this one; the plain name would call this function again.
  static const auto real = reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, "getaddrinfo"));
  return real(host, service, hints, found);
}

namespace {

// A signed-in player and a real broker.
struct MqttTest : SignedInPlayer {
  TemporaryFolder brokerFolder;
  // Declared before the broker, as are the lists, because its callbacks use them: members are
  // destroyed in reverse, so the broker goes first.
  std::mutex lock;
  std::vector<int64_t> left;      // whose connection the broker has lost
  std::vector<std::string> said;  // by players
  Json players = Json::object();  // what the broker's rules know of them
  server::Broker broker{{.authority = Keys::get().authority,
                         .folder = brokerFolder.path().string(),
                         .secret = "secret",
                         .greet = [this] { tellBroker(); },
                         .hear = [this](auto&, auto& message) { add(said, message["content"].toText()); },
                         .leave = [this](int64_t player) { add(left, player); }}};
  Listener& screen = stage.root().add("Main").add<Listener>();
  int64_t newest = 100;
  // Gives 101 and signs that player in as well. Tests that need somebody else count newest up, so
  // no id comes twice within a test.
  const int64_t me = playerId = ++newest;
  const std::string ownTopic = AppConstants::playerTopicPrefix + std::to_string(me);

  MqttTest() {
    // Made from playerId at each call, so changing playerId is enough to sign in as somebody else.
    gameLink.chatToken = [this] { return server::chatToken("secret", std::to_string(playerId), "device-0"); };
    AppConstants::mqttPort = broker.port();
    broker.start();
  }
  void tellBroker() { broker.publish(server::Broker::kPlayers, players.dump()); }
  void joinClan() {
    // Until the broker has heard of this it refuses the player the clan's topic.
    players.set(std::to_string(me), Json::object({{"clan", 5}}));
    tellBroker();
  }

  template <class Thing>
  void add(std::vector<Thing>& to, Thing thing) {
    {
      std::lock_guard guard(lock);
      to.push_back(thing);
    }
    // The task does nothing, but it gives the main thread a reason to wake and look again. It is
    // posted after the lock is released, since has() takes the same lock there.
    MainThread::post([] {});
  }
  template <class Thing>
  bool has(const std::vector<Thing>& in, const Thing& thing) {
    std::lock_guard guard(lock);
    return std::ranges::find(in, thing) != in.end();
  }
  void listen() { MessagePipe::StartListening(PushEventType::GAME_ACCEPTED, {&screen, &Listener::on}); }
  Mqtt* mqtt() { return stage.find<Mqtt>(); }
  bool connect() {
    listen();
    // Being connected doesn't mean that the subscription has arrived, so a message has to make the
    // whole way as well.
    return waitFor([&] { return mqtt() && mqtt()->IsConnected(); }) && reaches(ownTopic);
  }
  void send(const std::string& topic, int id) {
    broker.publish(topic, Json::object({{"type", 1}, {"data", Json::object({{"id", id}})}}).dump());
  }
  void write(const std::string& text) const {  // to another player
    // The text is also the message's id, and hasSaid() finds a message by its text alone, so keep
    // the texts within a test different.
    MessagePipe::PublishMessageToTopic(
        AppConstants::playerTopicPrefix + "7",
        Json::object(
            {{"type", 101}, {"sender", playerId}, {"recipient", 7}, {"content", text}, {"message_id", text}})
            .dump());
  }
  bool hasSaid(const std::string& text) {
    return waitFor([&] { return has(said, text); });
  }
  // The only child of this program.
  static int mosquitto() {
    int id = 0;
    // Linux lists children by the thread that started them, so the threads are gone through until
    // one has a child. The result is 0 if there is none, and kill() with 0 would hit the test's
    // own process group: call this while the broker runs.
    for (const auto& thread : std::filesystem::directory_iterator("/proc/self/task"))
      if (!id) std::ifstream(thread.path() / "children") >> id;
    return id;
  }
  // Asks until an answer comes: a subscription takes its time to reach the broker.
  bool reaches(const std::string& topic) {
    // Goes on counting over calls and tests, so a late answer to an earlier call is below first
    // and isn't taken for a new one. Starting above 1000 also keeps clear of the small ids that
    // tests send themselves.
    static int last = 1000;
    int first = last + 1;
    bool came = waitFor([&] {
      send(topic, ++last);
      return !screen.heard.empty() && screen.heard.back()["id"].toInt() >= first;
    });
    // If 1001 to 1004 were sent and 1002 has come, 1003 and 1004 are still on their way. Waiting
    // for the last keeps them out of what the test hears next.
    return came && waitFor([&] { return screen.heard.back()["id"] == last; });
  }
};

}  // namespace

TEST_F(MqttTest, MessagesComeOneAFrameInTheirOrder) {
  ASSERT_TRUE(connect());
  screen.heard.clear();
  // Two that aren't JSON objects and one of an unknown type have to be dropped without holding up
  // what follows.
  broker.publish(ownTopic, "no JSON");
  broker.publish(ownTopic, "[1]");
  broker.publish(ownTopic, R"({"type": "unknown"})");
  // A million characters long and sent before the short ones, it still has to come first.
  broker.publish(ownTopic,
                 R"({"type": 1, "data": {"id": 0, "long": ")" + std::string(1'000'000, 'x') + "\"}}");
  for (int id = 1; id < 10; ++id) send(ownTopic, id);
  size_t most = 0, before = 0;
  ASSERT_TRUE(waitFor([&] {
    // How many events came between two looks; ten at once would give 10 here.
    most = std::max(most, screen.heard.size() - before);
    before = screen.heard.size();
    return before == 10;
  }));
  EXPECT_EQ(most, 1u);
  for (int id = 0; id < 10; ++id) EXPECT_EQ(screen.heard[id]["id"], id);
  EXPECT_EQ(logged("no JSON object came on"), 2);
  EXPECT_EQ(logged("a message of an unknown type"), 1);
}

TEST_F(MqttTest, ItComesBackWithItsTopicsWhenTheBrokerDoes) {
  ASSERT_TRUE(connect());
  joinClan();
  const auto clanTopic = AppConstants::clanTopicPrefix + "5";
  gameLink.clanId = [] { return 5; };

  Node& lamp = stage.root().add("Lamp");
  // Inactive while its fields are set, so that the controller starts with them. Without removed =
  // false it would take its node away, as the last test shows.
  lamp.setActive(false);
  auto& status = lamp.add<MqttConnectionStatusController>();
  status.statusText = lamp.add<Label>();
  status.removed = false;
  lamp.setActive(true);
  frame();
  const auto green = status.statusText->color();

  broker.stop();
  ASSERT_TRUE(waitFor([&] { return !mqtt()->IsConnected(); }));
  frame();
  EXPECT_NE(status.statusText->color(), green);
  // Asked for and written while there is no connection: both have to be kept and carried out when
  // the broker is back.
  MessagePipe::SubscribeToClan();
  write("early");
  broker.start();
  ASSERT_TRUE(waitFor([&] { return mqtt()->IsConnected(); }));
  frame();
  EXPECT_EQ(status.statusText->color(), green);
  EXPECT_TRUE(reaches(ownTopic));
  EXPECT_TRUE(reaches(clanTopic));
  EXPECT_EQ(logged("no real-time connection"), 1);
  write("late");
  EXPECT_TRUE(hasSaid("late"));
  EXPECT_EQ(said, (std::vector<std::string>{"early", "late"}));

  MessagePipe::UnSubscribeFromClan();
  screen.heard.clear();
  ASSERT_TRUE(reaches(ownTopic));  // the broker has seen it by now
  screen.heard.clear();
  send(clanTopic, 1);
  ASSERT_TRUE(reaches(ownTopic));
  // The clan's message was sent before the numbers of reaches(), so if the topic were still
  // subscribed, its 1 would stand first.
  EXPECT_NE(screen.heard[0]["id"], 1);
}

TEST_F(MqttTest, ADeadBrokerIsStartedAgain) {
  joinClan();
  // Known before the connection opens, so the clan's topic has to be subscribed to without a call
  // of SubscribeToClan, and again after the restart.
  gameLink.clanId = [] { return 5; };
  ASSERT_TRUE(connect());
  // SIGKILL can't be caught, so the broker gets no chance to save anything or say goodbye.
  kill(mosquitto(), SIGKILL);
  ASSERT_TRUE(waitFor([&] { return !mqtt()->IsConnected(); }));
  ASSERT_TRUE(waitFor([&] { return mqtt()->IsTunedIn(); }));
  EXPECT_TRUE(reaches(AppConstants::clanTopicPrefix + "5"));
}

// A message takes a packet each way. Either may be the one that is lost.
TEST_F(MqttTest, WhatIsWrittenArrivesOnceWhereverTheConnectionBreaks) {
  BreakableLine line(Keys::get().authority, broker.port());
  // Has to be set before connect(), or the game would go to the broker directly.
  AppConstants::mqttPort = line.port();
  ASSERT_TRUE(connect());
  std::vector<std::string> written;
  for (int packets : {1, 2}) {
    // Confirmations from before would otherwise use up the packets that are counted from here.
    ASSERT_TRUE(waitFor([&] { return line.isQuiet(); }));
    line.breakAfter(packets);
    for (const char* each : {"a", "b"}) write(written.emplace_back(each + std::to_string(packets)));
    ASSERT_TRUE(waitFor([&] { return line.hasBroken(); }));
    ASSERT_TRUE(hasSaid(written.back()));
  }
  // Equal lists mean that what was sent again after a break wasn't heard twice.
  EXPECT_EQ(said, written);
}

TEST_F(MqttTest, AnEventIsTakenForNoOtherWhereverTheConnectionBreaks) {
  BreakableLine line(Keys::get().authority, broker.port());
  AppConstants::mqttPort = line.port();
  ASSERT_TRUE(connect());
  screen.heard.clear();
  ASSERT_TRUE(waitFor([&] { return line.isQuiet(); }));
  // The event itself passes and the line breaks at the packet after it, so the broker can't know
  // that the event has arrived.
  line.breakAfter(1);
  send(ownTopic, 0);
  ASSERT_TRUE(waitFor([&] { return line.hasBroken(); }));
  // Waits for the loss first, as the old connection might still count as tuned in and satisfy the
  // next line at once.
  ASSERT_TRUE(waitFor([&] { return !mqtt()->IsTunedIn(); }));
  ASSERT_TRUE(waitFor([&] { return mqtt()->IsTunedIn(); }));
  constexpr int kLast = 20;  // the numbers that the broker gives them have come round by then
  for (int id = 1; id <= kLast; ++id) send(ownTopic, id);
  // More than 20 means 21 events, 0 to 20. One that came twice, or was mistaken for another, would
  // shift the ids below.
  ASSERT_TRUE(waitFor([&] { return screen.heard.size() > kLast; }));
  for (int id = 0; id <= kLast; ++id) EXPECT_EQ(screen.heard[id]["id"], id);
}

// The connection only seems to be there, and the broker drops what comes faster than people write.
TEST_F(MqttTest, WhatIsWrittenInAHoleArrivesHoweverMuchItIs) {
  ASSERT_TRUE(connect());
  const int process = mosquitto();
  // A stopped process keeps its sockets open, so the game notices nothing and goes on writing to a
  // broker that reads nothing. SIGKILL then ends it even while it is stopped.
  kill(process, SIGSTOP);
  std::vector<std::string> written;
  for (int i = 0; i < 12; ++i) write(written.emplace_back(std::to_string(i)));
  kill(process, SIGKILL);
  ASSERT_TRUE(waitFor([&] { return !mqtt()->IsConnected(); }));
  ASSERT_TRUE(hasSaid(written.back()));
  EXPECT_EQ(said, written);
}

TEST_F(MqttTest, WhatIsRefusedHoldsNothingElseUp) {
  ASSERT_TRUE(connect());
  // "#" is a wildcard, which MQTT allows in subscriptions but not in the topic of a message.
  MessagePipe::PublishMessageToTopic("#", "{}");                   // by mosquitto
  MessagePipe::PublishMessageToTopic(ownTopic + "/status", "{}");  // by the broker's rules
  write("next");
  EXPECT_TRUE(hasSaid("next"));
}

TEST_F(MqttTest, WhatTheBrokerHasConfirmedOutlivesIt) {
  BreakableLine line(Keys::get().authority, broker.port());
  AppConstants::mqttPort = line.port();
  ASSERT_TRUE(connect());
  // The callback that hears messages needs this lock, so they stay confirmed by the broker but
  // unheard. Don't call has() or hasSaid() before it is unlocked: the lock can't be taken twice by
  // one thread.
  std::unique_lock busy(lock);  // the server has no time to hear
  std::vector<std::string> written;
  for (int i = 0; i < 6; ++i) write(written.emplace_back(std::to_string(i)));
  // The game has no reason to send these six again, so from here on it is up to the server's side
  // to keep them.
  ASSERT_TRUE(waitFor([&] { return line.confirmed() == 6; }));
  kill(mosquitto(), SIGKILL);
  ASSERT_TRUE(waitFor([&] { return !mqtt()->IsConnected(); }));
  busy.unlock();
  ASSERT_TRUE(hasSaid(written.back()));
  EXPECT_EQ(said, written);
}

TEST_F(MqttTest, WhatWaitsForAConnectionOutlivesTheGame) {
  BreakableLine line(Keys::get().authority, broker.port());
  AppConstants::mqttPort = line.port();
  ASSERT_TRUE(connect());
  auto writeAndLeave = [&](const std::vector<std::string>& texts) {
    broker.stop();
    ASSERT_TRUE(waitFor([&] { return !mqtt()->IsConnected(); }));
    // As its own process, which ends right after the last tap.
    const int game = fork();
    // fork() copies just the calling thread, and SIGKILL runs no destructors and flushes nothing.
    // A text can therefore outlive the child only if write() has stored it before it returns.
    if (!game) {
      for (const auto& text : texts) write(text);
      raise(SIGKILL);
    }
    waitpid(game, nullptr, 0);
    // This process didn't write the texts itself. Ending its pipe makes the next listen() open a
    // new one, which has to find what the child left.
    MessagePipe::DestroyMessagePipe();
    frame();
    broker.start();
  };
  const std::vector<std::string> mine{"one", "two"};
  writeAndLeave(mine);
  listen();
  ASSERT_TRUE(hasSaid("two"));
  EXPECT_EQ(said, mine);
  writeAndLeave({"nobody else's"});
  // The text just written belongs to the player from before and has to stay unsent while somebody
  // else plays.
  playerId = ++newest;
  listen();
  write("hers");
  ASSERT_TRUE(hasSaid("hers"));
  // "one", "two" and "hers" make 3; a fourth would be the other player's text sent in her name.
  EXPECT_EQ(line.written(), 3);
}

// Each start of the game sends some at once, and somebody else may write on the same device meanwhile.
TEST_F(MqttTest, ManyThatWaitAllArriveWhoeverPlaysInBetween) {
  ASSERT_TRUE(connect());
  broker.stop();
  ASSERT_TRUE(waitFor([&] { return !mqtt()->IsConnected(); }));
  std::vector<std::string> written;
  // Twice what one start sends, so the second half is still waiting when the players change.
  for (int i = 0; i < 2 * ChatPace::kSent; ++i) write(written.emplace_back(std::to_string(i)));
  broker.start();
  // The last of the first batch has index kSent - 1.
  ASSERT_TRUE(hasSaid(written[ChatPace::kSent - 1]));
  auto signIn = [&](int64_t player) {
    MessagePipe::DestroyMessagePipe();
    frame();
    playerId = player;
    listen();
  };
  signIn(++newest);
  write("hers");
  ASSERT_TRUE(hasSaid("hers"));
  signIn(me);
  ASSERT_TRUE(hasSaid(written.back()));
  // Where hers falls among the others is left open, so it is taken out before the order is
  // compared.
  std::erase(said, "hers");
  EXPECT_EQ(said, written);
}

// Whoever joins a clan may be faster than the server's word to the broker.
TEST_F(MqttTest, ARefusedTopicIsAskedForAgain) {
  Listener& catchingUp = stage.root().add("Catching up").add<Listener>();
  MessagePipe::StartListening(PushEventType::TUNED_IN, {&catchingUp, &Listener::on});
  ASSERT_TRUE(connect());
  // Tuning in is itself an event, which came once with the connection.
  EXPECT_EQ(catchingUp.heard.size(), 1u);
  gameLink.clanId = [] { return 5; };
  MessagePipe::SubscribeToClan();
  ASSERT_TRUE(reaches(ownTopic));  // the broker has refused it by now
  joinClan();
  // A second one has to come when the refused topic is granted, so that screens fetch what they
  // missed meanwhile.
  EXPECT_TRUE(waitFor([&] { return catchingUp.heard.size() == 2; })) << "the clan has been talking";
  EXPECT_TRUE(reaches(AppConstants::clanTopicPrefix + "5"));
}

// While the game is hidden no frame takes anything.
TEST(ReceivedMessagesTest, ChatHoldsNothingUpAndNeverPilesUp) {
  ReceivedMessages received;
  auto put = [&](int type, int id) { received.put(Json::object({{"type", type}, {"id", id}})); };
  // Odd ids get type 101 and even ones 103, both of them chat.
  for (int id = 0; id < 2000; ++id) put(id % 2 ? 101 : 103, id);
  put(3, 1);
  put(9, 2);
  // Put in last but taken first: other events overtake the chat and keep their own order.
  EXPECT_EQ((*received.take())["id"], 1);
  EXPECT_EQ((*received.take())["id"], 2);
  // Of the 2000 the latest kMostChat are left, oldest first; the ones before them were dropped.
  for (int id = 2000 - static_cast<int>(ReceivedMessages::kMostChat); id < 2000; ++id)
    EXPECT_EQ((*received.take())["id"], id);
  EXPECT_FALSE(received.take());
}

TEST_F(MqttTest, ItOpensOnlyForAPlayerWhoIsKnown) {
  auto token = gameLink.chatToken;
  gameLink.chatToken = [] { return std::string(); };
  listen();
  // Neither listening nor an event made inside the game may open a connection while there is no
  // token.
  MessagePipe::ChangeLevelHandler(Json::parse(R"({"change_level": true, "level": 1, "max_xp": 1})").value());
  EXPECT_EQ(mqtt(), nullptr);
  gameLink.chatToken = token;
  ASSERT_TRUE(connect());

  // Somebody else signs in.
  MessagePipe::DestroyMessagePipe();
  // The connection's node is gone only after a frame.
  frame();
  EXPECT_EQ(mqtt(), nullptr);
  playerId = ++newest;
  listen();
  ASSERT_TRUE(waitFor([&] { return mqtt()->IsConnected(); }));
  EXPECT_TRUE(reaches(AppConstants::playerTopicPrefix + std::to_string(playerId)));
  EXPECT_FALSE(has(left, me));  // who says goodbye isn't lost
}

TEST_F(MqttTest, WhoeverLeavesWaitsForNoLookUpOfAName) {
  // Held until the test's end, so the first look-up is still hanging while connect() below has to
  // succeed.
  std::lock_guard noAnswer(silence);
  const auto host = std::exchange(AppConstants::mqttHost, kSilentHost);
  listen();
  MessagePipe::DestroyMessagePipe();
  frame();
  AppConstants::mqttHost = host;
  EXPECT_TRUE(connect());
}

// Every one on another machine does. Here the door is too small for two, and somebody stands in it.
TEST_F(MqttTest, ABrokerThatTakesItsTimeToAnswerIsGreeted) {
  const int door = socket(AF_INET, SOCK_STREAM, 0), other = socket(AF_INET, SOCK_STREAM, 0);
  sockaddr_in address{};
  socklen_t size = sizeof address;
  // Listening without bind() makes the system choose a port. With a backlog of 0 Linux lets one
  // connection wait, and other takes that place, so the game's attempt gets no answer.
  ASSERT_EQ(::listen(door, 0), 0);
  getsockname(door, reinterpret_cast<sockaddr*>(&address), &size);
  ASSERT_EQ(::connect(other, reinterpret_cast<const sockaddr*>(&address), size), 0);
  AppConstants::mqttPort = ntohs(address.sin_port);
  listen();
  // The state SYN_SENT, in which a connection has asked and not been answered.
  constexpr auto kUnanswered = " 02 ";  // in the system's list of connections
  ASSERT_TRUE(waitFor([&] { return Files::read("/proc/net/tcp")->find(kUnanswered) != std::string::npos; }));
  // Takes other out of the queue. The game's repeated attempt then finds room, and the second
  // accept returns it.
  close(accept(door, nullptr, nullptr));
  const int phone = accept(door, nullptr, nullptr);
  constexpr char kHandshake = 22;  // of TLS
  char first = 0;
  // MSG_DONTWAIT returns at once when nothing has come; a blocking call would stop the frames in
  // which the game goes on.
  EXPECT_TRUE(waitFor([&] { return recv(phone, &first, 1, MSG_DONTWAIT) == 1; }));
  EXPECT_EQ(first, kHandshake);
  for (const int each : {phone, other, door}) close(each);
}

TEST_F(MqttTest, ABrokerThatCantBeTrustedIsRefused) {
  TemporaryFolder folder;
  auto settings = Keys::get().settings;
  // A newly made authority that didn't sign the broker's certificate. It has to be in the settings
  // before listen() opens the connection.
  settings.set("tls.authorityFile", server::Authority(folder.path().string()).authorityFile);
  Settings::use(settings);
  listen();
  EXPECT_TRUE(waitFor([&] { return logged("no real-time connection"); }));
  EXPECT_FALSE(mqtt()->IsConnected());
}

TEST_F(MqttTest, PlayersDontSeeTheStateOfTheConnection) {
  // Here removed keeps its default, unlike in the test with the lamp above, so the whole node has
  // to go.
  stage.root().add("Lamp").add<MqttConnectionStatusController>();
  frame();
  EXPECT_EQ(stage.find("Lamp"), nullptr);
}
