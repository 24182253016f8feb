/*
 * Checks two small tables whose rows are found and deleted by number or by text. Saving under a
 * taken number replaces the row, so the last value counts.
 */
#include "storage/sign_in_store.h"

#include "storage_fixture.h"

using namespace velmora;

namespace {

struct SignInStore : StorageTest {
  // What a table holds: "1:first 5:last".
  template <class Table, class Text>
  static std::string all(const Table& table, Text text) {
    std::string found;
    // The pointer to member lets one function read lastGame from one row type and paramPas from
    // another. The last entry ends with a space too.
    for (const auto& row : table.GetAllData()) found += std::to_string(row.id) + ":" + row.*text + " ";
    return found;
  }
};

}  // namespace

TEST_F(SignInStore, KeepsTheUserName) {
  EXPECT_FALSE(LastTable().GetDataById(LastTableRow::userName));
  LastTable().SaveData({LastTableRow::userName, "username", "guest 17"});
  LastTable().SaveData({LastTableRow::userName, "username", "لاعب"});
  EXPECT_EQ(LastTable().GetDataById(LastTableRow::userName)->lastGame, "لاعب");
}

TEST_F(SignInStore, FindsListsAndDeletesWhatEarlierVersionsLeft) {
  LastTable last;
  // Ids 1 and 2 share a text, while 3 and 4 have their own. They are saved out of order to show
  // that the listing sorts by id.
  for (int id : {4, 2, 1, 3}) last.SaveData({id, "accFt", id < 3 ? "same" : "piece " + std::to_string(id)});
  EXPECT_EQ(all(last, &LastTableRow::lastGame), "1:same 2:same 3:piece 3 4:piece 4 ");
  EXPECT_EQ(last.GetDataByString("same")->id, 1);
  EXPECT_FALSE(last.GetDataByString("' OR 1 = 1 --"));
  // Removes both rows that hold this text, not just the first.
  last.DeleteDataByString("same");
  last.DeleteDataById(4);
  EXPECT_EQ(all(last, &LastTableRow::lastGame), "3:piece 3 ");

  ClanMembersTable members;
  members.SaveData({2, 5700, "end of a token"});
  EXPECT_EQ(members.GetDataById(2)->coin, 5700);
  EXPECT_EQ(members.GetDataByString("end of a token")->id, 2);
  members.DeleteDataByString("end of a token");
  EXPECT_EQ(all(members, &ClanMembersRow::paramPas), "");
}
