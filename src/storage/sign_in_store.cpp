/*
 * Implements one table class for two kinds of row. Table<Row> describes each kind: its file, table
 * name, text column, column list and the conversion in both directions. The members of SignInTable
 * build their statements from that description, and the lookups share find(). The instantiations
 * at the end give other files the two usable kinds.
 */
#include "storage/sign_in_store.h"

#include <tuple>

namespace velmora {

using namespace std::string_literals;

namespace {

// Left without a body, so a row type that has no description fails to compile.
template <class Row>
struct Table;

template <>
struct Table<LastTableRow> {
  static constexpr auto file = "expiredGames", name = "last", text = "lastGame";
  // The order here must match read() and values(), since SELECT * and the plain VALUES list go by
  // position.
  static constexpr auto columns = "id INTEGER PRIMARY KEY, type VARCHAR(20), lastGame TEXT";
  static LastTableRow read(const Statement& row) { return {row.shortNumber(0), row.text(1), row.text(2)}; }
  // A tuple of references into the row, to be used while the row lives.
  static auto values(const LastTableRow& row) { return std::tie(row.id, row.type, row.lastGame); }
};

template <>
struct Table<ClanMembersRow> {
  static constexpr auto file = "messages", name = "clanMembers", text = "paramPas";
  static constexpr auto columns = "id INTEGER PRIMARY KEY, coin INTEGER, paramPas TEXT";
  static ClanMembersRow read(const Statement& row) {
    return {row.number(0), row.shortNumber(1), row.text(2)};
  }
  static auto values(const ClanMembersRow& row) { return std::tie(row.id, row.coin, row.paramPas); }
};

// The condition is either empty or holds one question mark for each key. With withId and 5, the
// last-game table is asked "SELECT * FROM last WHERE id = ? ORDER BY id".
template <class Row, class... Key>
std::vector<Row> find(const SQLiteHelper& database, const std::string& which, const Key&... key) {
  std::vector<Row> rows;
  auto row = database.GetDbCommand("SELECT * FROM "s + Table<Row>::name + which + " ORDER BY id", key...);
  while (row.next()) rows.push_back(Table<Row>::read(row));
  return rows;
}

// As find() sorts by id, this is the match with the smallest id.
template <class Row>
std::optional<Row> first(const std::vector<Row>& rows) {
  return rows.empty() ? std::nullopt : std::optional(rows.front());
}

// The leading space separates the condition from the table name put before it.
const std::string withId = " WHERE id = ?";
template <class Row>
const std::string withText = " WHERE "s + Table<Row>::text + " = ?";

}  // namespace

template <class Row>
SignInTable<Row>::SignInTable() : database_(Table<Row>::file) {
  database_
      .GetDbCommand("CREATE TABLE IF NOT EXISTS "s + Table<Row>::name + " ( " + Table<Row>::columns + " )")
      .run();
}

template <class Row>
std::optional<Row> SignInTable<Row>::GetDataById(int id) const {
  return first(find<Row>(database_, withId, id));
}

template <class Row>
std::optional<Row> SignInTable<Row>::GetDataByString(std::string_view text) const {
  return first(find<Row>(database_, withText<Row>, text));
}

template <class Row>
std::vector<Row> SignInTable<Row>::GetAllData() const {
  return find<Row>(database_, "");
}

template <class Row>
void SignInTable<Row>::SaveData(const Row& row) {
  // std::apply spreads the tuple over the three question marks, so a row type with another number
  // of columns needs another statement.
  const auto save = [this](const auto&... values) {
    database_.GetDbCommand("INSERT OR REPLACE INTO "s + Table<Row>::name + " VALUES (?, ?, ?)", values...)
        .run();
  };
  std::apply(save, Table<Row>::values(row));
}

template <class Row>
void SignInTable<Row>::DeleteDataById(int id) {
  database_.GetDbCommand("DELETE FROM "s + Table<Row>::name + withId, id).run();
}

template <class Row>
void SignInTable<Row>::DeleteDataByString(std::string_view text) {
  database_.GetDbCommand("DELETE FROM "s + Table<Row>::name + withText<Row>, text).run();
}

// The member bodies are in this file alone, so a further row type needs its own line here to link.
template class SignInTable<LastTableRow>;
template class SignInTable<ClanMembersRow>;

}  // namespace velmora
