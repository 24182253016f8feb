/*
 * A base for tests that look at templates in more than one language. It sets up a temporary home,
 * the language and a page over the whole screen with the usual background, then lets the test add
 * templates to that page and save pictures of it. Stage, language and navigation are shared by the
 * program, so the destructor clears them and goes back to Arabic for the next test.
 */
#pragma once
#include <gtest/gtest.h>

#include "core/files.h"
#include "core/localization.h"
#include "engine/image.h"
#include "engine/player.h"
#include "engine/scene_file.h"
#include "temporary_folder.h"
#include "ui/scene_navigator.h"

namespace velmora {

inline std::string text(const char* key) { return Localization::GetText(key); }

// The shared templates in Arabic and English, as pictures to look at: pictures/templates in the build folder.
struct TemplatePictures : testing::TestWithParam<Language> {
  TemporaryFolder folder;
  Player player{0.5f};
  Node& page = Stage::get().root().add("Page");

  TemplatePictures() {
    Files::setHome(folder.path());
    use(GetParam());
    page.setAnchors({0, 0}, {1, 1});
    page.setSizeDelta({0, 0});
    page.add<Image>().setPicture("ui/background");
  }
  ~TemplatePictures() override {
    // Checked before the cleaning up, so that the errors are those of the test itself.
    EXPECT_EQ(player.errors(), std::vector<std::string>());
    SceneNavigator::ClearStack();
    SceneNavigator::SetSearchingOpponent(false);
    Stage::get().destroyEverything();
    player.step();
    use(Language::Ar);
    Files::setHome("");
  }
  static void use(Language language) {
    // The language comes first because the tables are loaded for the current one; shared scenes
    // are forgotten last, so that none made for the former language is used again.
    Localization::currentLanguage = language;
    Localization::LoadTables();
    SceneFile::forgetShared();
  }
  void picture(const std::string& name) {
    // Time moves on by 0.3 seconds with every picture, which tests with timers have to allow for.
    player.step(0.3);
    player.picture(BUILD_DIR "/pictures/templates/" + name + "-" + Localization::GetLanguageCode() + ".png");
  }
};

// The last argument names the runs, so a report says Arabic or English instead of a number.
#define IN_ARABIC_AND_ENGLISH(Suite)                                                       \
  INSTANTIATE_TEST_SUITE_P(Languages, Suite, testing::Values(Language::Ar, Language::Eng), \
                           [](auto& info) { return info.param == Language::Ar ? "Arabic" : "English"; })

}  // namespace velmora
