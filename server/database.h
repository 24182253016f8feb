#pragma once
#include <sqlite3.h>

#include <map>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "core/json.h"

namespace velmora::server {

struct DatabaseError : std::runtime_error {
  using std::runtime_error::runtime_error;
};
// For now nothing can be written, whatever it is: another program holds the file, or the disk is full.
struct DatabaseClosed : DatabaseError {
  using DatabaseError::DatabaseError;
};

// SQLite behind prepared statements: each question mark takes one value, and no value ever becomes part of a
// statement.
class Database {
 public:
  explicit Database(const std::string& path);  // ":memory:" keeps nothing
  ~Database();
  Database(const Database&) = delete;
  Database& operator=(const Database&) = delete;

  // Each row is an object with the columns' names.
  std::vector<Json> rows(std::string_view statement, const std::vector<Json>& values = {});
  Json row(std::string_view statement, const std::vector<Json>& values = {});  // the first, or an empty value
  int run(std::string_view statement, const std::vector<Json>& values = {});   // how many rows it changed
  int64_t lastId() const;
  int changesSoFar() const { return sqlite3_total_changes(handle_); }
  void rollBack();  // unless an error has done so

 private:
  sqlite3_stmt* prepare(std::string_view statement, const std::vector<Json>& values);
  [[noreturn]] void fail(std::string_view what) const;

  sqlite3* handle_ = nullptr;
  std::map<std::string, sqlite3_stmt*, std::less<>> statements_;
};

}  // namespace velmora::server
