/*
 * Checks when a SoundSource counts as playing, with the clock held still and moved by hand, so
 * that no test waits for real time. Clock, Mixer, Log and the resource folders are shared by the
 * whole process, so what a test changes there it has to set back before it ends.
 */
#include "engine/mixer.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "core/clock.h"
#include "core/log.h"
#include "engine/resources.h"

namespace velmora {

// Without a sound device: the clock alone tells when a clip is over.
struct MixerTest : testing::Test {
  MixerTest() {
    setenv("VELMORA_SILENT", "1", 1);
    Clock::hold(0, "UTC");
  }
  ~MixerTest() override { Clock::release(); }
  SoundSource source;
};

TEST_F(MixerTest, AClipEndsALoopDoesNot) {
  source.setClip("click");
  EXPECT_FALSE(source.playing());
  source.play();
  EXPECT_TRUE(source.playing());
  Clock::advance(10);
  EXPECT_FALSE(source.playing());

  source.setClip("timer");
  source.setLoop(true);
  source.play();
  Clock::advance(1000);
  EXPECT_TRUE(source.playing());
  source.playOnce("click");
  Clock::advance(10);
  EXPECT_TRUE(source.playing()) << "a clip over the loop leaves it running";
  source.setEnabled(false);
  EXPECT_FALSE(source.playing());
  source.play();
  source.playOnce("click");
  EXPECT_FALSE(source.playing());
}

TEST_F(MixerTest, TimeInAPauseDoesNotCount) {
  source.playOnce("levelUp");
  Mixer::setPaused(true);
  Clock::advance(60);
  Mixer::setPaused(false);
  // 60 is longer than the clip, as the last check shows, so it would be over by now if the pause
  // had counted.
  EXPECT_TRUE(source.playing());
  Clock::advance(60);
  EXPECT_FALSE(source.playing());
}

TEST_F(MixerTest, AMissingOrDamagedClipIsSilenceAndOneLineInTheLog) {
  const auto folder = std::filesystem::temp_directory_path() / ("velmora_sounds" + std::to_string(getpid()));
  std::filesystem::create_directories(folder / "sounds");
  std::ofstream(folder / "sounds/damaged.ogg") << "OggS and nothing more";
  Resources::setFolders({folder});
  int lines = 0;
  Log::listen([&](LogKind, const std::string&) { ++lines; });
  for (const char* name : {"damaged", "missing"})
    for (int i = 0; i < 2; ++i) {
      source.setClip(name);
      source.play();
      source.playOnce(name);
      EXPECT_FALSE(source.playing());
    }
  // Each name is set twice and started four times, yet costs one line. The listener writes to a
  // local variable, so it is taken off before that goes out of scope.
  EXPECT_EQ(lines, 2);
  Log::listen({});
  Resources::setFolders({SOURCE_DIR "/assets", BUILD_DIR "/assets"});
  std::filesystem::remove_all(folder);
}

}  // namespace velmora
