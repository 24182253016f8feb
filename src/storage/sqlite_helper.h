#pragma once
#include <cstdint>
#include <stdexcept>
#include <string>
#include <string_view>

struct sqlite3;
struct sqlite3_stmt;

namespace velmora {

struct DatabaseError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// A value that is no text, such as something encrypted.
struct Bytes {
  std::string_view view;
};

// One statement with its values. Every value takes the place of a question mark and never becomes part of the
// statement's text.
class Statement {
 public:
  Statement(sqlite3* connection, std::string_view sql);
  Statement(Statement&& other) noexcept;
  ~Statement();

  Statement& bind(int64_t value);
  Statement& bind(int value) { return bind(static_cast<int64_t>(value)); }
  Statement& bind(bool value) { return bind(static_cast<int64_t>(value)); }
  Statement& bind(std::string_view text);
  Statement& bind(const char* text) { return bind(std::string_view(text)); }
  Statement& bind(Bytes bytes);

  bool next();  // to the next row; false after the last one
  void run();   // to the end
  int64_t number(int column) const;
  int shortNumber(int column) const { return static_cast<int>(number(column)); }
  std::string text(int column) const;  // bytes too

 private:
  void check(int result) const;

  sqlite3* connection_;
  sqlite3_stmt* statement_ = nullptr;
  int bound_ = 0;
};

// A connection to one of the small databases in the data folder. What fails there is thrown as DatabaseError.
class SQLiteHelper {
 public:
  // Opens "name.db" and makes it when there is none. A damaged one is set aside and begun anew.
  explicit SQLiteHelper(const std::string& name);
  ~SQLiteHelper() { CloseDb(); }
  SQLiteHelper(const SQLiteHelper&) = delete;
  SQLiteHelper& operator=(const SQLiteHelper&) = delete;

  template <class... Values>
  Statement GetDbCommand(std::string_view sql, const Values&... values) const {
    if (!connection_) throw DatabaseError("the database is closed");
    Statement statement(connection_, sql);
    (statement.bind(values), ...);
    return statement;
  }
  void CloseDb();

 private:
  void open(const std::string& path);

  sqlite3* connection_ = nullptr;
};

}  // namespace velmora
