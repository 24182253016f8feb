/*
 * Runs the real server program with its accounts on disk and replaces or deletes them while phones
 * still hold tokens and ids from before. Between the steps the server is stopped, its folder is
 * changed and it is started again on the same data. The tests check who gets in afterwards, under
 * which account, and that messages don't reach a former owner of an id.
 */
#include <optional>

#include "support/line_program.h"
#include "support/phone.h"
#include "support/player_client.h"
#include "support/second_phone.h"

using namespace velmora;

namespace {

// A server that keeps its accounts, in a folder that somebody tidies up.
struct OwnServer : testing::Test, Phone {
  TemporaryFolder home, folder;
  const std::string accounts = folder / "server", backup = folder / "backup";
  std::optional<LineProgram> server;

  OwnServer() {
    Files::setHome(home.path());
    settings = folder / "settings.json";
    start();
  }
  ~OwnServer() override {
    close();
    EXPECT_EQ(player.errors(), std::vector<std::string>());
    Files::setHome("");
  }
  void start() {
    // Port 0 lets the system choose free ports, so runs don't get in each other's way.
    server.emplace(std::vector<std::string>{"velmora-server", "--test", "--port", "0", "--broker-port", "0",
                                            "--data", folder.path()},
                   folder / "log");
    server->command(Json::object({{"do", "set"}, {"news", false}, {"opponent_delay", 0}}));
  }
  void stop() { server.reset(); }
  void backUp() {
    // Nothing writes to the accounts while they are copied.
    stop();
    std::filesystem::copy(accounts, backup, std::filesystem::copy_options::recursive);
    start();
  }
  void restore() {
    stop();
    std::filesystem::remove_all(accounts);
    // The old folder has to be gone before this, and the backup is used up by it: a second restore
    // needs a new backUp.
    std::filesystem::rename(backup, accounts);
    start();
  }
};

}  // namespace

TEST_F(OwnServer, WhoIsNotInTheBackupBeginsAnew) {
  backUp();
  signUp();
  const int64_t id = me().id;
  // Borrows the phone's access token to learn its chat token, which the former owner uses below.
  auto sameAccount = std::make_unique<PlayerClient>(settings);
  sameAccount->accessToken = Network::accessToken();
  sameAccount->load();
  const std::string chatToken = sameAccount->chatToken;
  sameAccount.reset();
  close();
  restore();

  PlayerClient former(settings), stranger(settings);  // the former is connected before anybody has its id
  former.id = id;
  former.chatToken = chatToken;
  former.connect();
  stranger.signUp();
  // The restored server doesn't know of the first account and gives out its id again. Two clients
  // now claim the same id, each with a chat token of its own.
  EXPECT_EQ(stranger.id, id) << "else this shows nothing";
  stranger.load();
  server->command(Json::object({{"do", "send"}, {"player", id}, {"type", 101}, {"data", Json::object()}}));
  stranger.event(101);
  // The stranger has already received the message, so a tenth of a second is enough to see whether
  // it went to both.
  EXPECT_FALSE(former.hears(101, 0.1));

  open();
  player.see("سجل الدخول مرة أخرى.");
  player.settle();
  press("OK");
  player.see("Play_As_Guest");
  player.settle();
  player.tap("Play_As_Guest");
  seeMainScreen();
  EXPECT_NE(me().id, stranger.id);
}

// Who has chosen a password since has lost it, and has no other way in.
TEST_F(OwnServer, WhoWasAGuestInTheBackupGoesOnAsOne) {
  PlayerClient guest(settings);
  guest.signUp();
  guest.data("/player/block", {{"player_id", "1"}});  // so that the broker knows of the player
  backUp();
  PlayerClient named(settings);
  named.signIn(guest);
  named.data("/player/profile/edit",
             {{"username", "Noura"}, {"new_password", "secret7"}, {"confirm_new_password", "secret7"}});
  // These tokens were issued after the backup and after the password, so the restored server has
  // no record of that change. They must still open the account, as a guest's.
  const auto renewed = named.post("/player/token/refresh", {{"refresh_token", named.refreshToken}});
  restore();
  PlayerClient again(settings);
  again.accessToken = renewed["access_token"].toText();
  again.refreshToken = renewed["refresh_token"].toText();
  EXPECT_TRUE(again.load()["player"]["guest"].toBool());
  server->command(
      Json::object({{"do", "send"}, {"player", guest.id}, {"type", 101}, {"data", Json::object()}}));
  again.event(101);
  again.renew();
  again.load();
}

TEST_F(OwnServer, LetsPeopleInAfterItsFolderWasDeleted) {
  stop();
  std::filesystem::remove_all(accounts);
  start();
  EXPECT_GT(SecondPhone(settings).id, 0);
}
