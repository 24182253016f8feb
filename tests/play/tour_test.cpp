/*
 * Runs the built program as a separate process in a temporary home, and checks its exit status and
 * one picture of its tour.
 */
#include <gtest/gtest.h>

#include <cstdlib>

#include "support/local_server.h"
#include "variable.h"

namespace velmora {
namespace {

TEST(Tour, PlaysAMatchWhereThereIsNoDisplay) {
  const Variable display("DISPLAY");
  LocalServer server;
  server.news(true);  // whatever the day brings
  TemporaryFolder home;
  std::filesystem::create_directory(home / "data");
  // These settings must be there before the program starts, since they lead it to the local
  // server.
  std::filesystem::copy(server.settings(), home / "data/settings.json");
  const std::string folder = home.path(), tour = "SDL_AUDIODRIVER=dummy " BUILD_DIR "/velmora --tour ";
  EXPECT_EQ(std::system(("VELMORA_HOME=" + folder + " " + tour + folder + " >/dev/null").c_str()), 0);
  EXPECT_TRUE(std::filesystem::exists(home / "10_games.png"));
}

}  // namespace
}  // namespace velmora
