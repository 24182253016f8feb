/*
 * Stores game records through jobs on one serial queue. Writers return at once, while readers
 * queue their query and wait for it, and so see the saves queued before. The jobs reach the
 * connection through table(), which opens it at first use and again after CloseDb().
 */
#include "storage/game_db.h"

#include "storage/sqlite_helper.h"

namespace velmora {

GameDB& GameDB::GetInstance() {
  static GameDB instance;
  return instance;
}

// Defined here, where SQLiteHelper is a complete type, as the unique_ptr needs to delete it.
GameDB::GameDB() = default;
GameDB::~GameDB() = default;

void GameDB::SaveData(int64_t gameId, std::function<std::string()> data) {
  queue_.run([this, gameId, data = std::move(data)] {
    // Runs on the worker, after SaveData() may have returned, so whatever the function refers to
    // must live until then.
    auto bytes = data();
    // The conflict clause changes Data alone; INSERT OR REPLACE would reset columns added by
    // AddColumn().
    table()
        .GetDbCommand(
            "INSERT INTO Games (GameId, Data) VALUES (?, ?) "
            "ON CONFLICT (GameId) DO UPDATE SET Data = excluded.Data",
            gameId, Bytes{bytes})
        .run();
  });
}

std::optional<std::string> GameDB::GetDataById(int64_t gameId) {
  std::optional<std::string> data;
  // Capturing locals by reference depends on the wait() below.
  queue_.run([&] {
    auto row = table().GetDbCommand("SELECT Data FROM Games WHERE GameId = ?", gameId);
    if (row.next()) data = row.text(0);
  });
  queue_.wait();
  return data;
}

std::vector<std::string> GameDB::GetAllData() {
  std::vector<std::string> all;
  queue_.run([&] {
    auto row = table().GetDbCommand("SELECT Data FROM Games ORDER BY GameId");
    while (row.next()) all.push_back(row.text(0));
  });
  queue_.wait();
  return all;
}

void GameDB::DeleteDataById(int64_t gameId) {
  queue_.run([this, gameId] { table().GetDbCommand("DELETE FROM Games WHERE GameId = ?", gameId).run(); });
}

void GameDB::AddColumn(const std::string& name, const std::string& type) {
  queue_.run([this, name, type] {
    // ALTER TABLE fails on a column that exists, hence the look beforehand.
    if (!table().GetDbCommand("SELECT 1 FROM pragma_table_info('Games') WHERE name = ?", name).next())
      table().GetDbCommand("ALTER TABLE Games ADD " + name + " " + type).run();
  });
}

void GameDB::CloseDb() {
  queue_.run([this] { table_.reset(); });
  queue_.wait();
}

SQLiteHelper& GameDB::table() {
  if (!table_) {
    // Kept only once the table exists: if a statement throws, table_ stays empty and the next job
    // tries again.
    auto opened = std::make_unique<SQLiteHelper>("Games");
    opened->GetDbCommand("CREATE TABLE IF NOT EXISTS Games ( GameId INTEGER PRIMARY KEY, Data BLOB )").run();
    table_ = std::move(opened);
  }
  return *table_;
}

}  // namespace velmora
