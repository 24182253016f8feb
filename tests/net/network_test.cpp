/*
 * Checks how Network sends requests and hands back replies, using an HTTPS server on localhost. A
 * test sets the server's handler with answer, then post sends one request and waits until a
 * callback has run and the main thread is idle. After that, success, failure and seen hold the
 * outcome. The server is shared between tests, so a handler stays in force until the next call of
 * answer replaces it. Tests that break a connection or a callback end with expectThatRequestsWork,
 * to show that the fault does not reach later requests.
 */
#include "net/network.h"

#include <future>

#include "config/request_names.h"
#include "https_server.h"
#include "signed_in_player.h"
#include "variable.h"

using namespace velmora;

namespace {

struct Screen : Component {};

struct NetworkTest : SignedInPlayer {
  // Created on first use and deliberately not deleted, so the port stays the same for all tests of
  // this fixture.
  static HttpsServer& server() {
    static HttpsServer& server = *new HttpsServer(Keys::get().authority);
    return server;
  }
  std::string base = "https://localhost:" + std::to_string(server().port()) + "/api/v1";

  // What the last request got.
  Json success, failure;
  int answers = 0;
  std::vector<HttpsServer::Request> seen;  // by the server; look at it when nothing is under way

  NetworkTest() { AppConstants::baseUrl = base; }

  // The request is recorded before the handler decides on a reply, so one whose reply is lost or
  // held back still counts in seen.
  void answer(HttpsServer::Handler handler) {
    server().answer([this, handler](const HttpsServer::Request& request) {
      seen.push_back(request);
      return handler(request);
    });
  }
  void answer(int status, const std::string& body) {
    answer([=](auto&) { return HttpsServer::Reply{status, body}; });
  }
  // Both callbacks of a request share the counter answers, so a request that reported success and
  // failure would show up as 2. The Json is held by reference and must outlive the request, which
  // is why the tests pass members of the fixture.
  Network::JsonCallback keep(Json& in) {
    return [this, &in](const Json& reply) {
      in = reply;
      ++answers;
    };
  }
  // Sends a request and waits for what comes of it.
  void post(const std::string& name = "test", int retryCount = 0, const std::string& url = "",
            int timeout = 15) {
    // Leftovers of an earlier request would otherwise hide that a callback did not run.
    success = failure = Json();
    answers = 0;
    Network::Post(url.empty() ? base + "/test" : url, {{"own", "نعم"}}, name, keep(success), keep(failure),
                  retryCount, timeout);
    // Callbacks must not run inside Post itself, but later, while waitFor is waiting.
    EXPECT_EQ(answers, 0);
    // Waiting for an idle main thread as well lets a wrongly queued second callback run before the
    // count is checked.
    EXPECT_TRUE(waitFor([&] { return answers > 0 && MainThread::idle(); }));
    EXPECT_EQ(answers, 1);
  }
  // The null check on success relies on post having cleared it, or on the test doing so itself.
  void expectNetworkError(const std::string& statusCode) {
    EXPECT_TRUE(success.isNull());
    EXPECT_EQ(failure, Json::object({{"message", Localization::GetText("network error")},
                                     {"statusCode", statusCode}}));
  }
  // Replaces the current handler and adds one request to seen, so compare counts from the broken
  // request before calling this.
  void expectThatRequestsWork() {
    answer(200, R"({"data": {"a": 1}})");
    post();
    EXPECT_EQ(success["data"]["a"], 1);
  }
};

}  // namespace

TEST_F(NetworkTest, EveryRequestSaysWhoAsks) {
  answer(200, "{}");
  Network::Post(base + "/test", {{"client", "own"}, {"yes", true}, {"text", "a b&c=د+1"}}, "test",
                keep(success), nullptr);
  ASSERT_TRUE(waitFor([&] { return answers; }));
  const auto& request = seen.at(0);

  // The order of the fields is part of what is checked. The name client stands here twice: at
  // index 4 from the common fields and near the end from the test's own.
  const char* order[] = {"special",
                         "dorvik",
                         "harmful_apps_version",
                         "res_type_id",
                         "client",
                         "encrypted_client",
                         "asset_version",
                         "locale",
                         "country",
                         "real_locale",
                         "real_country",
                         "new_ios",
                         "UDID",
                         "encrypted_UDID",
                         "new_UDID",
                         "new_encrypted_UDID",
                         "encrypted_app_version",
                         "encrypted_application_type",
                         "application_type",
                         "lang",
                         "device_type",
                         "encrypted_device_type",
                         "app_version",
                         "android_sdk_level",
                         "client",
                         "yes",
                         "text"};
  const auto form = request.form();
  ASSERT_EQ(form.size(), std::size(order));
  for (size_t i = 0; i < std::size(order); ++i) EXPECT_EQ(form[i].first, order[i]);

  auto cipher = PayloadCipher::GetInstance();
  // Looked up by index because a lookup by name gives the later client, "own". The encrypted form
  // belongs to the first one, "Android".
  EXPECT_EQ(form[4].second, "Android");
  EXPECT_EQ(cipher.Decrypt(request["encrypted_client"], "42"), "Android");
  EXPECT_EQ(request["encrypted_UDID"], cipher.XorTransform(request["UDID"], "42"));
  EXPECT_GE(request["UDID"].size(), 3u);
  // The text value holds a space, &, =, + and a non-Latin letter, so it survives only if the form
  // is escaped properly. The flag true is sent as "True".
  for (auto [name, value] : {std::pair{"locale", "Africa/Cairo"},
                             {"country", "EG"},
                             {"real_country", "EG"},
                             {"new_ios", "True"},
                             {"lang", "ar"},
                             {"app_version", "3.1.6741"},
                             {"client", "own"},
                             {"yes", "True"},
                             {"text", "a b&c=د+1"}})
    EXPECT_EQ(request[name], value) << name;
  EXPECT_EQ(request.header("Accept-Language"), "ar");
  EXPECT_EQ(request.header("Content-Type"), "application/x-www-form-urlencoded");
  // This test has set no token, and the header must then be empty rather than a bare "Bearer".
  EXPECT_EQ(request.header("Authorization"), "");
  EXPECT_EQ(request.client, "Velmora client");

  ASSERT_EQ(events.size(), 1u);
  EXPECT_EQ(events[0].first, "NetworkResponse");
  EXPECT_EQ(events[0].second["ResponseCode"], "OK");
  EXPECT_EQ(events[0].second["PlayerID"], "42");
}

TEST_F(NetworkTest, EachReplyReachesOneCallback) {
  // A row with neither success nor failure expects the generic network error. A reply is a success
  // when its code is 200 or 201 and its status is absent, true or empty. An object sent with an
  // error code gets a statusCode added, by name or, as with 418, by number. Bodies that are empty,
  // cut short, not an object or have an unusable status become network errors, even with code 200.
  struct {
    int status;
    const char* body;
    const char *success, *failure;  // none: a network error with this status name
    const char* statusName = "";
  } cases[] = {
      {200, R"({"data": {}})", R"({"data": {}})", nullptr},
      {200, R"({"status": true})", R"({"status": true})", nullptr},
      {201, R"({"status": ""})", R"({"status": ""})", nullptr},
      {200, R"({"status": false, "message": "no"})", nullptr, R"({"status": false, "message": "no"})"},
      {200, R"({"status": false, "message": "errors.player.not_logged_in"})", nullptr,
       R"({"status": false, "message": "errors.player.not_logged_in"})"},
      {404, R"({"message": "x"})", nullptr, R"({"message": "x", "statusCode": "NotFound"})"},
      {418, R"({})", nullptr, R"({"statusCode": "418"})"},
      {400, R"({"message": "x", "code": 7})", nullptr,
       R"({"message": "x", "code": 7, "statusCode": "BadRequest"})"},
      {403, R"({"message": "x"})", nullptr, R"({"message": "x", "statusCode": "Forbidden"})"},
      {200, "", nullptr, nullptr, "OK"},
      {401, "", nullptr, nullptr, "Unauthorized"},
      {500, "<html>", nullptr, nullptr, "InternalServerError"},
      {200, "[1]", nullptr, nullptr, "OK"},
      {200, R"({"status": {"a": 1}})", nullptr, nullptr, "OK"},
      {200, R"({"status": "perhaps"})", nullptr, nullptr, "OK"},
      {200, R"({"data": )", nullptr, nullptr, "OK"},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(std::to_string(c.status) + " " + c.body);
    answer(c.status, c.body);
    post();
    if (c.success)
      EXPECT_EQ(success, Json::parse(c.success));
    else if (c.failure)
      EXPECT_EQ(failure, Json::parse(c.failure));
    else
      expectNetworkError(c.statusName);
  }
  // Events pile up over the whole table, and just one row may cause this one: the 400 reply with
  // code 7. The 403 reply causes none, and the number arrives as the text "7".
  auto isBad = [](const auto& event) { return event.first == "Network Bad Request"; };
  ASSERT_EQ(std::ranges::count_if(events, isBad), 1);
  EXPECT_EQ(std::ranges::find_if(events, isBad)->second["code"], "7");
}

TEST_F(NetworkTest, ABadDayEndsInTheFailureCallback) {
  // The body is valid JSON, yet with the third member set the request must end as a network error
  // with status "0", meaning that no HTTP status is reported.
  answer([](auto&) { return HttpsServer::Reply{200, R"({"data": {}})", true}; });
  post();
  expectNetworkError("0");
  expectThatRequestsWork();

  // The server may have acted on it, so it must not be sent again over a new connection.
  answer([](auto&) { return HttpsServer::Reply{.lost = true}; });
  // Counted afresh because expectThatRequestsWork has added requests of its own. Exactly one more
  // may arrive.
  auto before = seen.size();
  post();
  expectNetworkError("0");
  EXPECT_EQ(seen.size(), before + 1);
  expectThatRequestsWork();

  auto port = std::to_string(server().port());
  for (std::string url :
       {"https://other.localhost:" + port,  // its certificate is for another host
        std::string("https://localhost:1"), "http://elsewhere.example:" + port, std::string("no address")}) {
    SCOPED_TRACE(url);
    before = seen.size();
    // One retry is allowed here, yet the handler must not see a single request for these
    // addresses.
    post("test", 1, url);
    expectNetworkError("0");
    EXPECT_EQ(seen.size(), before);
    expectThatRequestsWork();
  }

  // Works on a copy of the settings. The original ones must be back before expectThatRequestsWork,
  // which needs the test authority to accept the server.
  auto settings = Keys::get().settings;
  settings.set("tls.authorityFile", "");  // the system's authorities don't know our server
  Settings::use(settings);
  post("test", 0, "https://127.0.0.1:" + port);
  expectNetworkError("0");
  Settings::use(Keys::get().settings);
  expectThatRequestsWork();
  // One line for each failed post: 1 for the first reply, 1 for the lost one, 4 for the addresses
  // and 1 for the unknown authority. Retries add none.
  EXPECT_EQ(logged("no reply to test"), 7);
}

TEST_F(NetworkTest, AServerThatHangsIsLeftAfterTheTimeOut) {
  std::promise<void> late;
  // A shared future can be copied into the handler and waited on more than once, which a plain
  // future cannot.
  auto ready = late.get_future().share();
  answer([ready](auto&) {
    ready.wait();
    return HttpsServer::Reply{};
  });
  // The time-out of 1 replaces the default of 15 and runs out while the handler is still blocked.
  // Releasing the handler any earlier would let a normal reply through.
  post("test", 1, "", 1);
  expectNetworkError("0");
  late.set_value();  // the answer that comes now reaches nobody
  expectThatRequestsWork();
}

TEST_F(NetworkTest, ARejectedTokenIsRenewedOnce) {
  // With a retry left, a 401 leads to a renewal and then to the same request again: 3 requests. A
  // renewal reply without tokens keeps the old ones and still repeats the request. A second 401 is
  // final, a refused renewal ends after 2 requests with its own reply as the failure, and without
  // retries nothing is renewed.
  struct {
    int rejections;  // of the request itself
    const char* renewal;
    int retries;
    const char* failure;  // none: success
    int requests;
    const char* lastToken;
  } cases[] = {
      {1, R"({"access_token": "new", "refresh_token": "next"})", 1, nullptr, 3, "Bearer new"},
      {1, "{}", 1, nullptr, 3, "Bearer old"},
      {2, R"({"access_token": "new", "refresh_token": "next"})", 1,
       R"({"message": "again", "statusCode": "Unauthorized"})", 3, "Bearer new"},
      {1, R"({"status": false, "message": "gone"})", 1, R"({"status": false, "message": "gone"})", 2,
       "Bearer old"},
      {1, "{}", 0, R"({"message": "again", "statusCode": "Unauthorized"})", 1, "Bearer old"},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.renewal);
    seen.clear();
    // Saving only writes to storage; loading is what puts the tokens into use.
    Network::SaveJwtToken("refresh", "old");
    ASSERT_TRUE(Network::LoadJwtToken());
    // The counter sits behind a shared pointer because the handler may be copied and its captures
    // are const. All copies then count down the same number.
    answer([&c, left = std::make_shared<int>(c.rejections)](
               const HttpsServer::Request& request) -> HttpsServer::Reply {
      if (request.path == "/api/v1/player/token/refresh") return {200, c.renewal};
      if ((*left)-- > 0) return {401, R"({"message": "again"})"};
      return {};
    });
    post("test", c.retries);
    if (c.failure)
      EXPECT_EQ(failure, Json::parse(c.failure));
    else
      EXPECT_TRUE(success.isObject());
    ASSERT_EQ(seen.size(), static_cast<size_t>(c.requests));
    EXPECT_EQ(seen.back().header("Authorization"), c.lastToken);
    // When there is more than one request, the second is the renewal.
    if (c.requests > 1) {
      EXPECT_EQ(seen[1]["refresh_token"], "refresh");
    }
    // With 2 requests the last one is the renewal, which does not carry the fields of the original
    // request.
    EXPECT_EQ(seen.back()["own"], c.requests == 2 ? "" : "نعم");
    if (c.lastToken == std::string("Bearer new")) {
      // Clearing the tokens in memory first proves that the renewed ones were also written to
      // storage.
      Network::SetJwtToken("", "");
      EXPECT_TRUE(Network::LoadJwtToken());
      EXPECT_EQ(Network::refreshToken(), "next");
    }
  }
}

TEST_F(NetworkTest, WhatComesOfAnOldTokenIsNothingToWhoeverHasSignedInMeanwhile) {
  // Tried with a renewal that brings tokens and with one that is refused. Neither may overwrite or
  // clear the newer sign-in.
  for (const char* renewal :
       {R"({"access_token": "old", "refresh_token": "older"})", R"({"status": false})"}) {
    Network::SetJwtToken("refresh", "old");
    answer([renewal](const HttpsServer::Request& request) -> HttpsServer::Reply {
      if (request.path != "/api/v1/player/token/refresh") return {401, "{}"};
      // Posted before the renewal reply is returned, so the main thread has the new tokens by the
      // time it handles that reply.
      MainThread::post([] { Network::SetJwtToken("next", "new"); });
      return {200, renewal};
    });
    post("test", 1);
    EXPECT_EQ(Network::refreshToken() + Network::accessToken(), "nextnew") << renewal;
  }
}

TEST_F(NetworkTest, AScreenThatHasBeenClosedStillGetsItsReply) {
  answer(200, R"({"data": {"coins": 5}})");
  Node& page = stage.root().add("Page");
  // Static so that the callback can reach it without a capture. It is reset because a static keeps
  // its value if the test is repeated.
  static Json got;
  got = Json();
  Network::Post(base + "/test", {}, "test",
                {&page.add<Screen>(),
                 [](Screen& screen, const Json& reply) {
                   got = Json(screen.node().name).toText() + reply["data"]["coins"].toText();
                 }},
                nullptr);
  // The page goes away right after sending, before the reply is handled, and the callback must
  // still be able to read the name of its node.
  page.destroy();
  frame();
  ASSERT_TRUE(waitFor([&] { return !got.isNull(); }));
  EXPECT_EQ(got, "Page5");
}

TEST(Forms, WriteNumbersOut) {
  // 1.25e7 must come out without an exponent, and 0.1f as 0.1 rather than with the extra digits it
  // gains as a double.
  const Form form{{"a", 2.5}, {"b", 1.25e7}, {"c", 0.1f}, {"d", 3}, {"e", true}};
  EXPECT_EQ(form.encoded(), "a=2.5&b=12500000&c=0.1&d=3&e=True");
}

TEST_F(NetworkTest, AFaultInACallbackEndsThatCallbackAlone) {
  answer(200, "{}");
  static int takenDown;
  takenDown = 0;
  Wall::afterFailedReply = [](const Wall::Owners&) { ++takenDown; };
  // The reply has no data, so reading a number from it fails inside the success callback. That
  // must be logged once and reported to the hook, but not passed on to the failure callback.
  Network::Post(
      base + "/test", {}, "Faulty", [](const Json& reply) { reply["data"].toInt(); }, keep(failure));
  EXPECT_TRUE(waitFor([&] { return takenDown; }));
  // The hook is global and would otherwise stay set for later tests.
  Wall::afterFailedReply = nullptr;
  EXPECT_EQ(logged("reply to Faulty"), 1);
  EXPECT_EQ(answers, 0);
  expectThatRequestsWork();
}

TEST_F(NetworkTest, ANewLevelIsAppliedBeforeTheReplyIsHandedOver) {
  answer(200, R"({"data": {"change_level": true, "level": 12, "max_xp": 3000}})");
  // Both callbacks append to one string, so its text shows the order in which they ran as well as
  // their values.
  std::string order;
  gameLink.setLevel = [&](int level, int maxXp) {
    order += std::to_string(level) + "/" + std::to_string(maxXp) + " ";
  };
  Network::Post(
      base + "/test", {}, "test", [&](const Json&) { order += "reply"; }, nullptr);
  EXPECT_TRUE(waitFor([&] { return order.ends_with("reply"); }));
  EXPECT_EQ(order, "12/3000 reply");
}

TEST_F(NetworkTest, TheBlockingFormNeedsNoFrames) {
  answer(200, R"({"data": [1]})");
  // There is no waitFor here: the callback must have run by the time the call returns.
  Network::SynchronizedPost(base + "/test", {}, RequestNames::categorySync, keep(success), keep(failure));
  EXPECT_EQ(success["data"].size(), 1u);
  // expectNetworkError needs success to be null, and the first call has filled it.
  success = Json();
  Network::SynchronizedPost("https://localhost:1", {}, RequestNames::categorySync, keep(success),
                            keep(failure));
  expectNetworkError("0");
}

TEST_F(NetworkTest, AsksNoProxyForAServerOnThisMachine) {
  // A request sent through this proxy would fail, so a normal reply shows that localhost was
  // reached directly. The variable has to live until the request is done.
  const Variable proxy("https_proxy", "http://localhost:1");  // where nobody answers
  expectThatRequestsWork();
}
