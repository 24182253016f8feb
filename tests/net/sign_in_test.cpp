/*
 * Checks how sign-in tokens and the user name are kept between starts, and how they are protected
 * on disk. Tokens live in two places: in memory, set by SetJwtToken, and in storage, written by
 * SaveJwtToken and read back by LoadJwtToken. The fixture imitates the old local database with two
 * maps, from which LoadJwtToken can still take over tokens.
 */
#include <sys/stat.h>

#include "net/token_store.h"
#include "platform/protected_storage.h"
#include "signed_in_player.h"

using namespace velmora;

namespace {

struct SignIn : SignedInPlayer {
  // In last, rows 1 to 4 hold pieces of the tokens and row 5 the user name, so deleting the token
  // rows must leave row 5 alone.
  std::map<int, std::string> last, clanMembers;  // rows of the local database
  SignIn() {
    auto read = [](const auto& rows, int id) {
      auto row = rows.find(id);
      return row == rows.end() ? std::nullopt : std::optional(row->second);
    };
    gameLink.lastRow = [=, this](int id) { return read(last, id); };
    gameLink.clanMembersRow = [=, this](int id) { return read(clanMembers, id); };
    gameLink.saveUserName = [this](const std::string& name) { last[5] = name; };
    gameLink.deleteTokenRows = [this] {
      for (int id : {1, 2, 3, 4}) last.erase(id);
      clanMembers.clear();
    };
  }
};

}  // namespace

TEST_F(SignIn, TokensLastUntilTheNextStart) {
  EXPECT_FALSE(Network::LoadJwtToken());
  EXPECT_EQ(Network::LoadUserName(), "");
  // A pair without an access token does not count as signed in.
  Network::SaveJwtToken("refresh", "");
  EXPECT_FALSE(Network::LoadJwtToken());
  Network::SaveJwtToken("refresh", "access");
  // Saving does not touch the tokens in memory; those change on loading.
  EXPECT_EQ(Network::accessToken(), "");
  Network::SetJwtToken("another", "player's");
  ASSERT_TRUE(Network::LoadJwtToken());
  EXPECT_EQ(Network::refreshToken(), "refresh");
  EXPECT_EQ(Network::accessToken(), "access");
  Network::SaveUserName("رامي");
  EXPECT_EQ(Network::LoadUserName(), "رامي");
}

TEST_F(SignIn, TokensOfEarlierVersionsAreMovedToSafety) {
  std::string refresh(50, 'r'), access(250, 'a');
  // The marks sit where a new piece begins, so pieces joined in the wrong order would show. The
  // refresh token is split into 20, 20 and 10 characters, the access token into 100, 100 and 50,
  // with the last piece of each in clanMembers.
  refresh[20] = refresh[40] = access[100] = access[200] = '|';
  last = {{1, refresh.substr(0, 20)},
          {2, refresh.substr(20, 20)},
          {3, access.substr(0, 100)},
          {4, access.substr(100, 100)},
          {5, "name"}};
  clanMembers = {{1, refresh.substr(40)}, {2, access.substr(200)}};

  // With one piece gone, loading must fail and leave the other rows in place. Otherwise putting
  // the row back would not make the next load succeed.
  auto first = last.extract(1);
  Network::SetJwtToken("held", "held");
  EXPECT_FALSE(Network::LoadJwtToken());
  last.insert(std::move(first));
  ASSERT_TRUE(Network::LoadJwtToken());
  EXPECT_EQ(Network::refreshToken(), refresh);
  EXPECT_EQ(Network::accessToken(), access);
  EXPECT_EQ(last.size(), 1u);
  // The old rows are deleted by now, so this load can only succeed from the new storage.
  Network::SetJwtToken("", "");
  ASSERT_TRUE(Network::LoadJwtToken());
  EXPECT_EQ(Network::accessToken(), access);
}

TEST_F(SignIn, NobodyReadsTheTokensOffTheDisk) {
  ProtectedStorage::write("token", "very secret");
  int files = 0;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(home.path())) {
    if (!entry.is_regular_file() || entry.path().filename().string().find("protected") == std::string::npos)
      continue;
    ++files;
    struct stat info;
    ASSERT_EQ(stat(entry.path().c_str(), &info), 0);
    // The mask drops the file type and leaves the permissions: read and write for the owner alone.
    EXPECT_EQ(info.st_mode & 0777, 0600u) << entry.path();
    EXPECT_EQ(Files::read(entry.path())->find("secret"), std::string::npos);
  }
  // Without this count the test would also pass if the loop had found no files.
  EXPECT_EQ(files, 2);

  // A damaged file must read as empty instead of failing, and the next write must make it usable
  // again.
  Files::write(Files::dataFolder() + "/protected", "damaged");
  EXPECT_EQ(ProtectedStorage::read("token"), "");
  ProtectedStorage::write("token", "new");
  EXPECT_EQ(ProtectedStorage::read("token"), "new");
}
