/*
 * Runs SQL on one SQLite connection and turns each row into a JSON object. Every query takes the
 * same path: prepare finds or compiles the statement and binds the values, rows steps it to its
 * end, and a guard resets it for the next use. The calls for one row and for changes are built on
 * that. Compiled statements are kept by their text until the destructor, and errors from preparing
 * or stepping go through fail, which decides the type of exception.
 */
#include "server/database.h"

namespace velmora::server {

namespace {

// Puts the statement back however the reading of its rows ends.
struct Reset {
  sqlite3_stmt* statement;
  // Statements are kept and used again. One left in the middle would hold its read lock, and
  // SQLite would refuse to bind new values to it.
  ~Reset() { sqlite3_reset(statement); }
};

Json column(sqlite3_stmt* statement, int index) {
  switch (sqlite3_column_type(statement, index)) {
    case SQLITE_NULL:
      return {};
    case SQLITE_INTEGER:
      return static_cast<int64_t>(sqlite3_column_int64(statement, index));
    case SQLITE_FLOAT:
      return sqlite3_column_double(statement, index);
    default: {
      auto bytes = reinterpret_cast<const char*>(sqlite3_column_text(statement, index));
      // The length is asked for after the text, since fetching the text may convert the value.
      // Giving it explicitly keeps zero bytes inside a text.
      return std::string(bytes, static_cast<size_t>(sqlite3_column_bytes(statement, index)));
    }
  }
}

}  // namespace

Database::Database(const std::string& path) {
  if (sqlite3_open(path.c_str(), &handle_) != SQLITE_OK) {
    // The message belongs to the handle, so it is copied before closing. SQLite usually gives a
    // handle even when opening fails, and no destructor runs after a constructor that throws.
    std::string why = sqlite3_errmsg(handle_);
    sqlite3_close(handle_);
    throw DatabaseError("can't open " + path + ": " + why);
  }
  // Waits up to two seconds for another connection's lock before a statement fails as busy.
  sqlite3_busy_timeout(handle_, 2000);
  row("PRAGMA journal_mode = WAL");
  row("PRAGMA synchronous = NORMAL");
}

Database::~Database() {
  // Statements go first: sqlite3_close refuses to close a connection that still has some.
  for (const auto& [text, statement] : statements_) sqlite3_finalize(statement);
  sqlite3_close(handle_);
}

// The whole result is in memory before this returns, so a caller may run other statements, even
// the same one, while looping over it.
std::vector<Json> Database::rows(std::string_view text, const std::vector<Json>& values) {
  auto* statement = prepare(text, values);
  Reset reset{statement};
  std::vector<Json> found;
  int step;
  while ((step = sqlite3_step(statement)) == SQLITE_ROW) {
    Json row = Json::object();
    for (int i = 0; i < sqlite3_column_count(statement); ++i)
      row.set(sqlite3_column_name(statement, i), column(statement, i));
    found.push_back(std::move(row));
  }
  if (step != SQLITE_DONE) fail(text);
  return found;
}

Json Database::row(std::string_view text, const std::vector<Json>& values) {
  auto found = rows(text, values);
  return found.empty() ? Json() : std::move(found.front());
}

// The count is that of the latest INSERT, UPDATE or DELETE. Other statements leave it untouched,
// so it means something only after one of these.
int Database::run(std::string_view text, const std::vector<Json>& values) {
  rows(text, values);
  return sqlite3_changes(handle_);
}

void Database::rollBack() {
  // Autocommit is on when no transaction is open. SQLite ends some transactions itself after an
  // error, and a second ROLLBACK would then fail.
  if (!sqlite3_get_autocommit(handle_)) run("ROLLBACK");
}

int64_t Database::lastId() const { return sqlite3_last_insert_rowid(handle_); }

sqlite3_stmt* Database::prepare(std::string_view text, const std::vector<Json>& values) {
  auto known = statements_.find(text);
  if (known == statements_.end()) {
    sqlite3_stmt* fresh = nullptr;
    if (sqlite3_prepare_v2(handle_, text.data(), static_cast<int>(text.size()), &fresh, nullptr) != SQLITE_OK)
      fail(text);
    known = statements_.emplace(text, fresh).first;
  }
  auto* statement = known->second;
  // Resetting a statement keeps its old values, so with one too few the value from the previous
  // call would be used without notice.
  if (sqlite3_bind_parameter_count(statement) != static_cast<int>(values.size()))
    throw DatabaseError("wrong number of values: " + std::string(text));
  for (int i = 0; i < static_cast<int>(values.size()); ++i) {
    const Json& value = values[static_cast<size_t>(i)];
    int place = i + 1;
    if (value.isNull())
      sqlite3_bind_null(statement, place);
    else if (value.isText()) {
      auto bytes = value.toText();
      // The text lives only in this branch, so SQLite has to make its own copy.
      sqlite3_bind_text(statement, place, bytes.data(), static_cast<int>(bytes.size()), SQLITE_TRANSIENT);
    } else if (const int64_t whole = value.toInt64(); static_cast<double>(whole) != value.toDouble()) {
      // A number is stored as a float only if it has a fraction: 2.5 differs from its whole part
      // and lands here, while 3.0 is stored as the integer 3.
      sqlite3_bind_double(statement, place, value.toDouble());
    } else {
      sqlite3_bind_int64(statement, place, whole);
    }
  }
  return statement;
}

void Database::fail(std::string_view what) const {
  const char* path = sqlite3_db_filename(handle_, "main");
  const std::string file = path ? path : "";
  const std::string why = std::string(sqlite3_errmsg(handle_)) + ": " + std::string(what);
  switch (sqlite3_errcode(handle_)) {
    // These say that the file can't be used at the moment, not that the statement is wrong.
    // doWhatIsDue relies on the separate type to keep its entry for later.
    case SQLITE_BUSY:
    case SQLITE_LOCKED:
    case SQLITE_FULL:
    case SQLITE_IOERR:
    case SQLITE_READONLY:
    case SQLITE_CANTOPEN:
      throw DatabaseClosed(file + ": " + why);
    case SQLITE_NOTADB:
    case SQLITE_CORRUPT:
      throw DatabaseError(
          file + " is damaged. Put a backup in its place; without the file all accounts begin anew. (" + why +
          ")");
    default:
      throw DatabaseError(why);
  }
}

}  // namespace velmora::server
