// What the start costs, from the process to the main screen of a signed-in player, in the real window.
#include <sys/wait.h>
#include <unistd.h>

#include <cstdlib>
#include <string_view>

#include "app/start.h"
#include "engine/game_loop.h"
#include "engine/player.h"
#include "engine/stage.h"
#include "measure.h"
#include "support/local_server.h"
#include "ui/scene_navigator.h"

using namespace velmora;

namespace {

bool atMainScreen() { return Stage::get().sceneName() == SceneNavigator::MainSceneName; }

// Ends the game when the main screen has been drawn.
struct Watch : Component {
  int frames = 0;
  void update() override {
    if (atMainScreen() && ++frames == 3) GameLoop::quit();
  }
};

void signUp() {
  Player player(0.1f);
  startGame();
  player.see("Play_As_Guest");
  player.settle();
  player.tap("Play_As_Guest");
  player.stepUntil(atMainScreen, "the main screen");
  player.settle();  // a new guest is greeted only now
}

void measure() {
  GameLoop loop(std::make_unique<Window>("bench"));
  startGame();
  Stage::get().single<Watch>("Watch");
  loop.run();
  bench::print("start.cpu", bench::cpuSeconds(), "s");
}

bool runAnew(const char* program, const char* what) {
  if (fork() == 0) {
    execl(program, program, what, nullptr);
    _exit(127);
  }
  int status = 0;
  wait(&status);
  return status == 0;
}

}  // namespace

int main(int count, char** words) {
  if (count > 1) {
    words[1] == std::string_view("sign-up") ? signUp() : measure();
    std::fflush(stdout);
    _exit(0);
  }
  LocalServer server;
  TemporaryFolder home;
  setenv("VELMORA_HOME", home.path().c_str(), 1);
  setenv("VELMORA_SETTINGS", server.settings().c_str(), 1);
  return runAnew("/proc/self/exe", "sign-up") && runAnew("/proc/self/exe", "measure") ? 0 : 1;
}
