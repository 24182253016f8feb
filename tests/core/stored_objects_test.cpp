/*
 * Checks the two helpers that keep JSON objects on disk, FileHelper by path and FileBytesIO by
 * model name. Both answer with nothing for a file that is missing or damaged, so callers need not
 * catch anything.
 */
#include <gtest/gtest.h>

#include "core/file_helper.h"
#include "core/files.h"
#include "temporary_folder.h"

using namespace velmora;

namespace {

struct StoredObjects : testing::Test {
  // The folder is a member, so it exists before this body runs and is destroyed only after the
  // destructor has reset the home.
  StoredObjects() { Files::setHome(folder.path()); }
  ~StoredObjects() override { Files::setHome(""); }
  TemporaryFolder folder;
};

}  // namespace

TEST_F(StoredObjects, JsonFilesHoldObjects) {
  auto path = folder / "state.json";
  EXPECT_FALSE(FileHelper::ReadJson(path));
  EXPECT_TRUE(FileHelper::WriteJson(path, Json::object({{"a", 1}})));
  EXPECT_EQ((*FileHelper::ReadJson(path))["a"].toInt(), 1);
  Files::write(path, "[1]");
  EXPECT_FALSE(FileHelper::ReadJson(path));
  // Nothing can be created below /proc, so this write fails and must say so by its result.
  EXPECT_FALSE(FileHelper::WriteJson("/proc/no/such/folder", Json::object()));
  EXPECT_TRUE(FileHelper::DeleteFile(path));
  EXPECT_TRUE(FileHelper::DeleteFile(path));
}

TEST_F(StoredObjects, ADamagedCatalogueCountsAsMissing) {
  EXPECT_FALSE(FileBytesIO::LoadModel("RewardDataModel"));
  FileBytesIO::SaveModel("RewardDataModel", Json::object({{"rewards", Json::array({1})}}));
  EXPECT_EQ((*FileBytesIO::LoadModel("RewardDataModel"))["rewards"][0].toInt(), 1);
  Files::write(FileBytesIO::GetPath("RewardDataModel"), "{\"rewards\":[1");
  EXPECT_FALSE(FileBytesIO::LoadModel("RewardDataModel"));
}
