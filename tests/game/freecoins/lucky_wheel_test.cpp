/*
 * Runs the page of the lucky wheel against a local HTTPS server and checks when it may be turned,
 * what it pays and how it copes with bad replies. `open` sets the server's answers and builds the
 * page anew; `press` taps and waits until the game has settled. The answer for a prize is put
 * together when the request arrives, so a test may change `prizeReply` and `prizeStatus` after
 * `open`.
 */
#include "core/utils.h"
#include "engine/player.h"
#include "features/freecoins/lucky_wheel_page.h"
#include "model/local_player.h"
#include "net/https_server.h"
#include "net/signed_in_player.h"
#include "ui/scene_navigator.h"

using namespace velmora;

namespace {

// The wheel over a server that answers what the test says.
struct AnyWheel : SignedInPlayer {
  static HttpsServer& server() {
    // One server serves all tests of this fixture. It is deliberately never deleted, so it cannot
    // be torn down in the wrong order when the program ends.
    static HttpsServer& server = *new HttpsServer(Keys::get().authority);
    return server;
  }
  Player player{0.5f};
  LocalPlayer& me = LocalPlayer::GetInstance();
  std::string prizeReply = "{}";  // its data
  int prizeStatus = 200;

  AnyWheel() {
    me.id = playerId;
    AppConstants::baseUrl = "https://localhost:" + std::to_string(server().port());
  }
  // Errors are checked here for each test. The navigation stack and the local player are shared,
  // so they are cleared for the next one.
  ~AnyWheel() override {
    EXPECT_EQ(player.errors(), std::vector<std::string>());
    SceneNavigator::ClearStack();
    LocalPlayer::ResetInstance();
  }

  static std::string state(int64_t secondsLeft, bool free, bool video) {
    return Json::object({{"next_free_lucky_spin", Utils::Now() + secondsLeft},
                         {"free_lucky_spin", free},
                         {"paid_lucky_spin", Json::object({{"available", video}})}})
        .dump();
  }
  void open(const std::string& status, const std::string& prizes = "[]") {
    // The handler outlives this call, so it copies `status` and `prizes`. It reads the members
    // through `this`.
    server().answer([=, this](const HttpsServer::Request& request) {
      const bool isPrize = request.path.ends_with("/prize");
      // Only the request for a prize is refused; the page itself can still be opened with a
      // failing `prizeStatus`.
      if (isPrize && prizeStatus != 200) return HttpsServer::Reply{prizeStatus, R"({"status": false})"};
      const std::string data =
          isPrize ? prizeReply
                  : R"({"lucky_spin_data": )" + prizes + R"(, "lucky_spin_status": )" + status + "}";
      return HttpsServer::Reply{200, R"({"status": true, "data": )" + data + "}"};
    });
    // The stack begins with the main scene, so that going back from the wheel has somewhere to
    // lead.
    SceneNavigator::navigationStack = {{.sceneName = SceneNavigator::MainSceneName}};
    stage.destroyEverything();
    player.step();
    LuckyWheelPage::Open(stage.root());
    player.settle();
  }
  void press(const char* what) {
    player.tap(what);
    player.settle();
  }
  bool ready() const { return stage.find<LuckyWheelPage>()->spinBtn->interactable(); }
};

constexpr auto kPrizes = R"([{"id": 5, "type": "coin", "description": "70", "value": 70},
    {"id": 1, "type": "heart", "description": "2", "value": 2, "image": ""},
    {"id": 3, "type": "hat", "description": "A hat", "value": 1, "image": "../../hat"}])";

}  // namespace

TEST_F(AnyWheel, OffersWhatTheServerAllows) {
  struct Case {
    bool free;
    int64_t left;
    bool video, ready, byVideo;
  };
  // A wait of six seconds already counts as over, one of eight does not. With eight seconds left a
  // free turn can still be had for a video if one is available; without a free turn the wait must
  // be over first, and then it takes a video.
  for (auto [free, left, video, ready, byVideo] : {Case{true, 6, false, true, false},
                                                   {true, 8, true, true, true},
                                                   {true, 8, false, false, false},
                                                   {false, 0, false, true, true},
                                                   {false, 8, true, false, false}}) {
    open(state(left, free, video));
    EXPECT_EQ(this->ready(), ready) << free << left << video;
    EXPECT_EQ(player.sees("Video First"), byVideo) << free << left << video;
    // Ten seconds exceed each wait above, so the wheel is ready in all cases, and a video is asked
    // for just where the turn is not free.
    player.step(10);
    EXPECT_TRUE(this->ready()) << "its time has come";
    EXPECT_EQ(player.sees("Video First"), !free) << free << left << video;
  }
}

TEST_F(AnyWheel, ShowsPrizesByTheirPlaces) {
  open(state(0, true, false), kPrizes);
  std::vector<std::string> texts;
  for (const auto& text : stage.find<LuckyWheelPage>()->luckyWheelRewardTexts) texts.push_back(text->text());
  texts.resize(3);
  // The prizes arrive with the ids 5, 1 and 3 and are placed by id: heart "2", then the hat, then
  // the coins "70".
  EXPECT_EQ(texts, (std::vector<std::string>{"2", "A hat", "70"}));
}

TEST_F(AnyWheel, AnUnreadableReplyLocksNobodyIn) {
  me.coin->amount = 500;
  open(state(0, true, false), kPrizes);
  const std::string prize = R"("prize": {"id": 5, "type": "coin", "description": "70", "value": 70})";
  // A reply without a prize, one whose prize lacks its id and value, and one with an incomplete
  // second chance. Each must end in an error that pays nothing and leaves the wheel ready for the
  // next press.
  for (const std::string& reply :
       {std::string("{}"), std::string(R"({"prize": {"type": "coin", "description": "70"}})"),
        "{" + prize + R"(, "second_chance": {"free_lucky_spin": true}})"}) {
    prizeReply = reply;
    press("Spin");
    EXPECT_TRUE(player.sees("network error")) << reply;
    press("OK");
    EXPECT_EQ(me.coin->amount, 500) << reply;
  }
  // Coins are paid by the description, not by the value: "70" turns 500 into 570 although the
  // value is 1, and "many" is no number and adds nothing. They are there before the prize is
  // taken.
  for (const auto& [amount, coins] : {std::pair("many", 500), {"70", 570}}) {
    prizeReply = R"({"prize": {"id": 5, "type": "coin", "value": 1, "description": ")" + std::string(amount) +
                 R"("}})";
    press("Spin");
    player.see("Take Prize");
    EXPECT_EQ(me.coin->amount, coins);
    player.step(2);
    press("Take Prize");
  }
}

// It may have turned the wheel before it fell into trouble.
TEST_F(AnyWheel, OnlyARefusalEndsATurnThatHasBegun) {
  // After 502 the turn stays open, so the wheel is ready even though the server now names a wait
  // of a day. After 400 it is over and the wait counts.
  for (const int status : {502, 400}) {
    open(state(6, true, false));
    prizeStatus = status;
    press("Spin");
    open(state(86400, true, false));
    EXPECT_EQ(ready(), status == 502);
  }
}

TEST_F(AnyWheel, AMessageComesWithItsOwnPrizeAlone) {
  open(state(0, true, false), kPrizes);
  const std::string prize = R"({"prize": {"id": 3, "type": "hat", "description": "A hat", "value": 1})";
  // The prize with a message comes first, so the second round shows that the old message does not
  // appear again.
  for (const bool told : {true, false}) {
    prizeReply = prize + (told ? R"(, "message": {"title": "Hats", "message": "Wear it well"}})" : "}");
    press("Spin");
    player.see("Take Prize");
    player.step(2);
    SceneNavigator::Back();
    player.settle();
    EXPECT_EQ(player.sees("Wear it well") && player.sees("Hats"), told);
    if (told) press("OK");
  }
}
