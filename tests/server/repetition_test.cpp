/*
 * Shows that the request id sent with a random game decides whether a tap starts and charges
 * another game or gets the earlier one back.
 */
#include "server/client_config.h"
#include "world_fixture.h"

using namespace velmora;
using namespace velmora::server;

TEST_F(WorldTest, ATapIsPaidOnceHoweverOftenItIsAskedFor) {
  const auto player = signUp("");
  auto start = [&](const char* tap) {
    return post("/game/random", Json::object({{"extra_game", "1"}, {"request_id", tap}}),
                player)["data"]["game"]["id"]
        .toInt64();
  };
  // These games start before the balance is read, so the differences below come from the named
  // taps.
  for (int i = 0; i < kGameLimit; ++i) start("");
  auto coins = [&] { return post("/player/load", {}, player)["data"]["player"]["coin"].toInt(); };
  const int before = coins();
  const auto first = start("one");
  EXPECT_EQ(start("one"), first);
  EXPECT_EQ(coins(), before - kGameCost);
  EXPECT_NE(start("two"), first) << "an equal form is no repetition";
  EXPECT_EQ(coins(), before - 2 * kGameCost);
}
