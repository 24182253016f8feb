/*
 * Brings an SQLite database to the present tables in two ways: new columns are found by
 * comparison, moved values are listed by hand. addTables runs the same statements on the real
 * database and on an empty one in memory, then adds the columns that only the latter has. takeOver
 * copies values out of outdated columns and drops these. Its moves write into tables such as due
 * and scores, which have to be there already.
 */
#include "server/former_versions.h"

namespace velmora::server {

namespace {

// While the column is there, its values are still to be moved. The last statement drops it.
struct Move {
  const char *table, *column;
  std::vector<const char*> statements;
};

// SQLite refuses to drop a column that an index uses, so the index goes first. Zero and NULL
// values are not copied. A player 7 of edition 1 with 30 points in week 12 becomes the row
// 'points/fa', 1, 12, 7, 30.
const Move kMoves[] = {
    {"games",
     "due_at",
     {"INSERT INTO due SELECT 0, id, due_at FROM games WHERE due_at", "DROP INDEX IF EXISTS games_due_at",
      "ALTER TABLE games DROP COLUMN due_at"}},
    {"players",
     "weekly_score",
     {"INSERT INTO scores SELECT 'points/' || CASE edition WHEN 0 THEN 'ar' WHEN 1 THEN 'fa' ELSE 'en' END, "
      "1, week, "
      "id, weekly_score FROM players WHERE weekly_score",
      "DROP INDEX IF EXISTS players_week", "ALTER TABLE players DROP COLUMN week",
      "ALTER TABLE players DROP COLUMN weekly_score"}}};

bool has(Database& database, const Json& table, const Json& column) {
  return !database.row("SELECT 1 FROM pragma_table_info(?) WHERE name = ?", {table, column}).isNull();
}

}  // namespace

void addTables(Database& database, std::span<const char* const> statements) {
  constexpr const char* kColumns =
      "SELECT tables.name AS owner, columns.name, ifnull(dflt_value, 'NULL') AS value "
      "FROM sqlite_schema AS tables, pragma_table_info(tables.name) AS columns WHERE tables.type = 'table'";
  Database fresh(":memory:");
  for (const char* statement : statements) {
    database.run(statement);
    fresh.run(statement);
  }
  // dflt_value is SQL text with its quotes, so it can be pasted into the statement as it is.
  for (const auto& column : fresh.rows(kColumns))
    if (!has(database, column["owner"], column["name"]))
      database.run("ALTER TABLE " + column["owner"].toText() + " ADD COLUMN " + column["name"].toText() +
                   " DEFAULT " + column["value"].toText());
}

void takeOver(Database& database) {
  for (const auto& move : kMoves) {
    if (!has(database, move.table, move.column)) continue;
    // Copy and drop take effect together: a process that ends between them leaves the column, and
    // the next start moves everything anew.
    database.run("BEGIN");
    for (const char* statement : move.statements) database.run(statement);
    database.run("COMMIT");
  }
  // Keyboards add it to some emoji. Nobody sees it, so names are kept and looked for without it.
  database.run("UPDATE players SET name = replace(name, char(0xFE0F), '') WHERE instr(name, char(0xFE0F))");
}

}  // namespace velmora::server
