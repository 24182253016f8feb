/*
 * Builds popups, the loading screen and a tutorial step from their templates and saves them as
 * pictures, once for each language. The fixture sets the language and a fresh page, the tests fill
 * in a template, and picture() plays a moment before it draws. Language, tables, shared templates
 * and the stage belong to the whole program, so the destructor puts them back for whoever comes
 * next.
 */
#include <gtest/gtest.h>

#include "core/localization.h"
#include "engine/image.h"
#include "engine/player.h"
#include "engine/scene_file.h"
#include "ui/link_popup.h"
#include "ui/loading.h"
#include "ui/popup_view.h"
#include "ui/scene_navigator.h"
#include "ui/theme_colors.h"
#include "ui/tutorial_manager.h"

namespace velmora {
namespace {

// Every template in Arabic and English, as pictures to look at: build/.../pictures/templates.
struct Templates : testing::TestWithParam<Language> {
  Player player{0.5f};
  Node* page = nullptr;

  Templates() {
    page = &Stage::get().root().add("Page");
    Localization::currentLanguage = GetParam();
    Localization::LoadTables();
    // Templates that an earlier test has loaded are dropped, so that none of them is carried over
    // into this language.
    SceneFile::forgetShared();
    // Anchored to both corners with nothing added to its size, the page fills its parent.
    page->setAnchors({0, 0}, {1, 1});
    page->setSizeDelta({0, 0});
    page->add<Image>().setPicture("ui/background");
  }
  ~Templates() override {
    // Errors that the player has gathered fail the test here, so the tests needn't look for them.
    EXPECT_EQ(player.errors(), std::vector<std::string>());
    SceneNavigator::ClearStack();
    Stage::get().destroyEverything();
    player.step();
    SceneFile::forgetShared();
    Localization::currentLanguage = Language::Ar;
    Localization::LoadTables();
  }
  void picture(const std::string& name) {
    // Gives what has just been opened 0.3 seconds to come to rest. The language code in the file's
    // name keeps the two runs from overwriting each other.
    player.step(0.3);
    player.picture(std::string(BUILD_DIR) + "/pictures/templates/" + name + "-" + Localization::GetLanguageCode() +
                   ".png");
  }
  PopupView& popup() { return *SceneNavigator::OpenClonedPopup<PopupView>(SceneFile::shared("Popup"), page); }
  static std::string text(const char* key) { return Localization::GetText(key); }
};

TEST_P(Templates, Popups) {
  popup().Setup({.title = text("Give_Up"), .message = text("Do_You_Want_To_GiveUp"), .buttons = {text("Yes"), text("No")}});
  picture("popup-two");
  SceneNavigator::Back();
  // Lets the closing popup go before the next one opens, or both would be in the next picture.
  player.step(0.2);
  popup().Setup({.message = text("RateUp_YourOpinion"), .buttons = {text("RateUp_ItsGood"), text("RateUp_ItIsNotGood"), text("OK")}, .titleIcon = true, .shine = true});
  picture("popup-three");
  SceneNavigator::Back();
  player.step(0.2);
  popup().Setup({.title = text("Error"), .message = text("network error"), .buttons = {text("OK")}});
  picture("popup-one");
  SceneNavigator::Back();
  player.step(0.2);
  popup().Setup("", text("Choose"), {{.title = text("Yes")}, {.title = text("No")}, {.title = text("OK"), .icon = "icons/chat"}, {.title = text("Retry"), .color = ThemeColors::GetRed(1)}, {.title = text("CallSupport")}});
  picture("popup-menu");
  SceneNavigator::Back();
  player.step(0.2);
  LinkPopup::Setup(Json(), *page, {[] {}});
  picture("popup-link");
  // The link popup hasn't been closed, so the loading screen is drawn with it still open.
  Loading::SetActive(true);
  picture("loading");
}

TEST_P(Templates, AStepWithItsBubble) {
  Node& header = instantiate("page_header", *page);
  header.child("Title")->need<Label>().setKey("Game_Rules");
  Node& button = instantiate("button", *page);
  // The step below looks for its object by this name, so it has to equal tutorialObjectName.
  button.name = "Play";
  button.child("Text")->need<Label>().setKey("OK");
  Node& tutorials = page->add("Tutorials");
  auto& manager = tutorials.add<TutorialManager>();
  manager.guideView = SceneFile::shared("guide");
  manager.sceneTutorialObjects = {button};
  auto& step = tutorials.add<Tutorial>();
  step.id = "0";
  step.tutorialObjectName = "Play";
  step.titleKey = "Tutorial0_Title";
  step.descriptionKey = "Tutorial0_Text";
  step.isForce = step.isShining = true;
  // The id has to be that of the step above.
  manager.SelectTutorial({{"0", {}}});
  picture("tutorial");
}

// The last argument names the runs, as in Languages/Templates.Popups/Arabic.
INSTANTIATE_TEST_SUITE_P(Languages, Templates, testing::Values(Language::Ar, Language::Eng),
                         [](auto& info) { return info.param == Language::Ar ? "Arabic" : "English"; });

}  // namespace
}  // namespace velmora
