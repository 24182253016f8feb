#pragma once
#include <gtest/gtest.h>

#include "config/app_constants.h"
#include "core/files.h"
#include "core/settings.h"
#include "engine/player.h"
#include "engine/stage.h"
#include "engine/tween.h"
#include "platform/links.h"
#include "temporary_folder.h"

namespace velmora {

// A fresh installation, signed in to nothing, with an empty scene and a player in front of it.
struct GameParts : testing::Test {
  TemporaryFolder folder;
  Stage& stage = Stage::get();
  Player player{0.5f};

  GameParts() {
    Files::setHome(folder.path());
    Json values = Settings::fresh();
    for (auto name : {"server.mena", "server.europe", "server.iran"}) values.set(name, "https://localhost:1");
    for (auto name : {"mqtt.international", "mqtt.regional"}) values.set(name, "localhost");
    Settings::use(values);
    Links::showInGame = [](auto&) { return false; };
    AppConstants::Initialize();
  }
  ~GameParts() override {
    Tweens::killAll();
    stage.destroyEverything();
    player.step();
    Files::setHome("");
  }
};

}  // namespace velmora
