#include "storage/sign_in_store.h"

namespace velmora {

LastTable::LastTable() {
  database_
      .GetDbCommand(
          "CREATE TABLE IF NOT EXISTS last ( id INTEGER PRIMARY KEY, type VARCHAR(20), lastGame TEXT )")
      .run();
}

std::optional<LastTableRow> LastTable::GetDataById(int id) const {
  auto row = database_.GetDbCommand("SELECT id, type, lastGame FROM last WHERE id = ?", id);
  if (!row.next()) return {};
  return LastTableRow{row.shortNumber(0), row.text(1), row.text(2)};
}

void LastTable::SaveData(int id, std::string_view type, std::string_view lastGame) {
  database_.GetDbCommand("INSERT OR REPLACE INTO last VALUES (?, ?, ?)", id, type, lastGame).run();
}

void LastTable::DeleteDataById(int id) { database_.GetDbCommand("DELETE FROM last WHERE id = ?", id).run(); }

ClanMembersTable::ClanMembersTable() {
  database_
      .GetDbCommand(
          "CREATE TABLE IF NOT EXISTS clanMembers ( id INTEGER PRIMARY KEY, coin INTEGER, paramPas TEXT )")
      .run();
}

std::optional<ClanMembersRow> ClanMembersTable::GetDataById(int id) const {
  auto row = database_.GetDbCommand("SELECT id, coin, paramPas FROM clanMembers WHERE id = ?", id);
  if (!row.next()) return {};
  return ClanMembersRow{row.number(0), row.shortNumber(1), row.text(2)};
}

void ClanMembersTable::DeleteDataById(int id) {
  database_.GetDbCommand("DELETE FROM clanMembers WHERE id = ?", id).run();
}

}  // namespace velmora
