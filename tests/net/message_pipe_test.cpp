/*
 * Checks how the pipe reads the type of a message, whom it gives the event to and what it does
 * when nobody listens. Messages are put in through TriggerEvent or CreateEvent, so no broker is
 * needed, and two screens write down what they hear. Events without a listener are held, and
 * StartListening hands them over at once; many tests use this to see afterwards whether an event
 * was taken. The later tests bring sealed answers, listeners that fail or end the pipe, and
 * damaged messages.
 */
#include "net/message_pipe.h"

#include "core/push_event_type.h"
#include "random_numbers.h"
#include "signed_in_player.h"

using namespace velmora;

namespace {

struct Screen : Component {
  void on(const Json& event) { heard.push_back(event); }
  void listen(PushEventType type) { MessagePipe::StartListening(type, {this, &Screen::on}); }
  void stop() { MessagePipe::StopListening(this); }
  std::vector<Json> heard;
};

struct MessagePipeTest : SignedInPlayer {
  Screen& mainScene = stage.root().add("Main").add<Screen>();
  Screen& gamePage = stage.root().add("Game").add<Screen>();

  // value() throws on text that isn't JSON, so a slip in a test's message fails at once.
  static void arrive(const std::string& message) { MessagePipe::TriggerEvent(Json::parse(message).value()); }
  static Json json(const char* text) { return Json::parse(text).value(); }
};

std::string seal(const std::string& text, const std::string& id) {
  return PayloadCipher::GetInstance().XorTransform(text, id);
}

}  // namespace

TEST_F(MessagePipeTest, ATypeIsANumberOrAnExactName) {
  for (Json type : {Json(3), Json("3"), Json("OPPONENT_FINISH_FIRST")})
    EXPECT_EQ(parsePushEventType(type), PushEventType::OPPONENT_FINISH_FIRST);
  EXPECT_EQ(parsePushEventType("Clan_GAME_FOUND"), PushEventType::Clan_GAME_FOUND);
  EXPECT_EQ(parsePushEventType(7), PushEventType{7});
  // Refused are a wrong case, letters after the digits, a fraction, other kinds of JSON, and 5e9,
  // which is beyond a 32-bit int with its 2,147,483,647.
  for (Json type :
       {Json("opponent_finish_first"), Json("3x"), Json(3.5), Json(true), Json(), Json::array(), Json(5e9)})
    EXPECT_FALSE(parsePushEventType(type)) << type.dump();
}

TEST_F(MessagePipeTest, WhatNobodyListensToIsHeldInOrder) {
  arrive(R"({"type": 1, "data": {"id": 1}})");
  arrive(R"({"type": "GAME_ACCEPTED", "data": {"id": 2}})");
  arrive(R"({"type": 45, "data": {"id": 3}})");  // no screen ever asks for it
  // The number 1 and the name are the same type, so both held events are logged under the name.
  EXPECT_EQ(logged("unresponsived event received from GAME_ACCEPTED"), 2);
  // Hands over 1 and 2 before it returns; 4 then comes directly, which makes the order 1, 2, 4.
  mainScene.listen(PushEventType::GAME_ACCEPTED);
  arrive(R"({"type": 1, "data": {"id": 4}})");
  ASSERT_EQ(mainScene.heard.size(), 3u);
  for (auto [at, id] : {std::pair{0, 1}, {1, 2}, {2, 4}}) EXPECT_EQ(mainScene.heard[at]["id"], id);
  gamePage.listen(PushEventType::HQ_Result);
  EXPECT_TRUE(gamePage.heard.empty());

  mainScene.stop();
  arrive(R"({"type": 1, "data": {"id": 5}})");
  // Event 5 was held, as the screen had stopped. Once it is removed, listening again brings
  // nothing and the count stays at 3.
  MessagePipe::RemoveUnresponsiveEvent(PushEventType::GAME_ACCEPTED);
  mainScene.listen(PushEventType::GAME_ACCEPTED);
  EXPECT_EQ(mainScene.heard.size(), 3u);
}

TEST_F(MessagePipeTest, AScreenThatIsGoneTakesNoEvents) {
  Ref<Screen> gone = gamePage;
  gamePage.listen(PushEventType::GAME_ACCEPTED);
  gamePage.node().destroy();
  // Asks once more through a reference to a screen that has been destroyed. Neither this nor the
  // listening from before may take the event, or the main screen wouldn't find it held below.
  gone->listen(PushEventType::GAME_ACCEPTED);
  arrive(R"({"type": 1, "data": {"id": 1}})");
  mainScene.listen(PushEventType::GAME_ACCEPTED);
  EXPECT_EQ(mainScene.heard.size(), 1u);
}

TEST_F(MessagePipeTest, AScreenThatStopsLeavesTheOthersListening) {
  const auto type = PushEventType::OPPONENT_FINISH_FIRST;
  mainScene.listen(type);
  gamePage.listen(type);
  gamePage.listen(type);  // as a page does that is set up twice
  gamePage.listen(PushEventType::CLAN_LEAVE);
  // Has to end both types, and both of the two listenings to the same type.
  gamePage.stop();
  arrive(R"({"type": 22, "data": {"id": 1}})");
  arrive(R"({"type": 3, "data": {"id": 1}})");
  EXPECT_EQ(mainScene.heard.size(), 1u);
  EXPECT_TRUE(gamePage.heard.empty());
  mainScene.stop();
  arrive(R"({"type": 3, "data": {"id": 2}})");
  // Event 1 was delivered to the main screen and so isn't held, while 2 came when nobody listened.
  // The page therefore gets just 2.
  gamePage.listen(type);
  EXPECT_EQ(mainScene.heard.size(), 1u);
  ASSERT_EQ(gamePage.heard.size(), 1u);
  EXPECT_EQ(gamePage.heard[0]["id"], 2);
}

TEST_F(MessagePipeTest, TheEventIsTheDataOrTheWholeMessage) {
  // A join request is passed on whole even though it has data. CLAN_LEAVE, which is number 22,
  // gives its data, or the whole message when the data is empty.
  for (auto type : {PushEventType::PENDING_JOIN_REQUEST, PushEventType::CLAN_LEAVE}) mainScene.listen(type);
  for (const char* message : {R"({"type": "PENDING_JOIN_REQUEST", "data": {"a": 1}})",
                              R"({"type": 22, "data": {"a": 1}})", R"({"type": 22, "data": {}})"})
    arrive(message);
  ASSERT_EQ(mainScene.heard.size(), 3u);
  EXPECT_EQ(mainScene.heard[0]["data"]["a"], 1);
  EXPECT_EQ(mainScene.heard[1], json(R"({"a": 1})"));
  EXPECT_EQ(mainScene.heard[2]["type"], 22);

  // The last argument decides whether the event is marked with is_fake.
  MessagePipe::CreateEvent(PushEventType::CLAN_LEAVE, json(R"({"b": 1})"), true);
  MessagePipe::CreateEvent(PushEventType::CLAN_LEAVE, json(R"({"b": 1})"), false);
  EXPECT_EQ(mainScene.heard[3], json(R"({"b": 1, "is_fake": true})"));
  EXPECT_EQ(mainScene.heard[4], json(R"({"b": 1})"));
}

TEST_F(MessagePipeTest, ANewLevelIsAppliedWholeOrNotAtAll) {
  std::vector<std::pair<int, int>> levels;
  gameLink.setLevel = [&](int level, int maxXp) { levels.emplace_back(level, maxXp); };
  const char* event = R"({"type": 1, "data": {"change_level": true, "level": 12, "max_xp": 3000}})";
  arrive(event);  // nobody listens to the event that brings it
  EXPECT_TRUE(levels.empty());
  mainScene.listen(PushEventType::GAME_ACCEPTED);
  // The same event is now delivered a second time, after the held one, and still the level is set
  // just once.
  arrive(event);
  // This one lacks max_xp, the next says false, and the third has an object in place of a truth
  // value. None may change the level, but the listener gets them: 1 held + 1 repeated + 3 = 5.
  arrive(R"({"type": 1, "data": {"change_level": true, "level": 13}})");
  arrive(R"({"type": 1, "data": {"change_level": false, "level": 13, "max_xp": 1}})");
  arrive(R"({"type": 1, "data": {"change_level": {"a": 1}, "level": 13, "max_xp": 1}})");
  EXPECT_EQ(levels, (std::vector<std::pair<int, int>>{{12, 3000}}));
  EXPECT_EQ(mainScene.heard.size(), 5u);
  // Applying a level makes an event of its own, which has been held until now. There is one, as
  // one level was applied.
  gamePage.listen(PushEventType::CHANGE_LEVEL);
  ASSERT_EQ(gamePage.heard.size(), 1u);
  EXPECT_EQ(gamePage.heard[0]["level"], 12);
}

TEST_F(MessagePipeTest, AnswersOfTheOtherSideAreReadable) {
  // Both types carry the same content, 3 under "round" and 54 under "clanRound".
  for (int type : {3, 54}) mainScene.listen(PushEventType{type});
  for (auto [type, round] : {std::pair{3, "round"}, {54, "clanRound"}}) {
    mainScene.heard.clear();
    auto result = Json::object({{"question_id", 7}, {"answer", seal("2", "7")}, {"status", seal("1", "7")}});
    // The question's other fields are sealed with the id 7, so id_enc has to be opened before
    // them. The results above name their question_id openly.
    auto question = Json::object({{"is_super_encrypted", true},
                                  {"id_enc", seal("7", "")},
                                  {"question", seal(PayloadCipher::ToBase64("ما هذا؟"), "7")},
                                  {"answer", seal("3", "7")}});
    auto sealed =
        Json::object({{"opponent_results", Json::array({result})}, {"questions", Json::array({question})}});
    auto message = Json::object({{"type", type}, {"data", Json::object({{round, sealed}})}});
    MessagePipe::TriggerEvent(message);
    ASSERT_EQ(mainScene.heard.size(), 1u);
    const Json& got = mainScene.heard[0][round];
    EXPECT_EQ(got["opponent_results"][0]["answer"], "2");
    EXPECT_EQ(got["opponent_results"][0]["status"], "1");
    EXPECT_EQ(got["questions"][0]["question"], "ما هذا؟");
    EXPECT_EQ(got["questions"][0]["id"], "7");

    for (const char* broken : {"no token", "YWJj"}) {  // the event goes on as it stands
      message.at("data").at(round).at("opponent_results").at(0).set("answer", broken);
      MessagePipe::TriggerEvent(message);
      EXPECT_EQ(mainScene.heard.back()[round]["opponent_results"][0]["answer"], broken);
    }
  }
}

TEST_F(MessagePipeTest, AListenerMayEndEverything) {
  // Two events are held, and the listener ends the pipe at the first. The second mustn't be handed
  // over from a pipe that is gone, so there is one call.
  for (int id : {1, 2}) MessagePipe::CreateEvent(PushEventType::CLAN_KICK, Json::object({{"id", id}}), false);
  // Static, so that the listener needs to capture nothing that could go away with the pipe. It is
  // set to 0 separately because it keeps its value when the test is repeated in one process.
  static int calls;
  calls = 0;
  MessagePipe::StartListening(PushEventType::CLAN_KICK, [](const Json&) {
    ++calls;
    MessagePipe::DestroyMessagePipe();
  });
  EXPECT_EQ(calls, 1);
}

TEST_F(MessagePipeTest, AFaultyListenerCostsNobodyElseTheEvent) {
  // Reads a field that the event doesn't have. It is registered before the screen, which has to
  // get the event all the same, and the fault is logged under the type's name.
  MessagePipe::StartListening(PushEventType::GAME_EXPIRED, [](const Json& event) { event["none"].toInt(); });
  mainScene.listen(PushEventType::GAME_EXPIRED);
  arrive(R"({"type": 2, "data": {"id": 1}})");
  EXPECT_EQ(mainScene.heard.size(), 1u);
  EXPECT_EQ(logged("event GAME_EXPIRED"), 1);
}

// What the broker hands over may hold anything.
TEST_F(MessagePipeTest, NoMessageBringsItDown) {
  std::mt19937 random = randomNumbers();
  for (int type = 0; type < 60; ++type)
    if (type % 7) mainScene.listen(PushEventType{type});
  // Has a level, a result and a sealed question at once, so that damage to it can reach the code
  // for each of them.
  const std::string sound =
      Json::object({{"type", 3}, {"data", json(R"({"change_level": true, "level": 1, "max_xp": 2, "round":
      {"opponent_results": [{"question_id": 7, "answer": "VVE9PTphYmNkZWY=", "status": "VVE9PTphYmNkZWY="}],
       "questions": [{"is_super_encrypted": true, "id_enc": "VVE9PTphYmNkZWY=", "choices": ["a", "b"]}]}})")}})
          .dump();
  const char* pieces[] = {"null", "[]",       "{}",       "\"\"",  "54",   "-1",
                          "true", "\"data\"", "\"type\"", "[[1]]", "1e99", "\\u0000"};
  size_t read = 0, heard = 0;
  for (int i = 0; i < 20'000; ++i) {
    auto text = sound;
    for (int changes = 1 + random() % 3; changes; --changes) {
      // Up to three changes take away at most 11 characters each, far fewer than the text has, so
      // its size can't become 0 here.
      auto at = random() % text.size();
      // Half of the changes overwrite a byte with any value, even one that isn't valid UTF-8. The
      // others put in pieces of JSON, which are likelier to leave something that can still be
      // parsed.
      if (random() % 2)
        text[at] = static_cast<char>(random());
      else
        text.replace(at, random() % 12, pieces[random() % std::size(pieces)]);
    }
    auto message = Json::parse(text);
    if (!message || !message->isObject()) continue;
    ++read;
    MessagePipe::TriggerEvent(std::move(*message));
    heard += mainScene.heard.size();
    mainScene.heard.clear();
  }
  // Without these two the test would pass even if hardly a changed message could be read or
  // reached the screen.
  EXPECT_GT(read, 100u);
  EXPECT_GT(heard, 100u);
  // After all this a plain event still has to arrive, once.
  arrive(R"({"type": 1, "data": {"id": 1}})");
  EXPECT_EQ(mainScene.heard.size(), 1u);
}
