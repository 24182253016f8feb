/*
 * Checks that Network::CheckEncryption makes sealed questions and results readable in place,
 * depending on the name of the request. The helpers build replies the way a server would: a
 * question's fields are sealed with the question's id, and the id itself travels sealed in id_enc.
 * The tests then compare the changed reply with the plain text, or with the untouched original
 * where nothing may be opened.
 */
#include "net/protected_answers.h"

#include "signed_in_player.h"

using namespace velmora;

namespace {

std::string seal(const std::string& text, const std::string& id) {
  return PayloadCipher::GetInstance().XorTransform(text, id);
}
// Texts are put into Base64 before sealing, while numbers such as the answer are sealed directly.
// Opening them has to follow the same difference.
Json choices(const std::string& id) {
  Json all;
  for (const char* text : {"Я", "ب", "ج", "د"}) all.add(seal(PayloadCipher::ToBase64(text), id));
  return all;
}
Json question(const std::string& id) {
  return Json::object(
      {{"is_super_encrypted", true},
       {"id_enc", seal(id, "")},
       {"question", seal(PayloadCipher::ToBase64("ما عاصمة الأردن؟"), id)},
       {"choices", choices(id)},
       {"answer", seal("3", id)},
       {"answer_percentage", Json::array({seal("10", id), seal("20", id), seal("30", id), seal("40", id)})}});
}
// The question_id stays plain and is the key for the other two fields.
Json result(int id) {
  return Json::object({{"question_id", id},
                       {"status", seal("1", std::to_string(id))},
                       {"answer", seal("4", std::to_string(id))}});
}
// The question has id 123 and the result id 5, so opening a result with the question's key would
// be noticed.
Json round() {
  return Json::object(
      {{"questions", Json::array({question("123")})}, {"opponent_results", Json::array({result(5)})}});
}
Json reply(const char* member, Json value) {
  return Json::object({{"data", Json::object({{member, std::move(value)}})}});
}

struct ProtectedAnswers : SignedInPlayer {};

}  // namespace

TEST_F(ProtectedAnswers, EachRequestHasItsOwnPlaces) {
  // Bit flags, so that a row can ask for both kinds.
  enum { None = 0, Questions = 1, Results = 2 };
  // The first four requests carry rounds inside a game, the next three a single round. The name
  // must match exactly: getonevori in lower case opens nothing.
  struct {
    const char* request;
    bool wholeGame;
    int readable;
  } cases[] = {{"GetOneVori", true, Questions | Results},
               {"StartRandomGame", true, Questions | Results},
               {"ClanGameFetch", true, Questions | Results},
               {"submitAnswer", true, Questions | Results},
               {"set_category", false, Questions},
               {"ClanFetchRound", false, Questions},
               {"ClanStartRound", false, Questions | Results},
               {"getonevori", true, None},
               {"login", false, None}};
  for (const auto& c : cases) {
    SCOPED_TRACE(c.request);
    Json answer = c.wholeGame ? reply("game", Json::object({{"rounds", Json::array({round()})}}))
                              : reply("round", round());
    Network::CheckEncryption(answer, c.request);
    const Json& got = c.wholeGame ? answer["data"]["game"]["rounds"][0] : answer["data"]["round"];
    const Json &question = got["questions"][0], &result = got["opponent_results"][0];
    if (c.readable & Questions) {
      EXPECT_EQ(question["id"], "123");
      EXPECT_EQ(question["question"], "ما عاصمة الأردن؟");
      EXPECT_EQ(question["choices"][3], "د");
      EXPECT_EQ(question["answer"], "3");
      EXPECT_EQ(question["answer_percentage"][0], "10");
    } else {
      // What a request does not open must stay exactly as it came.
      EXPECT_EQ(got["questions"], round()["questions"]);
    }
    EXPECT_EQ(result["status"], c.readable & Results ? "1" : seal("1", "5"));
    EXPECT_EQ(result["answer"], c.readable & Results ? "4" : seal("4", "5"));
  }
}

TEST_F(ProtectedAnswers, RecordQuestionsKeepTheirIdInItsPlace) {
  // Here the flag is called super_encryption, and the opened id stays under id_enc instead of
  // moving to id. The answer_time lies outside the question but is sealed with the question's id,
  // 9.
  auto question = Json::object({{"super_encryption", true},
                                {"id_enc", seal("9", "")},
                                {"choices", choices("9")},
                                {"question", seal(PayloadCipher::ToBase64("؟"), "9")}});
  auto answer = Json::object(
      {{"data",
        Json::object({{"question", question}, {"zone", Json::object({{"answer_time", seal("12", "9")}})}})}});
  Network::CheckEncryption(answer, "SubmitRecord");
  EXPECT_EQ(answer["data"]["question"]["id_enc"], "9");
  EXPECT_FALSE(answer["data"]["question"].has("id"));
  EXPECT_EQ(answer["data"]["question"]["choices"][0], "Я");
  EXPECT_EQ(answer["data"]["question"]["question"], "؟");
  EXPECT_EQ(answer["data"]["zone"]["answer_time"], "12");
}

TEST_F(ProtectedAnswers, PlainQuestionsStayAndBrokenOnesAreRefused) {
  auto plain = question("1");
  plain.set("is_super_encrypted", false);
  // Three ways to be refused: one choice instead of four, an answer that was never sealed, and a
  // flag that is neither true nor false.
  auto few = question("1");
  few.set("choices", Json::array({seal("x", "1")}));
  auto broken = question("1");
  broken.set("answer", "3");
  auto oddFlag = question("1");
  oddFlag.set("is_super_encrypted", "perhaps");
  for (const auto& bad : {few, broken, oddFlag}) {
    auto answer = reply("round", Json::object({{"questions", Json::array({bad})}}));
    EXPECT_ANY_THROW(Network::CheckEncryption(answer, "set_category")) << bad.dump();
  }
  // A question flagged as plain, empty data and null data must pass through all four requests
  // unchanged and without an exception.
  for (const auto& data : {Json::object({{"round", Json::object({{"questions", Json::array({plain})}})}}),
                           Json::object(), Json()}) {
    auto answer = Json::object({{"data", data}}), before = answer;
    for (const char* request : {"set_category", "GetOneVori", "ClanStartRound", "SubmitRecord"})
      Network::CheckEncryption(answer, request);
    EXPECT_EQ(answer, before);
  }
}
