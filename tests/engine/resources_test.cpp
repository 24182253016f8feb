/*
 * Checks how names lead to files: case and ending don't matter, the result has the spelling on
 * disk, and a name that leads nowhere allowed gives an empty string.
 */
#include "engine/resources.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <set>
#include <string>

namespace velmora {

TEST(Resources, AreFoundWhateverTheirCaseAndEndingButNeverOutside) {
  using Resources::Kind;
  for (const char* name : {"LocalData/Avatar", "localdata/AVATAR", "LocalData/Avatar.json"})
    EXPECT_EQ(Resources::find(Kind::Text, name), SOURCE_DIR "/assets/LocalData/Avatar.json") << name;
  EXPECT_TRUE(Resources::read(Kind::Text, "localisation"));
  EXPECT_EQ(Resources::find(Kind::Sound, "levelup"), SOURCE_DIR "/assets/sounds/levelUp.ogg");
  // Steps upwards are refused even where they would end inside the assets, and so are absolute
  // paths and bare folders.
  for (const char* name :
       {"LocalData/../localisation", "../README", SOURCE_DIR "/assets/localisation.csv", "LocalData", ""})
    EXPECT_EQ(Resources::find(Kind::Text, name), "") << name;
}

// Features keep their templates in folders of their own, but scenes know them by their bare names.
TEST(Resources, NoTwoTemplatesShareAName) {
  std::set<std::string> names;
  for (const auto& file : std::filesystem::recursive_directory_iterator(SOURCE_DIR "/assets/templates"))
    if (file.is_regular_file()) EXPECT_TRUE(names.insert(file.path().filename()).second) << file.path();
  // Without files the loop would have checked nothing.
  EXPECT_FALSE(names.empty());
}

}  // namespace velmora
