#include "app/tour.h"

#include <cstdio>

#include "app/start.h"
#include "engine/player.h"
#include "engine/stage.h"
#include "ui/scene_navigator.h"

namespace velmora {

bool takeTour(const std::filesystem::path& folder) {
  Player player(0.5f);
  int number = 0;
  auto picture = [&](const char* name) {
    const auto file = folder / (std::to_string(++number) + "_" + name + ".png");
    player.picture(file);
    std::printf("%s\n", file.c_str());
  };
  startGame();
  player.step(2);
  picture("loading");
  player.see("Play_As_Guest");
  player.settle();
  picture("registration");
  player.tap("Play_As_Guest");
  player.stepUntil([] { return Stage::get().sceneName() == SceneNavigator::MainSceneName; }, "the main screen");
  player.settle();
  picture("main_screen");
  return player.errors().empty();
}

}  // namespace velmora
