/*
 * Checks that a request stays about as cheap when the tables have grown by 100000 rows. Both tests
 * send one round to warm up, measure a second one, fill the tables and measure again. They compare
 * the two costs and not seconds, so the speed of the machine matters little, and the factors of
 * three and five leave room for noise.
 */
#include <ctime>

#include "server/players/people.h"
#include "world_fixture.h"

using namespace velmora;
using namespace velmora::server;

namespace {

// Of this thread alone, so that a busy machine changes nothing.
double cpuSeconds() {
  timespec time{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) / 1e9;
}

// Goes before an INSERT, which can then select from n, the numbers from 1 to 100000.
const std::string kMany = "WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 100000) ";

}  // namespace

TEST_F(WorldTest, WhatHasBeenCostsNothing) {
  const auto player = signUp("");
  world.work([&] { settlePeople(world); });
  auto cost = [&](const std::string& path) {
    double sum = 0;
    for (int i = 0; i < 20; ++i) {
      const double start = cpuSeconds();
      auto reply = post(path, {}, player);
      sum += cpuSeconds() - start;
      // Outside the measured time. It ends the game just begun, so that open ones don't pile up
      // over the rounds.
      post("/game/giveup", Json::object({{"game_id", reply["data"]["game"]["id"]}}), player);
    }
    return sum;
  };
  cost("/game/random");  // the first requests prepare what the others use
  const double game = cost("/game/random"), load = cost("/player/load"), ranks = cost("/player/rank/players");
  world.run(
      kMany +
      "INSERT INTO players (name, edition, bot, seen_at, score) SELECT 'Player' || i, 2, 0, 0, i FROM n");
  world.run(
      kMany +
      "INSERT INTO games (player, opponent, phase, rounds) SELECT 1000 + i % 1000, i % 500, 3, '[]' FROM n");
  EXPECT_LT(cost("/game/random"), 5 * game);
  EXPECT_LT(cost("/player/load"), 5 * load);
  EXPECT_LT(cost("/player/rank/players"), 5 * ranks);
}

TEST_F(WorldTest, WhatOthersSayToEachOtherCostsNothing) {
  const auto player = signUp("");
  const auto cost = [&] {
    const double start = cpuSeconds();
    for (int i = 0; i < 20; ++i) post("/player/load", {}, player);
    return cpuSeconds() - start;
  };
  cost();  // the first requests prepare what the others use
  const double before = cost();
  // A thousand pairs with a hundred messages each: 1 and 1001 both give sender 1001 and recipient
  // 2001.
  world.run(
      kMany +
      "INSERT INTO messages (sender, recipient, text, at) SELECT 1000 + i % 1000, 2000 + i % 1000, '', i "
      "FROM n");
  world.run(kMany + "INSERT INTO friends SELECT 1000 + i, 1001 + i, i FROM n");
  world.run(kMany + "INSERT INTO blocks SELECT 1000 + i, 1001 + i FROM n");
  EXPECT_LT(cost(), 3 * before);
}
