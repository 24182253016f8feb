#pragma once
#include <optional>
#include <string>
#include <vector>

#include "storage/sqlite_helper.h"

namespace velmora {

// Two tables in which earlier versions of the game kept the sign-in tokens, in pieces and under names that
// don't tell. The pieces are only read any more, and then removed. One row is still in use: the user name.

struct LastTableRow {
  static constexpr int userName = 5;

  int id = 0;
  std::string type, lastGame;
};

struct ClanMembersRow {
  int64_t id = 0;
  int coin = 0;
  std::string paramPas;
};

// The last column of a row is its text.
template <class Row>
class SignInTable {
 public:
  SignInTable();
  std::optional<Row> GetDataById(int id) const;
  std::optional<Row> GetDataByString(std::string_view text) const;  // the first one with that text
  std::vector<Row> GetAllData() const;                              // by id
  void SaveData(const Row& row);                                    // in place of the one that is there
  void DeleteDataById(int id);
  void DeleteDataByString(std::string_view text);

 private:
  SQLiteHelper database_;
};
using LastTable = SignInTable<LastTableRow>;
using ClanMembersTable = SignInTable<ClanMembersRow>;

}  // namespace velmora
