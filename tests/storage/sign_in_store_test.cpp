#include "storage/sign_in_store.h"

#include "storage_fixture.h"

using namespace velmora;

using SignInStore = StorageTest;

TEST_F(SignInStore, KeepsTheUserNameAndReadsWhatEarlierVersionsLeft) {
  EXPECT_FALSE(LastTable().GetDataById(LastTable::userNameRow));
  EXPECT_FALSE(ClanMembersTable().GetDataById(1));
  LastTable().SaveData(LastTable::userNameRow, "username", "guest 17");
  LastTable().SaveData(LastTable::userNameRow, "username", "لاعب");
  EXPECT_EQ(LastTable().GetDataById(LastTable::userNameRow)->lastGame, "لاعب");

  SQLiteHelper("messages")
      .GetDbCommand("INSERT INTO clanMembers VALUES (2, 5700, ?)", "end of a token")
      .run();
  EXPECT_EQ(ClanMembersTable().GetDataById(2)->paramPas, "end of a token");
}
