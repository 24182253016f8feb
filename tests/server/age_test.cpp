#include <ctime>

#include "server/matches.h"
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

}  // namespace

TEST_F(WorldTest, FinishedGamesCostNothing) {
  const auto player = signUp("");
  auto play = [&] {
    const double start = cpuSeconds();
    for (int i = 0; i < 20; ++i) {
      auto game = post("/game/random", {}, player)["data"]["game"]["id"];
      post("/game/giveup", Json::object({{"game_id", game}}), player);
    }
    return cpuSeconds() - start;
  };
  play();
  const double young = play();
  world.run(
      "WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 100000) "
      "INSERT INTO games (player, opponent, phase, rounds, due_at) "
      "SELECT 1000 + i % 1000, 2000 + i % 999, 3, '[]', 0 FROM n");
  EXPECT_LT(play(), 5 * young);
}
