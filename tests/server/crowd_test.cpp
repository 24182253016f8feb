#include <gtest/gtest.h>

#include <deque>

#include "support/local_server.h"
#include "support/player_client.h"

using namespace velmora;

// A starting game opens four, and each stays open for a minute.
TEST(Crowd, EverybodysConnectionsAreServed) {
  LocalServer server;
  std::deque<PlayerClient> connections;
  for (int i = 0; i < 100; ++i) {
    connections.emplace_back(server.settings()).post("/device/register");
    ASSERT_EQ(connections.back().status(), 200) << "connection " << i + 1;
  }
  connections.front().post("/device/register");
  EXPECT_EQ(connections.front().status(), 200);
}
