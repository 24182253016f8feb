/*
 * Checks that what the server keeps in its database survives a restart, an older set of tables, a
 * locked file, changed question files and a device clock that is set anew. A test opens a World on
 * a file in a temporary folder, changes it, destroys it and opens another on the same file. Most
 * tests hold Clock at a fixed time and release it at the end, since it is shared by the whole
 * process. Work that has fallen due is done by calling doWhatIsDue until it returns false.
 */
#include <gtest/gtest.h>
#include <sys/syscall.h>
#include <unistd.h>

#include <set>

#include "core/clock.h"
#include "core/files.h"
#include "server/clan_games/clan_games.h"
#include "server/clans/clan_control.h"
#include "server/clans/own_clans.h"
#include "server/due.h"
#include "server/players/people.h"
#include "server/questions/asking.h"
#include "server/rewards.h"
#include "server/scores.h"
#include "server/tournaments/tournaments.h"
#include "temporary_folder.h"

using namespace velmora;
using namespace velmora::server;

namespace {

struct Kept : testing::Test {
  TemporaryFolder folder;
  // Has to stand after folder, whose path it is made from.
  const std::string file = folder / "velmora.sqlite";

  // Builds a new World on the same file each time, which is how the tests restart the server.
  std::unique_ptr<World> open(const std::string& questions = SOURCE_DIR "/server/data") {
    return std::make_unique<World>(World::Setup{
        .database = file, .questions = questions, .secret = "secret", .publish = [](auto&&...) {}});
  }
};

int64_t setBy = 0;  // seconds, by somebody who sets the device's clock

}  // namespace

// Stands before the system's own.
extern "C" int clock_gettime(clockid_t clock, timespec* time) noexcept {
  // Asks the kernel directly. A call of clock_gettime by its name would end up in this function
  // again.
  const auto failed = static_cast<int>(syscall(SYS_clock_gettime, clock, time));
  // The monotonic clock is left alone, as setting a device's clock doesn't move it either.
  if (clock == CLOCK_REALTIME) time->tv_sec += setBy;
  return failed;
}

// What the first version had, without all that came later.
TEST_F(Kept, TakesOverADatabaseOfAnEarlierVersion) {
  Clock::hold(1'700'000'000'000, "UTC");
  // Day 0 of the epoch was a Thursday, so adding 3 lets weeks begin on Monday. Here day 19675
  // gives 19678 / 7, which is week 2811.
  const int64_t week = (now() / kDay + 3) / 7;
  {
    // The block closes this connection before a World opens the file.
    Database former(file);
    former.run(
        "CREATE TABLE players (id INTEGER PRIMARY KEY AUTOINCREMENT, name, edition, weekly_score, week)");
    former.run("CREATE INDEX players_week ON players (edition, week, weekly_score)");
    former.run("INSERT INTO players (name, edition, weekly_score, week) VALUES ('Amal', 0, 12, ?)", {week});
    former.run(
        "INSERT INTO players (name, edition, weekly_score, week) VALUES ('Badr\u2764\uFE0F', 0, 30, ?)",
        {week});
    former.run("CREATE TABLE games (id INTEGER PRIMARY KEY AUTOINCREMENT, player, opponent, phase, due_at)");
    former.run("CREATE INDEX games_due_at ON games (due_at)");
    // Due five seconds after the held time, in milliseconds. After the takeover the same moment
    // has to stand in the table due.
    former.run("INSERT INTO games (player, opponent, phase, due_at) VALUES (1, 2, 2, 1700000005000)");
    former.run("CREATE TABLE messages (id INTEGER PRIMARY KEY AUTOINCREMENT, sender, recipient, text, at)");
    former.run("INSERT INTO messages (sender, recipient) VALUES (1, 2)");
  }
  // The second start finds tables that have already been converted, and must neither fail on them
  // nor count the old scores twice.
  for (int start = 0; start < 2; ++start) {
    auto world = open();
    EXPECT_EQ(world->player(1).name, "Amal");
    EXPECT_EQ(world->player(2).name, "Badr\u2764") << "as it is typed and looked for now";
    EXPECT_EQ(world->player(1).coins, Player().coins);
    EXPECT_EQ(world->rows("SELECT id FROM players WHERE NOT bot AND coins = 500").size(), 2u)
        << "also for statements, a new column has a value";
    EXPECT_EQ(scoreIn(*world, pointsBoard(Edition::Arabic), Period::Week, 1), 12);
    // Badr's 30 points of the same week stand before Amal's 12.
    EXPECT_EQ(rankIn(*world, pointsBoard(Edition::Arabic), Period::Week, 1), 2);
    EXPECT_EQ(world->row("SELECT at FROM due WHERE id = 1")["at"].toInt64(), 1'700'000'005'000);
    EXPECT_EQ(world->rows("SELECT id FROM messages WHERE seen = 0").size(), 1u);
  }
  Clock::release();
}

// A backup holds the file while a tournament ends.
TEST_F(Kept, EndsATournamentOnceTheDatabaseCanBeWritten) {
  Clock::hold(1'700'000'000'000, "UTC");
  auto world = open();
  int64_t id = 0;
  world->work([&] {
    settlePeople(*world);
    auto& running = attend(*world, world->add(Player{.name = "Amal", .level = kTournamentLevel}));
    fill(*world, running);
    // The id is kept for the later blocks, which look the tournament up again.
    id = running.id;
  });
  Clock::advance(kTournamentSeconds);
  Database other(file);
  // Takes SQLite's write lock at once, from a second connection, without changing anything.
  other.run("BEGIN IMMEDIATE");
  // The failed write has to surface as an exception. If the loop comes to its end instead, the
  // tournament was ended without being stored or not at all.
  try {
    while (doWhatIsDue(*world)) continue;
    ADD_FAILURE() << "nothing could be written";
  } catch (const DatabaseClosed& error) {
    EXPECT_NE(std::string(error.what()).find("locked"), std::string::npos) << error.what();
  }
  // Gives the lock back. The same World then has to finish the work, so the failed attempt must
  // not have dropped it from what is due.
  other.run("COMMIT");
  while (doWhatIsDue(*world)) continue;
  world->work([&] { EXPECT_EQ(world->tournament(id).phase, Tournament::Phase::Finished); });
  Clock::release();
}

TEST_F(Kept, KnowsTheBestOfThisWeekAndTheLast) {
  Clock::hold(1'700'000'000'000, "UTC");  // a Tuesday
  auto world = open();
  const auto board = pointsBoard(Edition::Arabic);
  // Lists the ids of the best three, where ago counts periods back: 0 is the current one and 1 the
  // one before.
  const auto ids = [&](Period period, int ago) {
    std::vector<int64_t> best;
    for (const auto& row : leaders(*world, board, period, 3, ago)) best.push_back(row["id"].toInt64());
    return best;
  };
  using Ids = std::vector<int64_t>;
  auto amal = world->add(Player{.name = "Amal"}), badr = world->add(Player{.name = "Badr"});
  // Her 100 points would lead every list below if the editions shared a board.
  auto nadia = world->add(Player{.name = "Nadia", .edition = Edition::English});
  addPoints(*world, amal, 5);
  addPoints(*world, badr, 7);
  addPoints(*world, nadia, 100);
  Clock::advance(kDay);
  // Amal now has 5 + 3 = 8 points in the week against Badr's 7, while yesterday alone still goes
  // to Badr, 7 to 5.
  addPoints(*world, amal, 3);
  EXPECT_EQ(ids(Period::Day, 0), Ids{amal.id});
  EXPECT_EQ(ids(Period::Day, 1), (Ids{badr.id, amal.id}));
  EXPECT_EQ(ids(Period::Week, 0), (Ids{amal.id, badr.id}));
  Clock::advance(5 * kDay);  // Monday
  addPoints(*world, badr, 1);
  EXPECT_EQ(ids(Period::Week, 0), Ids{badr.id});
  EXPECT_EQ(ids(Period::Week, 1), (Ids{amal.id, badr.id}));
  EXPECT_EQ(scoreIn(*world, board, Period::Week, amal.id, 1), 8);
  // Amal has no points in the new week yet, but still gets a rank, behind Badr's single point.
  EXPECT_EQ(rankIn(*world, board, Period::Week, amal.id), 2);
  EXPECT_EQ(badr.score, 8) << "of all time";
  Clock::release();
}

// Players write questions, and the data folder grows.
TEST_F(Kept, KeepsTheQuestionsOfARunningGame) {
  // A copy, so that the test can rewrite a question file without touching the real one.
  const auto data = folder / "data";
  std::filesystem::copy(SOURCE_DIR "/server/data", data, std::filesystem::copy_options::recursive);
  const auto path = data + "/questions/161.json";
  auto all = *Json::parse(Files::read(path).value()), fewer = all;
  // Leaves three questions, the first with a spoilt text, to see the next start both add the
  // missing ones and replace the text of one it knows.
  fewer.at("questions") = Json::array({all["questions"][0], all["questions"][1], all["questions"][2]});
  fewer.at("questions").at(0).at("text").set("ar", "؟");
  Files::write(path, fewer.dump());

  int64_t players = 0;
  {
    auto world = open(data);
    // A player's question lives in the database alone. With the three of the file it makes four,
    // and it must outlast the change of the file.
    players = world->add(Question{.source = 161, .text = {.ar = "من لاعب؟"}}).id;
    EXPECT_EQ(leastSeen(*world, 161, 0).size(), 4u);
  }
  Files::write(path, all.dump());
  auto world = open(data);
  EXPECT_EQ(leastSeen(*world, 161, 0).size(), all["questions"].size() + 1);
  EXPECT_EQ(world->question(players).text.ar, "من لاعب؟");
  EXPECT_EQ(world->question(161001).text.ar, all["questions"][0]["text"]["ar"].toText()) << "mended";
}

TEST_F(Kept, GoesOnWithATournament) {
  Clock::hold(1'700'000'000'000, "UTC");
  Tournament before;
  {
    auto world = open();
    world->work([&] {
      settlePeople(*world);
      auto& running = attend(*world, world->add(Player{.name = "Amal", .level = kTournamentLevel}));
      fill(*world, running);
      play(*world, running, running.seats[0], std::vector(kTournamentQuestions, 2), 70);
      // A full copy of the running tournament, so the comparison after the restart covers whatever
      // its == looks at and not just the phase.
      before = running;
    });
  }
  auto world = open();
  world->work([&] { EXPECT_EQ(world->tournament(before.id), before); });
  Clock::advance(kTournamentSeconds);
  while (doWhatIsDue(*world)) continue;
  world->work([&] { EXPECT_EQ(world->tournament(before.id).phase, Tournament::Phase::Finished); });
  Clock::release();
}

TEST_F(Kept, GoesOnWithAGameBetweenClans) {
  Clock::hold(1'700'000'000'000, "UTC");
  int64_t clan = 0, leader = 0;
  // Returns a copy, which can still be compared when the World it came from is gone. It throws if
  // the clan has no game, as at(0) finds nothing.
  auto gameOf = [&](World& world) {
    ClanGame game;
    world.work([&] { game = world.clanGame(gamesOf(world, world.clan(clan)).at(0)); });
    return game;
  };
  {
    auto world = open();
    world->work([&] { settlePeople(*world); });
    world->work([&] { settleClans(*world); });
    world->work([&] {
      leader = world->add(Player{.name = "Amal", .level = 8}).id;
      clan = controlClan(*world, Json::object({{"do", "clan_ready"}, {"player", leader}}))["id"].toInt64();
      seekGame(*world, world->player(leader));
    });
  }
  auto world = open();  // while another clan is looked for
  Clock::advance(60);
  while (doWhatIsDue(*world)) continue;
  Clock::advance(3600);
  while (doWhatIsDue(*world)) continue;
  const auto before = gameOf(*world);
  // Makes sure that there is a score to lose. Two untouched games would be equal even if scores
  // weren't kept.
  EXPECT_GT(before.score(0) + before.score(1), 0);
  // Closes the first World before the next opens the file. The assignment alone would build the
  // new one while the old one still exists.
  world.reset();
  world = open();  // while it is played
  EXPECT_EQ(gameOf(*world), before);
  Clock::advance(kClanGameSeconds);
  while (doWhatIsDue(*world)) continue;
  EXPECT_FALSE(gameOf(*world).running());
  world->work([&] { EXPECT_EQ(world->clan(clan).game, 0); });
  Clock::release();
}

TEST_F(Kept, AsksWhatAPlayerHasNotMetForLongest) {
  Clock::hold(1'700'000'000'000, "UTC");
  auto world = open();
  std::vector<int64_t> asked;
  const size_t all = leastSeen(*world, 161, 1).size();
  // Goes through all questions twice, taking the first of the list each time. With three questions
  // the order has to be a, b, c, a, b, c.
  for (size_t i = 0; i < 2 * all; ++i) {
    asked.push_back(leastSeen(*world, 161, 1)[0]["id"].toInt64());
    noteAnswer(*world, 1, 161, asked.back(), true);
    // Gives each answer its own time, without which the order of the second pass wouldn't be
    // settled.
    Clock::advance(1);
  }
  EXPECT_EQ(std::set(asked.begin(), asked.begin() + static_cast<long>(all)).size(), all);
  EXPECT_TRUE(std::equal(asked.begin(), asked.begin() + static_cast<long>(all),
                         asked.begin() + static_cast<long>(all)));
  Clock::release();
}

// Else an opponent's move waits for hours, or a match that is open is lost.
TEST_F(Kept, TimeGoesOnWhateverTheDevicesClockIsSetTo) {
  constexpr int64_t kHour = 3600, kTest = 600;  // as long as it may take
  auto world = open();
  const int64_t start = now();
  // While the server runs, setting the clock back three hours or ahead a day must not move its
  // time.
  for (const int64_t set : {-3 * kHour, kDay}) {
    setBy = set;
    EXPECT_NEAR(now(), start, kTest) << set;
  }
  // Each pair holds the clock's setting at a start and the time that should have passed by then. A
  // clock ahead of the kept time is followed. One behind it adds what it gained since the last
  // start, as with 0 and then 10 hours, but a gain of 392 days adds just 7. One that went back
  // adds nothing.
  const std::pair<int64_t, int64_t> nextStarts[] = {{400 * kDay, 400 * kDay},
                                                    {0, 400 * kDay},
                                                    {10 * kHour, 400 * kDay + 10 * kHour},
                                                    {-2 * kDay, 400 * kDay + 10 * kHour},
                                                    {390 * kDay, 407 * kDay + 10 * kHour},
                                                    {500 * kDay, 500 * kDay},
                                                    {499 * kDay, 500 * kDay},
                                                    {501 * kDay, 501 * kDay}};
  for (const auto& [set, passed] : nextStarts) {
    world.reset();
    Clock::release();  // as it is in a new process
    setBy = set;
    world = open();
    EXPECT_NEAR(now(), start + passed, kTest) << set;
  }
  // The offset is global and would shift the clock for tests that run later in this process.
  setBy = 0;
  Clock::release();
}
