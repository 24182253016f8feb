/*
 * Checks how the navigator moves between whole scenes: going back, stopping at the first one and
 * recovering from a scene that fails to load. The fixture writes tiny scenes to a temporary
 * folder, replaces the stack it inherits and opens the login scene as the only entry. Changing
 * scenes takes time behind the loading overlay, so tests step the player before they look at the
 * result.
 */
#include <fstream>

#include "engine/resources.h"
#include "support/ui_fixture.h"
#include "temporary_folder.h"
#include "ui/loading.h"

namespace velmora {
namespace {

// Small scenes of the test's own, each with one page.
struct Scenes : UiTest {
  TemporaryFolder folder;

  Scenes() {
    std::filesystem::create_directory(folder / "scenes");
    // Files use an underscore where the scene's name has a space: "Login_Test" is opened as "Login
    // Test".
    write("Login_Test", R"(<node name="Login" anchor="stretch" size="0 0"><Image/></node>)");
    write("Help_Test", R"(<node name="Help" anchor="stretch" size="0 0"><Image/></node>)");
    write("Broken_Test", "<node><Unknown/></node>");
    // Must come before OpenScene(), which finds the small scenes through the temporary folder.
    Resources::setFolders({folder.path(), SOURCE_DIR "/assets", BUILD_DIR "/assets"});
    SceneNavigator::ClearStack();
    SceneNavigator::OpenScene("Login Test");
  }
  ~Scenes() override { Resources::setFolders({SOURCE_DIR "/assets", BUILD_DIR "/assets"}); }

  void write(const std::string& name, const char* text) {
    std::ofstream(folder / ("scenes/" + name + ".xml")) << text;
  }
  static std::vector<std::string> scenes() {
    std::vector<std::string> names;
    for (const auto& entry : SceneNavigator::navigationStack) names.push_back(entry.sceneName);
    return names;
  }
};

TEST_F(Scenes, BackLeadsToTheSceneBeforeBehindTheOverlay) {
  // The second round shows that the first left nothing behind on the stack.
  for (int i = 0; i < 2; ++i) {
    SceneNavigator::OpenScene("Help Test");
    // As the default view it is not a step of its own: a single Back() leaves the scene and does
    // not merely close the page.
    SceneNavigator::OpenSubState(*Stage::get().find("Help")->get<Image>(), {.isDefaultView = true});
    SceneNavigator::Back();
    EXPECT_TRUE(Loading::IsActive());
    player.step(0.2);
    EXPECT_FALSE(Loading::IsActive());
    EXPECT_TRUE(player.sees("Login"));
    EXPECT_FALSE(player.sees("Help"));
    EXPECT_EQ(scenes(), std::vector<std::string>{"Login Test"});
  }
}

TEST_F(Scenes, FromTheFirstPageOfTheOnlySceneNothingLeadsBack) {
  SceneNavigator::OpenMainState(*Stage::get().find("Login")->get<Image>());
  SceneNavigator::Back();
  player.step(0.3);
  EXPECT_TRUE(player.sees("Login"));
  EXPECT_EQ(SceneNavigator::GetCurrentStateName(), "Login");
}

TEST_F(Scenes, EachEditionHasOneToBeginWith) {
  // Both names must exist among the assets, since each is a possible first scene.
  for (const char* name : {"Loading Scene International", "Loading Scene"})
    EXPECT_NO_THROW(SceneFile::scene(name)) << name;
}

TEST_F(Scenes, ASceneThatCantLoadTakesTheOverlayDown) {
  SceneNavigator::OpenAsyncScene("Broken Test");
  player.step(0.3);
  EXPECT_FALSE(Loading::IsActive());
  // The old scene must remain in place when the new one can't be built, or the player would face
  // an empty screen.
  EXPECT_TRUE(player.sees("Login"));
  EXPECT_EQ(player.errors().size(), 1u);
}

TEST_F(Scenes, TheLoadingSceneHoldsTheWayBackButNotItsPopups) {
  // The key freezes the way back for this page, but not for what opens above it.
  SceneNavigator::OpenMainState(*Stage::get().find("Login")->get<Image>(),
                                {.jumpKey = SceneNavigator::LoadingFreezeKey});
  SceneNavigator::OpenClonedPopup<PopupView>(SceneFile::shared("popup"), Stage::get().find("Login"))
      ->Setup({.title = "Retry?"});
  // The first call closes the popup; the second meets the frozen page and changes nothing.
  SceneNavigator::Back();
  SceneNavigator::Back();
  player.step(0.3);
  EXPECT_FALSE(player.sees("Retry?"));
  EXPECT_EQ(SceneNavigator::GetCurrentStateName(), "Login");
}

}  // namespace
}  // namespace velmora
