#pragma once
#include <gtest/gtest.h>

#include "engine/layout.h"
#include "engine/routines.h"
#include "engine/stage.h"
#include "engine/tween.h"

namespace velmora {

// An empty stage for each test, moved by hand.
struct StageTest : testing::Test {
  Stage& stage = Stage::get();
  Node& root = stage.root().add("Test");

  ~StageTest() override {
    Tweens::killAll();
    stage.destroyEverything();
    frame(0);
  }
  void frame(float seconds = 0.1f, int times = 1) {
    for (int i = 0; i < times; ++i) {
      stage.frame(seconds);
      stage.endFrame();
    }
  }
};

}  // namespace velmora
