#pragma once
#include <optional>
#include <string>

#include "storage/sqlite_helper.h"

namespace velmora {

// Two tables in which earlier versions of the game kept the sign-in tokens, in pieces and under names that
// don't tell. The pieces are only read any more, and then removed. One row is still in use: the user name.

struct LastTableRow {
  int id = 0;
  std::string type, lastGame;
};

class LastTable {
 public:
  static constexpr int userNameRow = 5;

  LastTable();
  std::optional<LastTableRow> GetDataById(int id) const;
  // In place of the row that is there.
  void SaveData(int id, std::string_view type, std::string_view lastGame);
  void DeleteDataById(int id);

 private:
  SQLiteHelper database_{"expiredGames"};
};

struct ClanMembersRow {
  int64_t id = 0;
  int coin = 0;
  std::string paramPas;
};

class ClanMembersTable {
 public:
  ClanMembersTable();
  std::optional<ClanMembersRow> GetDataById(int id) const;
  void DeleteDataById(int id);

 private:
  SQLiteHelper database_{"messages"};
};

}  // namespace velmora
