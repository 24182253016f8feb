/*
 * Checks the file helpers on real temporary folders. Writing makes the missing parent folders and
 * replaces the whole content, a write that fails throws and leaves what stood there, and removal
 * can be repeated. The home folder decides where data and cache lie.
 */
#include "core/files.h"

#include <gtest/gtest.h>

#include "temporary_folder.h"

using namespace velmora;

TEST(Files, ReplaceWholeFilesAndLeaveNothingBeside) {
  TemporaryFolder folder;
  auto path = folder / "new/deep/file";
  EXPECT_FALSE(Files::read(path));
  // The explicit length keeps the zero byte and the text behind it; from the bare literal the
  // string would end after "long".
  Files::write(path, std::string("long\0text", 9));
  EXPECT_EQ(Files::read(path), std::string("long\0text", 9));
  Files::write(path, "");
  EXPECT_EQ(Files::read(path), "");
  auto around = std::filesystem::directory_iterator(std::filesystem::path(path).parent_path());
  EXPECT_EQ(std::distance(begin(around), end(around)), 1);
}

TEST(Files, AFailedWriteLeavesTheOldState) {
  TemporaryFolder folder;
  std::filesystem::create_directories(folder.path() / "taken/inside");
  // A folder with something in it stands at the target, so the text can't take its place.
  EXPECT_THROW(Files::write(folder / "taken", "text"), FileError);
  EXPECT_TRUE(Files::exists(folder / "taken/inside"));
  auto around = std::filesystem::directory_iterator(folder.path());
  EXPECT_EQ(std::distance(begin(around), end(around)), 1);
  EXPECT_FALSE(Files::read(folder / "taken"));
}

TEST(Files, RemovingWhatIsNotThereSucceeds) {
  TemporaryFolder folder;
  Files::write(folder / "a", "1");
  EXPECT_TRUE(Files::remove(folder / "a"));
  EXPECT_TRUE(Files::remove(folder / "a"));
}

TEST(Files, HomeHoldsBothFolders) {
  TemporaryFolder folder;
  Files::setHome(folder.path());
  EXPECT_EQ(Files::dataFolder(), folder / "data");
  EXPECT_TRUE(std::filesystem::is_directory(Files::cacheFolder()));
  Files::setHome("");
}
