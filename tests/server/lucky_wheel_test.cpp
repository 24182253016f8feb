/*
 * Checks the wheel that a player can turn for prizes: once a day for free and again for videos
 * watched. The fixture signs up one player, whose id is part of the path and also the key for
 * sealing video reports. Turns carry a name as request_id, so a repeated one can be told from a
 * new one. world.switches.wheelPrize sets the place where the wheel stops, which lets a test know
 * the prize beforehand. Balances are read from the World or from a fresh load.
 */
#include "world_fixture.h"

using namespace velmora;
using namespace velmora::server;

namespace {

struct LuckyWheel : WorldTest {
  // The members are set in this order and build on each other: the token comes from the session,
  // load() needs the token, and the path needs the id. Moving one of them up would use an empty
  // value.
  Json session = post("/player/register/fast", Json::object({{"UDID", "mine"}}))["data"];
  std::string me = session["access_token"].toText();
  int64_t id = load()["player"]["id"].toInt64();
  std::string path = "/users/" + std::to_string(id) + "/lucky_spin";

  void letPass(double seconds) {  // after an hour the session has to be renewed
    Clock::advance(seconds);
    me = post("/player/token/refresh",
              Json::object({{"refresh_token", session["refresh_token"]}}))["access_token"]
             .toText();
  }
  Json load() { return post("/player/load", {}, me)["data"]; }
  // Copies the player inside world.work, so a test can hold the state before a turn against the
  // one after it.
  Player mine() {
    Player copy;
    world.work([&] { copy = world.player(id); });
    return copy;
  }
  int coins() { return load()["player"]["coin"].toInt(); }
  Json state() { return post(path, {}, me)["data"]["lucky_spin_status"]; }
  Json turn(const char* name) { return post(path + "/prize", Json::object({{"request_id", name}}), me); }
  // A reply without a status counts as a success.
  bool turns(const char* name) { return turn(name)["status"].toBool(true); }
  bool watch(int64_t seenAt, const std::string& section = "LUCKYSPIN") {
    // Encrypts a field with the player's id as the key, the form in which the server takes these
    // reports.
    const auto sealed = [&](const std::string& text) {
      return Json(world.videoCipher.XorTransform(text, std::to_string(id)));
    };
    return post("/advertise/video",
                Json::object({{"seen_time", sealed(std::to_string(seenAt))}, {"section", sealed(section)}}),
                me)["status"]
        .toBool(true);
  }
};

}  // namespace

TEST_F(LuckyWheel, TurnsOnceADayForFree) {
  world.switches.wheelPrize = 4;
  const int before = coins();
  EXPECT_TRUE(load()["config"]["lucky_spin"]["has_free_lucky_spin"].toBool());
  const Json first = turn("a")["data"];
  EXPECT_EQ(first["prize"]["description"].toText(), "100");
  EXPECT_EQ(first["new_coin"].toInt(), before + 100);
  EXPECT_EQ(turn("a")["data"].dump(), first.dump()) << "its reply got lost";
  EXPECT_FALSE(turns("b"));
  EXPECT_EQ(coins(), before + 100);
  EXPECT_FALSE(load()["config"]["lucky_spin"]["has_free_lucky_spin"].toBool());
  letPass(86400 - 7);
  EXPECT_FALSE(turns("b"));
  // That makes 86394 seconds since the first turn, six less than a full day.
  letPass(1);  // from here on clients offer it
  EXPECT_TRUE(turns("b"));
  EXPECT_EQ(coins(), before + 200);
  // A day later the name "b" is good for a new turn with a new prize, so a name is tied to its
  // turn and not used up for ever.
  letPass(86400);
  EXPECT_TRUE(turns("b")) << "its reply got lost, and the game was closed until now";
  EXPECT_EQ(coins(), before + 300);
}

TEST_F(LuckyWheel, TurnsForEachVideoOnceAndForThreeADay) {
  EXPECT_TRUE(turns("free"));
  for (int64_t video = 1; video <= 3; ++video) {
    EXPECT_TRUE(state()["paid_lucky_spin"]["available"].toBool());
    // The time tells videos apart. Adding the number keeps the three different even if they are
    // reported within one second.
    EXPECT_TRUE(watch(now() + video));
    EXPECT_TRUE(watch(now() + video)) << "its reply got lost";
    EXPECT_TRUE(turns(std::to_string(video).c_str()));
    EXPECT_TRUE(watch(now() + video)) << "the prize got lost";
    // The video was reported three times and still gave a single turn.
    EXPECT_FALSE(turns("one more")) << video;
  }
  EXPECT_FALSE(state()["paid_lucky_spin"]["available"].toBool());
  watch(now() + 4);
  EXPECT_FALSE(turns("fourth"));
  EXPECT_FALSE(watch(now(), "OTHER"));
  // Neither sealed nor with a section, so it is refused.
  EXPECT_FALSE(post("/advertise/video", Json::object({{"seen_time", "7"}}), me)["status"].toBool(true));
}

TEST_F(LuckyWheel, AVideoThatWasWatchedLeavesTheFreeTurn) {
  EXPECT_TRUE(turns("free"));
  EXPECT_TRUE(watch(now()));
  letPass(86400);
  // The turn earned a day ago is still there next to the new free one, which makes two and no
  // third.
  EXPECT_TRUE(turns("for the video"));
  EXPECT_TRUE(turns("free again"));
  EXPECT_FALSE(turns("no more"));
}

TEST_F(LuckyWheel, BringsWhatItSays) {
  const Json places = post(path, {}, me)["data"]["lucky_spin_data"];
  ASSERT_EQ(places.size(), 8u);
  for (int place = 0; place < 8; ++place) {
    world.switches.wheelPrize = place;
    const Player before = mine();
    const Json prize = turn(std::to_string(place).c_str())["data"]["prize"];
    const Player player = mine();
    const std::string type = prize["type"].toText();
    const int amount = prize["description"].toInt(0);
    EXPECT_EQ(prize["id"].toInt(), place);
    EXPECT_EQ(places[place]["description"].toText(), prize["description"].toText());
    EXPECT_EQ(player.coins - before.coins, type == "coin" ? amount : 0);
    EXPECT_EQ(player.hearts - before.hearts, type == "heart" ? amount : 0);
    // A booster that the player didn't have before starts from 0, so the difference is the whole
    // end time, not 3600.
    EXPECT_EQ(player.boosterUntil - before.boosterUntil, type == "booster" ? now() + 3600 : 0);
    EXPECT_EQ(player.unlimitedUntil - before.unlimitedUntil, type == "unlimited_game" ? now() + 3600 : 0);
    EXPECT_EQ(prize["end_time_ts"].toInt64(0), type == "booster"          ? player.boosterUntil
                                               : type == "unlimited_game" ? player.unlimitedUntil
                                                                          : 0);
    // Brings the next free turn, one for each place.
    letPass(86400);
  }
}

TEST_F(LuckyWheel, KeepsHeartsForThoseWhoSeeThem) {
  // Names none of the eight places, and over 40 daily turns no heart may come up.
  world.switches.wheelPrize = -1;
  for (int day = 0; day < 40; ++day, letPass(86400))
    EXPECT_NE(turn(std::to_string(day).c_str())["data"]["prize"]["type"].toText(), "heart");
}

TEST_F(LuckyWheel, LengthensWhatRuns) {
  // Five days leave both still running after the two days that pass below, so the prizes have to
  // be added to what is left.
  const int64_t until = now() + 5 * 86400;
  world.work([&] {
    auto& player = world.player(id);
    player.unlimitedUntil = player.boosterUntil = until;
    player.booster = 4;
    player.boosterPower = 3;
  });
  for (int place : {2, 6}) {
    world.switches.wheelPrize = place;
    EXPECT_TRUE(turns(std::to_string(place).c_str()));
    letPass(86400);
  }
  EXPECT_EQ(mine().unlimitedUntil, until + 3600);
  // Double adds one extra share for 3600 seconds. Triple adds two, so 1800 seconds bring the same.
  EXPECT_EQ(mine().boosterUntil, until + 1800) << "an hour of double is half an hour of triple";
  EXPECT_EQ(mine().boosterPower, 3);
}
