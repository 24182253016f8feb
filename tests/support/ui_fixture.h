/*
 * Fixture for tests of pages and popups: it lays out a full-size scene and puts the main scene on
 * a cleared navigation stack. Afterwards it fails the test on any error of the player and clears
 * the shared stack, tweens and stage.
 */
#pragma once
#include <gtest/gtest.h>

#include "core/localization.h"
#include "engine/image.h"
#include "engine/player.h"
#include "engine/scene_file.h"
#include "engine/stage.h"
#include "ui/popup_view.h"
#include "ui/scene_navigator.h"
#include "ui/ui_animations.h"

namespace velmora {

// A page in the main scene, with a player before it.
struct UiTest : testing::Test {
  Player player{0.25f};
  Node& scene = Stage::get().root().add("Scene");

  UiTest() {
    fill(scene);
    SceneNavigator::ClearStack();
    // Pushed after the clearing, which would otherwise remove it again.
    SceneNavigator::navigationStack.push_front({.sceneName = SceneNavigator::MainSceneName});
  }
  ~UiTest() override {
    EXPECT_EQ(player.errors(), std::vector<std::string>());
    SceneNavigator::ClearStack();
    Tweens::killAll();
    Stage::get().destroyEverything();
    player.step();
  }
  static Node& fill(Node& node) {
    node.setAnchors({0, 0}, {1, 1});
    node.setSizeDelta({0, 0});
    return node;
  }
  PopupView* openPopup(Action onBack = {}) {
    return SceneNavigator::OpenClonedPopup<PopupView>(SceneFile::shared("popup"), scene, std::move(onBack));
  }
};

}  // namespace velmora
