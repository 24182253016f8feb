/*
 * Stores JSON objects as text in a table named Game, which the constructor makes if needed.
 * Writers dump the object, and both readers parse it through object().
 */
#include "storage/game_table.h"

namespace velmora {

namespace {

// Valid JSON isn't enough: a text such as [1] throws as well. In GetAllData() one such row ends
// the whole call, with no partial list.
Json object(const Statement& row) {
  auto data = Json::parse(row.text(0));
  if (!data || !data->isObject()) throw JsonError("a stored game is no object");
  return *std::move(data);
}

}  // namespace

GameTable::GameTable(const std::string& dbName) : database_(dbName.empty() ? "GameDB" : dbName) {
  database_.GetDbCommand("CREATE TABLE IF NOT EXISTS Game ( Id INTEGER PRIMARY KEY, Data TEXT )").run();
}

void GameTable::AddData(int id, const Json& data) {
  database_.GetDbCommand("INSERT OR REPLACE INTO Game VALUES (?, ?)", id, data.dump()).run();
}

void GameTable::UpdateRow(int id, const Json& data) {
  // The values follow the question marks, so the text comes before the id, the other way round
  // than in AddData().
  database_.GetDbCommand("UPDATE Game SET Data = ? WHERE Id = ?", data.dump(), id).run();
}

std::optional<Json> GameTable::GetDataById(int id) const {
  auto row = database_.GetDbCommand("SELECT Data FROM Game WHERE Id = ?", id);
  if (!row.next()) return {};
  return object(row);
}

std::vector<Json> GameTable::GetAllData() const {
  std::vector<Json> all;
  auto row = database_.GetDbCommand("SELECT Data FROM Game ORDER BY Id");
  while (row.next()) all.push_back(object(row));
  return all;
}

void GameTable::DeleteDataById(int id) { database_.GetDbCommand("DELETE FROM Game WHERE Id = ?", id).run(); }

}  // namespace velmora
