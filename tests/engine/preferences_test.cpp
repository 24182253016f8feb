/*
 * Checks that preferences reach the disk and that a damaged file neither stops a read nor blocks
 * later writes.
 */
#include "engine/preferences.h"

#include <gtest/gtest.h>

#include "core/files.h"
#include "temporary_folder.h"

using namespace velmora;

TEST(Preferences, SurviveARestart) {
  TemporaryFolder folder, elsewhere;
  Files::setHome(folder.path());
  EXPECT_FALSE(Preferences::has("counter"));
  EXPECT_EQ(Preferences::getInt("counter"), 0);
  EXPECT_EQ(Preferences::getInt("counter", 7), 7);
  EXPECT_EQ(Preferences::getText("name", "none"), "none");
  // The number doesn't fit into 32 bits, so a narrower type on the way to the file and back would
  // change it.
  Preferences::setInt("counter", 5'000'000'000);
  Preferences::setText("name", "ليلى");
  Preferences::setText("empty", "");
  Preferences::setInt("gone", 1);
  Preferences::remove("gone");

  // Moving the home away and back drops the values held in memory, so the reads after it test the
  // file.
  Files::setHome(elsewhere.path());  // another home: what a new start reads comes from the disk
  EXPECT_FALSE(Preferences::has("counter"));
  Files::setHome(folder.path());
  EXPECT_EQ(Preferences::getInt("counter"), 5'000'000'000);
  EXPECT_EQ(Preferences::getText("name"), "ليلى");
  EXPECT_TRUE(Preferences::has("empty"));
  EXPECT_FALSE(Preferences::has("gone"));
  Files::setHome("");
}

TEST(Preferences, ADamagedFileStartsAnew) {
  TemporaryFolder folder;
  Files::setHome(folder.path());
  // The JSON breaks off after the colon. A read then gives the caller's default, and the next
  // write is kept as usual.
  Files::write(Files::dataFolder() + "/preferences.json", "{\"a\":");
  EXPECT_EQ(Preferences::getInt("a", 3), 3);
  Preferences::setInt("a", 4);
  EXPECT_EQ(Preferences::getInt("a"), 4);
  Files::setHome("");
}
