/*
 * Tests the list of work that falls due, which doWhatIsDue takes up one piece at a time, returning
 * false once nothing is left. Each test breaks something, then moves the clock by a day and checks
 * that the work still gets done or is planned again.
 */
#include "server/due.h"

#include "server/days.h"
#include "server/players/people.h"
#include "server/tournaments/tournaments.h"
#include "world_fixture.h"

using namespace velmora;
using namespace velmora::server;

TEST_F(WorldTest, WhatIsDueOutlastsAFullDisk) {
  world.work([&] { planNextDay(world); });
  Clock::advance(kDay);
  // SQLite now refuses every write, as it would on a full disk. The entry has to survive the
  // failure, so that it is done once writing works again.
  world.run("PRAGMA query_only = ON");
  EXPECT_THROW(doWhatIsDue(world), DatabaseClosed);
  world.run("PRAGMA query_only = OFF");
  EXPECT_TRUE(doWhatIsDue(world));
  EXPECT_FALSE(doWhatIsDue(world));
}

// As some do that the former version has left, or whose entry once failed.
TEST_F(WorldTest, WhatRunsWithoutAnEntryEndsAfterTheNextStart) {
  int64_t game = 0, tournament = 0;
  world.work([&] {
    settlePeople(world);
    auto& amal = world.add(Player{.name = "Amal", .level = kTournamentLevel});
    auto& badr = world.add(Player{.name = "Badr"});
    game =
        world.add(Game{.players = {amal.id, badr.id}, .phase = Game::Phase::Playing, .updatedAt = now()}).id;
    auto& running = attend(world, amal);
    fill(world, running);
    tournament = running.id;
    // The game and the tournament run on without entries until planWhatRuns gives them new ones.
    world.run("DELETE FROM due");
    planWhatRuns(world);
  });
  Clock::advance(kDay);
  while (doWhatIsDue(world)) continue;
  world.work([&] {
    EXPECT_EQ(world.game(game).phase, Game::Phase::Expired);
    EXPECT_EQ(world.tournament(tournament).phase, Tournament::Phase::Finished);
  });
}

TEST_F(WorldTest, ADayThatFailsIsFollowedByTheNext) {
  world.work([&] { planNextDay(world); });
  // Without this table the day's work fails, yet the next day must still be planned.
  world.run("ALTER TABLE scores RENAME TO lost");
  for (int day = 0; day < 2; ++day) {
    Clock::advance(kDay);
    EXPECT_TRUE(doWhatIsDue(world)) << day;
    EXPECT_FALSE(doWhatIsDue(world)) << day;
  }
}
