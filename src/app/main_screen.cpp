#include "engine/component.h"
#include "ui/scene_navigator.h"

namespace velmora {

namespace {

struct MainScreenState : Component {
  void started() override { SceneNavigator::OpenMainState(this, {.isDefaultView = true}); }
};
const Registered<MainScreenState> type("MainScreenState");

}  // namespace

}  // namespace velmora
