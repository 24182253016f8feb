#include "engine/resources.h"

#include <gtest/gtest.h>

namespace velmora {

TEST(Resources, AreFoundWhateverTheirCaseAndEndingButNeverOutside) {
  using Resources::Kind;
  for (const char* name : {"LocalData/Avatar", "localdata/AVATAR", "LocalData/Avatar.json"})
    EXPECT_EQ(Resources::find(Kind::Text, name), SOURCE_DIR "/assets/LocalData/Avatar.json") << name;
  EXPECT_TRUE(Resources::read(Kind::Text, "localisation"));
  EXPECT_EQ(Resources::find(Kind::Sound, "levelup"), SOURCE_DIR "/assets/sounds/levelUp.ogg");
  for (const char* name :
       {"LocalData/../localisation", "../README", SOURCE_DIR "/assets/localisation.csv", "LocalData", ""})
    EXPECT_EQ(Resources::find(Kind::Text, name), "") << name;
}

}  // namespace velmora
