/*
 * Walks to a page, makes its last tap ask a slow server and leaves the game before the reply is
 * there. When the player returns after 95 seconds the game has started anew, and the late reply
 * must not disturb the main screen. The same test runs once for each way listed at the end, and a
 * way needs at least one tap.
 */
#include "engine/preferences.h"
#include "support/customer.h"

using namespace velmora;

namespace {

// What is tapped to get somewhere. The last tap asks the server.
using Way = std::vector<const char*>;

struct LateAnswer : Customer, testing::WithParamInterface<Way> {};

}  // namespace

// The player leaves while a page waits, for so long that the game has begun anew when the answer comes.
TEST_P(LateAnswer, DoesNoHarm) {
  server.setPlayer(me().id, "level", 8);
  server.setPlayer(me().id, "coins", 5000);
  Preferences::setInt("QFAgreement", 1);
  // Level and coins were changed on the server, so the game has to load them before the walk
  // begins.
  restart();
  const Way& way = GetParam();
  // Stops one short of the end. A way with a single tap skips the loop altogether.
  for (size_t i = 0; i + 1 < way.size(); ++i) press(way[i]);
  server.answerAfter(0.3);
  player.tap(way.back());
  // Much shorter than the 0.3 seconds of the reply, so the player leaves while the request is
  // still open.
  player.step(0.05);
  leaveFor(95);
  // The new start should not be slowed down as well.
  server.answerAfter(0);
  player.settle();
  seeMainScreen();
  EXPECT_TRUE(player.sees("New Game"));
}

INSTANTIATE_TEST_SUITE_P(Ways, LateAnswer,
                         testing::Values(Way{"Shop"}, Way{"Shop", "Second Tab"}, Way{"Profile"},
                                         Way{"Lucky Wheel", "Spin"}, Way{"Statistics", "Weekly Ranking"},
                                         Way{"Statistics", "Clan Ranking"}, Way{"Record", "Record Ranking"},
                                         Way{"Record", "Categories"}, Way{"Record", "Start Record"},
                                         Way{"Star League", "Join"}, Way{"New Game", "Random Opponent"},
                                         Way{"Clan", "Clan_Adverts"},
                                         Way{"Settings", "Question Factory", "My Questions"},
                                         Way{"Settings", "Question Factory", "Review Questions"}),
                         [](const auto& way) {
                           // Test names may not hold spaces or other signs, so "Clan_Adverts"
                           // becomes "ClanAdverts". As the last tap alone gives the name, two ways
                           // must not end in the same one.
                           std::string name;
                           for (const char letter : std::string(way.param.back()))
                             if (std::isalnum(static_cast<unsigned char>(letter))) name += letter;
                           return name;
                         });
