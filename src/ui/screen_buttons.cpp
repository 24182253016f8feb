/*
 * Gives buttons their click sound and hands what they are bound to straight on to SceneNavigator,
 * whose stack and lock decide what back does.
 */
#include "ui/screen_buttons.h"

#include "engine/describe.h"
#include "ui/scene_navigator.h"
#include "ui/sound_manager.h"

namespace velmora {

static const Registered<ButtonScript> soundType("ButtonScript");
static const Registered<ScreenStateComponent> stateType("ScreenStateComponent");

void ButtonScript::started() {
  // The list stays empty, since the one button goes as the second argument.
  SoundManager::Instance().AddAudioListeners({}, node().need<Button>(), "click");
}

void ScreenStateComponent::OpenScene(const std::string& sceneName) { SceneNavigator::OpenScene(sceneName); }
void ScreenStateComponent::Back() { SceneNavigator::Back(); }

void ScreenStateComponent::describe(Describe& t) {
  t.handlers<&ScreenStateComponent::OpenScene, &ScreenStateComponent::Back>();
}

}  // namespace velmora
