/*
 * Puts one scene or template on the stage, then either runs it in a window or lets a Player step
 * it and take its picture.
 */
#include "engine/preview.h"

#include <cstdio>
#include <filesystem>

#include "engine/game_loop.h"
#include "engine/image.h"
#include "engine/player.h"
#include "engine/scene_file.h"
#include "engine/stage.h"

namespace velmora {

int preview(const std::string& file, const std::string& png) {
  try {
    Node& root = Stage::get().root();  // texts are found from here on
    const std::filesystem::path path(file);
    // Only the direct folder decides: "scenes/menu.xml" is a scene, anything else a template. The
    // loaders get just the stem, "menu".
    const bool scene = path.parent_path().filename() == "scenes";
    auto tree = scene ? SceneFile::scene(path.stem()) : SceneFile::make(path.stem());
    if (!scene) {  // templates are parts of a screen: show them on its ground
      Node& ground = root.add("Ground");
      ground.setAnchors({0, 0}, {1, 1});
      ground.setSizeDelta({0, 0});
      ground.add<Image>().setPicture("ui/background");
    }
    root.add(std::move(tree)).setActive(true);
    if (png.empty()) {
      GameLoop(std::make_unique<Window>("Velmora: " + path.stem().string())).run();
      return 0;
    }
    Player player(1);
    // The picture shows the state after half a second of game time.
    player.step(0.5);
    player.picture(png);
    // Errors logged on the way make the run fail although the picture has been written.
    return player.errors().empty() ? 0 : 1;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
}

}  // namespace velmora
