#include "server/due.h"

#include "server/days.h"
#include "world_fixture.h"

using namespace velmora;
using namespace velmora::server;

TEST_F(WorldTest, WhatIsDueOutlastsAFullDisk) {
  world.work([&] { planNextDay(world); });
  Clock::advance(kDay);
  world.run("PRAGMA query_only = ON");
  EXPECT_THROW(doWhatIsDue(world), DatabaseClosed);
  world.run("PRAGMA query_only = OFF");
  EXPECT_TRUE(doWhatIsDue(world));
  EXPECT_FALSE(doWhatIsDue(world));
}

TEST_F(WorldTest, ADayThatFailsIsFollowedByTheNext) {
  world.work([&] { planNextDay(world); });
  world.run("ALTER TABLE scores RENAME TO lost");
  for (int day = 0; day < 2; ++day) {
    Clock::advance(kDay);
    EXPECT_TRUE(doWhatIsDue(world)) << day;
    EXPECT_FALSE(doWhatIsDue(world)) << day;
  }
}
