/*
 * Parameterised fixture that runs a test once per language, saves pictures of the screen and
 * checks that the labels on it fit. The constructor points the game at a temporary home, loads the
 * language and lays out a full-size page with a background; a test fills the page and calls
 * `picture`. Language, stage and navigation stack are shared by the whole process, so the
 * destructor resets them for the next test.
 */
#pragma once
#include <gtest/gtest.h>

#include "core/files.h"
#include "core/localization.h"
#include "engine/controls/scroll_view.h"
#include "engine/image.h"
#include "engine/label.h"
#include "engine/player.h"
#include "engine/scene_file.h"
#include "temporary_folder.h"
#include "ui/scene_navigator.h"

namespace velmora {

inline std::string text(const char* key) { return Localization::GetText(key); }

// The shared templates in every language, as pictures to look at: pictures/templates in the build folder.
struct TemplatePictures : testing::TestWithParam<Language> {
  // Declared first and so destroyed last: the folder still exists while the destructor's body runs
  // and the player goes.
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
    EXPECT_EQ(player.errors(), std::vector<std::string>());
    SceneNavigator::ClearStack();
    Stage::get().destroyEverything();
    player.step();
    use(Language::Ar);
    Files::setHome("");
  }
  static void use(Language language) {
    Localization::currentLanguage = language;
    Localization::LoadTables();
    SceneFile::forgetShared();
  }
  void picture(const std::string& name) {
    player.step(0.3);
    expectThatTextsFit();
    player.picture(BUILD_DIR "/pictures/templates/" + name + "-" + Localization::GetLanguageCode() + ".png");
  }
  // Neither over the edges of their place nor off the screen, unless that can be scrolled. Letters may use
  // the line's spacing.
  static void expectThatTextsFit() {
    for (auto* label : Stage::get().root().allInChildren<Label>(false)) {
      // A fully transparent label can't be seen, so its size doesn't matter.
      if (label->alpha() == 0) continue;
      const Node& node = label->node();
      const Rect seen = node.screenRect();
      EXPECT_LE(label->layout().width(), node.width() + 1) << label->text();
      // A third of the letter size may stick out: at size 30, a text may be 10 taller than its
      // node.
      EXPECT_LE(label->layout().height(), node.height() + label->layout().size() / 3) << label->text();
      EXPECT_TRUE(node.inParents<ScrollView>() || (seen.y >= 0 && seen.bottom() <= kScreen.y))
          << label->text();
    }
  }
};

inline const char* languageName(Language language) {
  return language == Language::Ar ? "Arabic" : language == Language::Fa ? "Persian" : "English";
}

#define IN_EVERY_LANGUAGE(Suite)                                                                         \
  INSTANTIATE_TEST_SUITE_P(Languages, Suite, testing::Values(Language::Ar, Language::Fa, Language::Eng), \
                           [](auto& info) { return std::string(languageName(info.param)); })

}  // namespace velmora
