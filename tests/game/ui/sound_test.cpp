/*
 * Plays real sound files through the mixer on a driver without a device and counts what is
 * sounding. Loops, single effects, menu music and game music have different lifetimes, and the
 * tests check which one stops another and which may sound together. Stepping the player lets
 * sounds run out, so the lengths of the steps matter.
 */
#include <SDL_mixer.h>

#include "engine/image.h"
#include "engine/preferences.h"
#include "engine/resources.h"
#include "engine/scene_file.h"
#include "support/services_fixture.h"
#include "ui/hierarchy_utils.h"
#include "ui/sound_manager.h"

namespace velmora {
namespace {

struct Sounds : GameParts {
  // The environment is prepared before a test first asks for the manager, because SDL reads the
  // driver's name when audio is opened.
  Sounds() {
    unsetenv("VELMORA_SILENT");
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    Files::write(folder / "scenes/next.xml", "<node/>");
    Resources::setFolders({folder.path(), SOURCE_DIR "/assets", BUILD_DIR "/assets"});
  }
  ~Sounds() override { Resources::setFolders({SOURCE_DIR "/assets", BUILD_DIR "/assets"}); }
  static SoundManager& sounds() { return SoundManager::Instance(); }
  // Channel -1 asks for all channels and gives the number in use; music is separate and adds at
  // most one.
  static int sounding() { return Mix_Playing(-1) + Mix_PlayingMusic(); }
  Button& button() {
    Node& node = stage.root().add("button");
    node.add<Image>();
    return node.add<Button>();
  }
};

TEST_F(Sounds, AOneShotEndsTheTimerAndOutlivesItsScene) {
  sounds().PlayPauseAudioOnLoop("timer", false);
  // The second loop replaces the first, so one sound is heard, and after 30 seconds it is still
  // repeating.
  sounds().PlayPauseAudioOnLoop("timerRunningOut", false);
  player.step(30);
  EXPECT_TRUE(sounds().audioSrc.playing());
  EXPECT_EQ(sounding(), 1);

  // A single effect stops the loop, while two effects overlap. Both go on through the change of
  // scene and end by themselves.
  sounds().PlayAudioOnce("levelUp");
  sounds().PlayAudioOnce("catBoom");
  EXPECT_FALSE(sounds().audioSrc.playing());
  EXPECT_EQ(sounding(), 2);
  stage.load("next");
  player.step(0.1);
  EXPECT_EQ(sounding(), 2);
  player.step(10);
  EXPECT_EQ(sounding(), 0);
}

TEST_F(Sounds, AClickSoundsOverTheTimer) {
  Button& first = button();
  sounds().AddAudioListeners({first}, nullptr, "click");
  first.click = [] {};  // what it does may change
  sounds().PlayPauseAudioOnLoop("timer", false);
  first.press();
  EXPECT_EQ(sounding(), 2);
  player.step(5);
  EXPECT_TRUE(sounds().audioSrc.playing());
  // True means pause. The name differs from the loop that is running, which stops all the same.
  sounds().PlayPauseAudioOnLoop("timerRunningOut", true);
  EXPECT_EQ(sounding(), 0);
}

TEST_F(Sounds, SwitchedOffEffectsLeaveOnlyTheMusic) {
  Preferences::setText("audioStatus", "off");
  sounds().musicSrc.play();
  sounds().PlayAudioOnce("levelUp");
  sounds().PlayPauseAudioOnLoop("timer", false);
  sounds().AddAudio("click");
  EXPECT_EQ(sounding(), 1);
  EXPECT_TRUE(sounds().musicSrc.playing());
}

TEST_F(Sounds, AreAsLoudAsTheirDecibelsSay) {
  sounds().musicSrc.play();
  // Every 20 decibels down divide the loudness by ten: -20 gives a tenth of 128, cut to 12, and
  // -80 gives 0.0128, cut to 0.
  const std::pair<int, int> volumes[] = {{0, MIX_MAX_VOLUME}, {-20, MIX_MAX_VOLUME / 10}, {-80, 0}};
  for (const auto& [decibels, volume] : volumes) {
    sounds().ChangeVolume("musicVolume", decibels);
    // -1 reads the volume without changing it.
    EXPECT_EQ(Mix_VolumeMusic(-1), volume) << decibels;
  }
}

TEST_F(Sounds, AGameHasItsOwnMusicUntilItIsLeftInAnyWay) {
  for (const char* game : {"round", "clan_game_play", "tournament_gameplay", "record_gameplay"}) {
    // Puts each pass in the same state, with the menu music on before the game opens.
    sounds().PlayMenuMusic();
    Node& screen = HierarchyUtils::Duplicate(SceneFile::shared(game), stage.root());
    screen.setActive(true);
    EXPECT_TRUE(sounds().gameMusicSrc.playing() && !sounds().musicSrc.playing()) << game;
    screen.setActive(false);  // a link leads to another page
    EXPECT_TRUE(sounds().musicSrc.playing() && !sounds().gameMusicSrc.playing()) << game;
  }
}

TEST_F(Sounds, AReloadBringsOneNewManager) {
  sounds().musicSrc.play();
  stage.destroyEverything();
  player.step();
  EXPECT_EQ(sounding(), 0);
  // Called for its effect: the old manager went with the stage, and this must create exactly one.
  sounds();
  EXPECT_EQ(stage.root().allInChildren<SoundManager>().size(), 1u);
}

}  // namespace
}  // namespace velmora
