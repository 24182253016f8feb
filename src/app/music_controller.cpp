#include "engine/component.h"
#include "engine/preferences.h"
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

}  // namespace

}  // namespace velmora
