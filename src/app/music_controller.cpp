#include "engine/component.h"
#include "engine/preferences.h"
#include "engine/stage.h"
#include "ui/sound_manager.h"

namespace velmora {

namespace {

// Plays the menu's music from the first scene on, unless this device or the player wants none.
struct musicController : Component {
  void started() override {
    constexpr auto kMainMusic = "mainMusic";
    if (!Preferences::has(kMainMusic)) Preferences::setInt(kMainMusic, 1);
    if (Preferences::getInt(kMainMusic) == 1) SoundManager::Instance().PlayMenuMusic();
  }
};
const Registered<musicController> type("musicController");

// On a screen where questions are answered: it has a music of its own, however it is left.
struct GameMusic : Component {
  void enabled() override { SoundManager::Instance().PlayGameMusic(); }
  void disabled() override {
    if (auto* sounds = Stage::get().find<SoundManager>()) sounds->PlayMenuMusic();
  }
};
const Registered<GameMusic> gameType("GameMusic");

}  // namespace

}  // namespace velmora
