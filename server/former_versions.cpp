#include "server/former_versions.h"

namespace velmora::server {

namespace {

// While the column is there, its values are still to be moved. The last statement drops it.
struct Move {
  const char *table, *column;
  std::vector<const char*> statements;
};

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

}  // namespace

void takeOver(Database& database) {
  constexpr const char* kColumn = "SELECT 1 FROM pragma_table_info(?) WHERE name = ?";
  for (const auto& move : kMoves) {
    if (database.row(kColumn, {move.table, move.column}).isNull()) continue;
    database.run("BEGIN");
    for (const char* statement : move.statements) database.run(statement);
    database.run("COMMIT");
  }
}

}  // namespace velmora::server
