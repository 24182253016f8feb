/*
 * Checks that PushNotifications registers device tokens with the server and reports opened
 * notifications as events. PhoneService takes the place of the phone's service: Initialize hands
 * it callbacks through listen, and the tests call these to play the part of a new token or
 * message. The fixture must install the service before Initialize runs.
 */
#include "net/push_notifications.h"

#include "https_server.h"
#include "platform/push_service.h"
#include "signed_in_player.h"

using namespace velmora;

namespace {

// A phone's push service, in the hands of the test.
struct PhoneService : PushService {
  bool available = true;
  std::vector<std::string> topics;
  // Both callbacks are empty until listen is called, which the last test uses to see that it was
  // not.
  Callback<const std::string&> token;
  Callback<const PushMessage&> message;

  void checkDependencies(Callback<bool> answer) override { answer(available); }
  void listen(Callback<const std::string&> onToken, Callback<const PushMessage&> onMessage) override {
    token = onToken;
    message = onMessage;
  }
  void subscribe(const std::string& topic) override { topics.push_back(topic); }
};

struct PushNotificationsTest : SignedInPlayer {
  PhoneService phone;
  PushNotificationsTest() { PushService::use(&phone); }
  // The service is held by pointer, so it is withdrawn before the member phone is destroyed.
  ~PushNotificationsTest() override { PushService::use(nullptr); }
};

}  // namespace

TEST_F(PushNotificationsTest, EachTokenIsRegistered) {
  static HttpsServer& server = *new HttpsServer(Keys::get().authority);
  std::mutex lock;
  std::vector<HttpsServer::Request> seen;
  server.answer([&](const HttpsServer::Request& request) {
    std::lock_guard guard(lock);
    seen.push_back(request);
    // Registration fails each time, yet the second token must still be sent.
    return HttpsServer::Reply{500, ""};
  });
  AppConstants::baseUrl = "https://localhost:" + std::to_string(server.port());
  PushNotifications::Initialize();
  EXPECT_EQ(phone.topics, std::vector<std::string>{"globalxel"});
  for (const char* token : {"first", "second"}) {
    phone.token(token);
    // The handler fills seen while a request is under way, so wait until it has finished before
    // reading.
    ASSERT_TRUE(waitFor([] { return MainThread::idle(); }));
    EXPECT_EQ(seen.back().path, "/device/register");
    EXPECT_EQ(seen.back()["gcm_token"], token);
    EXPECT_EQ(seen.back()["platform"], "Android");
  }
  // Two tokens give two requests, so a failed registration is not repeated.
  EXPECT_EQ(seen.size(), 2u);
}

TEST_F(PushNotificationsTest, OnlyOpenedNotificationsCount) {
  PushNotifications::Initialize();
  phone.message({.opened = false, .title = "title", .body = "body"});
  // Opened, but without title or body, so it causes no event.
  phone.message({.opened = true});
  EXPECT_TRUE(events.empty());
  phone.message({.opened = true, .title = "title", .body = "body"});
  phone.message({.opened = true, .title = "title"});
  ASSERT_EQ(events.size(), 2u);
  EXPECT_EQ(events[0].first, "LunchGameAfterClickNotif");
  EXPECT_EQ(events[0].second["NotificationText"], "title body");
  // Comparing all fields shows that without a body there is no NotificationText, even though a
  // title was given.
  EXPECT_EQ(events[1].second.fields(), Form({{"PlayerID", 42}}).fields());
}

TEST_F(PushNotificationsTest, WithoutTheServiceNothingIsAsked) {
  phone.available = false;
  PushNotifications::Initialize();
  EXPECT_TRUE(phone.topics.empty());
  EXPECT_FALSE(phone.token);
}
