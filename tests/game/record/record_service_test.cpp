/*
 * Sends the record service's requests over a real local HTTPS connection and checks their paths,
 * fields and effects. answer() decides how the server replies from then on and notes each request
 * in seen. The callbacks from ok() and no() count the outcomes, and last() waits for a given total
 * before it hands out the newest request. Tests therefore pass last() the number of replies since
 * the fixture was made, not since the last call.
 */
#include "features/record/record_service.h"

#include "features/record/record_category.h"
#include "model/local_player.h"
#include "net/https_server.h"
#include "net/signed_in_player.h"
#include "ui/loading.h"

using namespace velmora;

namespace {

struct RecordRequests : SignedInPlayer {
  static HttpsServer& server() {
    // Made at the first use and kept until the program ends, so the tests share one server and one
    // port.
    static HttpsServer& server = *new HttpsServer(Keys::get().authority);
    return server;
  }
  std::vector<HttpsServer::Request> seen;
  RecordService service;
  int succeeded = 0, failed = 0;

  RecordRequests() {
    LocalPlayer::GetInstance().id = playerId;
    AppConstants::recordBaseUrl = "https://localhost:" + std::to_string(server().port()) + "/api/v1/record";
    // Replaces the handler that an earlier test left on the shared server, which still points to
    // that test's fixture.
    answer(200);
  }
  ~RecordRequests() override { LocalPlayer::ResetInstance(); }

  void answer(int status) {
    server().answer([this, status](const HttpsServer::Request& request) {
      seen.push_back(request);
      // Counted after the request is stored, so the first reply has zone 1 and a best record of 1,
      // the second has 2 for both. This lets a test tell which reply a value came from.
      const std::string number = std::to_string(seen.size());
      return HttpsServer::Reply{
          status,
          status != 200
              ? ""
              : R"({"status": true, "data": {"zone": {"has_zone_changed": false, "zone_number": )" + number +
                    R"(}, "record": {"daily_record": 0, "weekly_record": 0, "best_record": )" + number + R"(},
        "question": {"id_enc": 5, "question": "?", "choices": ["a", "b"], "category_id": 161}}})"};
    });
  }
  Reply ok() {
    return [this] { ++succeeded; };
  }
  Reply no() {
    return [this] { ++failed; };
  }
  const HttpsServer::Request& last(int answers) {
    // A reply is counted in its callback, and the main thread must also have run out of work, so
    // that what follows the callback is finished too.
    EXPECT_TRUE(waitFor([&] { return succeeded + failed == answers && MainThread::idle(); }));
    return seen.back();
  }
  std::string started() const {  // what analytics has heard
    return Files::read(Files::dataFolder() + "/analytics/events.log").value_or("");
  }
};

}  // namespace

TEST_F(RecordRequests, EachHintHasAPathOfItsOwnAndBelongsToTheGameThatWasStarted) {
  service.PostStartRecord(12, ok(), no());
  // A copy, because last() returns a reference into seen and the next request may move the
  // vector's contents.
  const auto start = last(1);
  EXPECT_EQ(start.path, "/api/v1/record/game/submit");
  EXPECT_EQ(start["category_id"], "12");
  EXPECT_TRUE(std::ranges::none_of(start.form(), [](auto& field) { return field.first == "free_rocket"; }));

  int answers = 1;
  for (auto [hint, path] :
       {std::pair(HintType::freezeTime, "/hint/answer_skip"),
        std::pair(HintType::removeTwoWrong, "/hint/delete_wrong"),
        std::pair(HintType::answerTwice, "/hint/answer_again"),
        std::pair(HintType::popularAnswers, "/hint/answer_percentage"), std::pair(HintType::none, "")}) {
    // The call names no category. The 12 expected below has to come from the game started above.
    // HintType::none has no path of its own and goes to the base address.
    service.PostUseHint(hint, ok(), no());
    const auto& request = last(++answers);
    EXPECT_EQ(request.path, std::string("/api/v1/record") + path);
    EXPECT_EQ(request["user_id"], "42");
    EXPECT_EQ(request["category_id"], "12");
  }
  EXPECT_EQ(failed, 0);
}

TEST_F(RecordRequests, OnlyAGameThatHasStartedIsReported) {
  answer(500);
  service.PostStartRecord(12, ok(), no());
  last(1);
  EXPECT_EQ(failed, 1);
  EXPECT_EQ(started(), "");

  answer(200);
  service.PostStartRecord(
      -1, [this] { succeeded += started().find("\"RecordStart\"") != std::string::npos; }, no(), "free");
  EXPECT_EQ(last(2)["free_rocket"], "free");
  service.PostStartRecord(12, ok(), no());
  last(3);
  EXPECT_NE(started().find("\"CatRecordStart\""), std::string::npos);
}

TEST_F(RecordRequests, AnotherGameComparesWithWhatWasBeforeItself) {
  for (int games = 1; games <= 2; ++games) {
    service.PostStartRecord(12, ok(), no());
    last(games);
    // Both replies say that the zone hasn't changed, yet the second game must have zone 2 and a
    // best record of 2. That works only if each start begins with a fresh state, as an old one
    // would keep 1 for both.
    EXPECT_EQ(service.gameplayState->scores->bestRecord, games);
    EXPECT_EQ(service.gameplayState->currentZone.zoneNumber, games);
  }
}

TEST_F(RecordRequests, WhatIsAskedAgainAfterALostReplyIsTheSameRequest) {
  const auto ask = [&](int status) {
    answer(status);
    service.PostStartRecord(12, ok(), no());
    // Expects exactly one reply more than have come so far, whether it is a success or a failure.
    return last(succeeded + failed + 1)["request_id"];
  };
  const auto first = ask(500);
  // A failure keeps the id for the next attempt, and a success uses it up. The calls with 500, 200
  // and 200 thus give the same id twice and then another.
  EXPECT_EQ(ask(200), first);
  EXPECT_NE(ask(200), first);
}

TEST_F(RecordRequests, ThePageThatOnlyAsksIsCoveredUntilTheReply) {
  // The list of categories is asked for at the general address and not at the one for records, so
  // this one has to lead to the local server too.
  AppConstants::baseUrl = "https://localhost:" + std::to_string(server().port()) + "/api/v1";
  for (int status : {200, 500}) {
    answer(status);
    stage.root().add("Page").add<CategoryRecordController>();
    frame();
    EXPECT_TRUE(Loading::IsActive());
    // The cover must go after a failure as well as after a success, or the player would be stuck
    // behind it.
    EXPECT_TRUE(waitFor([] { return !Loading::IsActive(); }));
    EXPECT_EQ(seen.back().path, "/api/v1/category_game/list");
    seen.clear();
  }
}
