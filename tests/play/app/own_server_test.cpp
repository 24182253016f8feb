#include <optional>

#include "support/line_program.h"
#include "support/phone.h"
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

TEST_F(OwnServer, LetsPeopleInAfterItsFolderWasDeleted) {
  stop();
  std::filesystem::remove_all(folder / "server");
  start();
  EXPECT_GT(SecondPhone(settings).id, 0);
}
