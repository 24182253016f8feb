/*
 * Checks that records saved under a number keep the order of the calls and survive failed saves,
 * new columns, damage and a killed process. SaveData takes a function that produces the bytes, so
 * a test can make a save slow or let it fail. CloseDb is not final: the next call opens the file
 * again, which lets the tests see what has reached the disk.
 */
#include "storage/game_db.h"

#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <thread>

#include "storage/sqlite_helper.h"
#include "storage_fixture.h"

using namespace velmora;

namespace {

struct GameRecords : StorageTest {
  // Closes the file while the data folder is still set; the base destructor resets it only
  // afterwards.
  ~GameRecords() override { db.CloseDb(); }
  void save(int64_t id, const std::string& data) {
    // The inner lambda owns a copy of the text, so it may run after this method has returned.
    db.SaveData(id, [data] { return data; });
  }
  GameDB db;
};

}  // namespace

TEST_F(GameRecords, EverythingHappensInTheOrderOfTheCalls) {
  constexpr int64_t id = 8'000'000'000;
  // The length is needed because the literal begins with a zero byte and would otherwise give an
  // empty string. The nine bytes are the zero, 0xff, a space and six letters.
  const std::string bytes("\0\xff binary", 9);
  EXPECT_FALSE(db.GetDataById(id));
  save(id, "first");
  save(id, bytes);
  save(1, "other");
  EXPECT_EQ(db.GetDataById(id), bytes);
  // Sorted by id, not by time of saving: 1 comes before 8'000'000'000 although it was saved last.
  EXPECT_EQ(db.GetAllData(), (std::vector<std::string>{"other", bytes}));

  // A slow save that is still under way must not bring back what is deleted after it.
  db.SaveData(id, [] {
    std::this_thread::sleep_for(std::chrono::milliseconds(30));
    return std::string("late");
  });
  db.DeleteDataById(id);
  EXPECT_FALSE(db.GetDataById(id));
  EXPECT_EQ(db.GetDataById(1), "other");

  db.DeleteDataById(id);
  db.CloseDb();
  EXPECT_EQ(db.GetDataById(1), "other") << "after opening it again";
}

TEST_F(GameRecords, AFailedSaveLeavesTheRecordAsItWas) {
  save(5, "whole");
  db.SaveData(5, []() -> std::string { throw std::runtime_error("no cipher"); });
  EXPECT_EQ(db.GetDataById(5), "whole");
}

TEST_F(GameRecords, ANewColumnKeepsWhatIsThere) {
  save(5, "before");
  // The second round stands for the next start of the program, when the column exists already and
  // adding it again must change nothing.
  for (int start = 0; start < 2; ++start) {
    db.AddColumn("Round", "INTEGER DEFAULT 3");
    db.CloseDb();
  }
  // 4 differs from the default 3. Saving record 5 again must keep its 4, while the new record 6
  // gets 3.
  SQLiteHelper("Games").GetDbCommand("UPDATE Games SET Round = 4").run();
  EXPECT_EQ(db.GetDataById(5), "before");
  save(5, "after");
  save(6, "new");
  EXPECT_EQ(db.GetAllData(), (std::vector<std::string>{"after", "new"}));
  db.CloseDb();
  const SQLiteHelper file("Games");
  auto row = file.GetDbCommand("SELECT Round FROM Games ORDER BY GameId");
  for (const int round : {4, 3}) {
    ASSERT_TRUE(row.next());
    EXPECT_EQ(row.number(0), round);
  }
}

TEST_F(GameRecords, ADamagedFileIsSetAside) {
  for (int i = 0; i < 50; ++i) save(i, std::string(2000, 'x'));
  db.CloseDb();
  damage("Games.db");
  EXPECT_FALSE(db.GetDataById(7));
  save(7, "new");
  EXPECT_EQ(db.GetDataById(7), "new");
  EXPECT_TRUE(Files::exists(file("Games.db.damaged")));

  db.CloseDb();
  // A file without the header of SQLite must count as empty too, even while the copy set aside the
  // first time still lies beside it.
  Files::write(file("Games.db"), "this was never a database, but it is long enough to look like one");
  EXPECT_FALSE(db.GetDataById(7));
}

// The program can be killed at any moment; the next start finds the last whole record.
TEST_F(GameRecords, AKilledProgramLeavesAWholeRecord) {
  for (int round = 0; round < 5; ++round) {
    int pipes[2];
    ASSERT_EQ(pipe(pipes), 0);
    pid_t child = fork();
    if (child == 0) {
      // The child opens its own connection, because one of SQLite must not be carried across a
      // fork.
      GameDB own;
      for (int i = 0;; ++i) {
        own.SaveData(9, [i] { return std::string(20000, static_cast<char>('a' + i % 26)); });
        own.GetDataById(9);
        // Sent once the first record has been saved and read back, so the parent never kills a
        // child that has stored nothing.
        if (i == 0 && write(pipes[1], "x", 1) != 1) _exit(1);
      }
    }
    char started;
    ASSERT_EQ(read(pipes[0], &started, 1), 1);
    // Waits 3, 10, 17, 24 and 31 milliseconds, so that the kill meets the writing at different
    // points.
    std::this_thread::sleep_for(std::chrono::milliseconds(3 + 7 * round));
    kill(child, SIGKILL);
    // Once the child is reaped, its locks on the file are gone and the parent can open it.
    waitpid(child, nullptr, 0);
    close(pipes[0]);
    close(pipes[1]);

    auto record = db.GetDataById(9);
    ASSERT_TRUE(record);
    // Each save uses one letter throughout, so a mixture of two saves would show as a differing
    // character.
    EXPECT_EQ(*record, std::string(20000, record->front()));
    EXPECT_FALSE(Files::exists(file("Games.db.damaged")));
    // Closed before the next round forks again.
    db.CloseDb();
  }
}
