/*
 * Checks that JSON objects are kept under numbers: adding under a taken number replaces the
 * object, and updating a missing number adds nothing.
 */
#include "storage/game_table.h"

#include "storage_fixture.h"

using namespace velmora;

using GameTables = StorageTest;

TEST_F(GameTables, KeepObjectsUnderNumbers) {
  GameTable table, elsewhere("Other");
  const Json first = Json::object({{"opponent", "سارة"}}), second = Json::object({{"state", 3}});
  table.AddData(9, first);
  table.AddData(9, second);
  table.AddData(2, first);
  table.UpdateRow(5, first);
  // Row 2 comes before row 9, and no row 5 has appeared.
  EXPECT_EQ(table.GetAllData(), (std::vector{first, second}));
  table.UpdateRow(9, first);
  EXPECT_EQ(table.GetDataById(9), first);
  table.DeleteDataById(9);
  EXPECT_FALSE(table.GetDataById(9));
  EXPECT_TRUE(elsewhere.GetAllData().empty());

  // An array is valid JSON but not an object, so listing must throw.
  SQLiteHelper("GameDB").GetDbCommand("INSERT INTO Game VALUES (3, '[1]')").run();
  EXPECT_THROW(table.GetAllData(), JsonError);
}
