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
    server.emplace(std::vector<std::string>{"velmora-server", "--test", "--port", "0", "--broker-port", "0",
                                            "--data", folder.path()},
                   folder / "log");
    server->command(Json::object({{"do", "set"}, {"news", false}, {"opponent_delay", 0}}));
  }
  void stop() { server.reset(); }
};

}  // namespace

TEST_F(OwnServer, WhoIsNotInTheBackupBeginsAnew) {
  stop();
  const std::string accounts = folder / "server", backup = folder / "backup";
  std::filesystem::copy(accounts, backup, std::filesystem::copy_options::recursive);
  start();
  signUp();
  const int64_t id = me().id;
  auto sameAccount = std::make_unique<PlayerClient>(settings);
  sameAccount->accessToken = Network::accessToken();
  sameAccount->load();
  const std::string chatToken = sameAccount->chatToken;
  sameAccount.reset();
  close();
  stop();
  std::filesystem::remove_all(accounts);
  std::filesystem::rename(backup, accounts);
  start();

  PlayerClient former(settings), stranger(settings);  // the former is connected before anybody has its id
  former.id = id;
  former.chatToken = chatToken;
  former.connect();
  stranger.signUp();
  EXPECT_EQ(stranger.id, id) << "else this shows nothing";
  stranger.load();
  server->command(Json::object({{"do", "send"}, {"player", id}, {"type", 101}, {"data", Json::object()}}));
  stranger.event(101);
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

TEST_F(OwnServer, LetsPeopleInAfterItsFolderWasDeleted) {
  stop();
  std::filesystem::remove_all(folder / "server");
  start();
  EXPECT_GT(SecondPhone(settings).id, 0);
}
