/*
 * Wraps SQLite connections and statements so that failures become DatabaseError. SQLiteHelper
 * opens a file, checks it and replaces a damaged one; GetDbCommand() then prepares a Statement and
 * binds its values in order. The caller steps it with next() or run(), and its destructor
 * finalizes it.
 */
#include "storage/sqlite_helper.h"

#include <sqlite3.h>

#include <filesystem>
#include <utility>

#include "core/files.h"
#include "core/log.h"

namespace velmora {

namespace {

constexpr int kPatience = 5000;  // milliseconds, while another connection writes to the same file

// Asks for one finding at most; a sound file answers "ok". Other errors, such as a busy file,
// don't count as damage, so a usable file isn't set aside for them.
bool damaged(sqlite3* connection) {
  sqlite3_stmt* check = nullptr;
  int result = sqlite3_prepare_v2(connection, "PRAGMA quick_check(1)", -1, &check, nullptr);
  if (result == SQLITE_OK) result = sqlite3_step(check);
  auto answer = result == SQLITE_ROW ? reinterpret_cast<const char*>(sqlite3_column_text(check, 0)) : nullptr;
  // Compared before the finalize, which frees the text that answer points to.
  bool faulty = answer && std::string_view(answer) != "ok";
  sqlite3_finalize(check);
  return faulty || result == SQLITE_CORRUPT || result == SQLITE_NOTADB;
}

void setAside(const std::string& path) {
  std::error_code error;
  // Replaces an older ".damaged" file of the same name.
  std::filesystem::rename(path, path + ".damaged", error);
  if (error) throw DatabaseError("can't set the damaged " + path + " aside: " + error.message());
  std::filesystem::remove(path + "-journal", error);  // it would be played back into the new one
  Log::warning(path + " was damaged; it is kept as " + path + ".damaged, and a new one is begun");
}

}  // namespace

Statement::Statement(sqlite3* connection, std::string_view sql) : connection_(connection) {
  // The length is passed because a string_view needn't end in a zero.
  check(sqlite3_prepare_v2(connection, sql.data(), static_cast<int>(sql.size()), &statement_, nullptr));
}

Statement::Statement(Statement&& other) noexcept
    : connection_(other.connection_),
      statement_(std::exchange(other.statement_, nullptr)),
      bound_(other.bound_) {}

Statement::~Statement() { sqlite3_finalize(statement_); }

Statement& Statement::bind(int64_t value) {
  // SQLite numbers parameters from 1, so the counter is raised first.
  check(sqlite3_bind_int64(statement_, ++bound_, value));
  return *this;
}

Statement& Statement::bind(std::string_view text) {
  // A null pointer would bind NULL instead of an empty text. SQLITE_TRANSIENT makes SQLite copy
  // the bytes, so the caller's may go.
  check(sqlite3_bind_text64(statement_, ++bound_, text.data() ? text.data() : "", text.size(),
                            SQLITE_TRANSIENT, SQLITE_UTF8));
  return *this;
}

Statement& Statement::bind(Bytes bytes) {
  check(sqlite3_bind_blob64(statement_, ++bound_, bytes.view.data(), bytes.view.size(), SQLITE_TRANSIENT));
  return *this;
}

bool Statement::next() {
  int result = sqlite3_step(statement_);
  if (result == SQLITE_ROW) return true;
  // Don't step on after false: SQLite would start the statement over.
  if (result != SQLITE_DONE) check(result);
  return false;
}

void Statement::run() {
  while (next()) {
  }
}

int64_t Statement::number(int column) const { return sqlite3_column_int64(statement_, column); }

std::string Statement::text(int column) const {
  // Read as a blob with its length, so zero bytes inside survive; NULL gives an empty string.
  auto bytes = static_cast<const char*>(sqlite3_column_blob(statement_, column));
  return bytes ? std::string(bytes, static_cast<size_t>(sqlite3_column_bytes(statement_, column))) : "";
}

void Statement::check(int result) const {
  if (result != SQLITE_OK) throw DatabaseError(sqlite3_errmsg(connection_));
}

SQLiteHelper::SQLiteHelper(const std::string& name) {
  auto path = Files::dataFolder() + "/" + name + ".db";
  open(path);
  // SQLite reads the file only when a statement needs it, so a file that is no database shows up
  // here, not in open().
  if (!damaged(connection_)) return;
  CloseDb();
  setAside(path);
  open(path);
}

// With the v2 call, statements still alive keep the connection until they are finalized. The null
// makes a second close harmless.
void SQLiteHelper::CloseDb() { sqlite3_close_v2(std::exchange(connection_, nullptr)); }

void SQLiteHelper::open(const std::string& path) {
  if (sqlite3_open(path.c_str(), &connection_) != SQLITE_OK) {
    // SQLite usually hands out a connection even on failure. Its message must be copied before the
    // close, and the close is needed as a throwing constructor runs no destructor.
    std::string why = sqlite3_errmsg(connection_);
    CloseDb();
    throw DatabaseError("can't open " + path + ": " + why);
  }
  sqlite3_busy_timeout(connection_, kPatience);
}

}  // namespace velmora
