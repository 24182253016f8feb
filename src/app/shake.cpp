/*
 * Compares the acceleration in each update with a slow average of itself and offers two kinds of
 * game when they lie far enough apart. started() gives the average its first value and update()
 * moves it on, but only while SceneNavigator allows shaking.
 */
#include "app/shake.h"

#include "app/main_screen.h"
#include "core/localization.h"
#include "engine/controls/input.h"
#include "engine/describe.h"
#include "engine/preferences.h"
#include "ui/popup_view.h"
#include "ui/scene_navigator.h"

namespace velmora {
namespace {

const Registered<ShakeHandler> type("ShakeHandler");

using Localization::GetText;

constexpr float kUpdateInterval = 1.0f / 60, kKernelWidth = 1;  // seconds
constexpr float kLowPassFactor = kUpdateInterval / kKernelWidth;
constexpr float kShakeThreshold = 8;  // squared

}  // namespace

// In units of gravity. A desktop lies still, and a key gives it a jolt.
ShakeHandler::Acceleration ShakeHandler::acceleration() {
  return {Input::wentDown(Key::Shake) ? 3.0f : 0.0f, 0, -1};
}

void ShakeHandler::started() {
  // Written only when missing, so a choice that the player has made survives the next start.
  if (!Preferences::has("shakeStatus")) Preferences::setText("shakeStatus", "on");
  lowPassValue_ = acceleration();
}

void ShakeHandler::update() {
  if (!SceneNavigator::IsShakeAllowed()) return;
  const Acceleration now = acceleration();
  float change = 0;
  for (size_t i = 0; i < now.size(); ++i) {
    // Each update closes a sixtieth of the gap, however long the frame took.
    lowPassValue_[i] += (now[i] - lowPassValue_[i]) * kLowPassFactor;
    change += (now[i] - lowPassValue_[i]) * (now[i] - lowPassValue_[i]);
  }
  // The key's jolt is just enough: x jumps from 0 to 3, the average follows to 0.05, and 2.95
  // squared is about 8.7.
  if (change >= kShakeThreshold) SimulateShake();
}

void ShakeHandler::SimulateShake() {
  // Asked again because this can also be called from outside, without update().
  if (SceneNavigator::IsShakeAllowed()) ShowShakePopup();
}

void ShakeHandler::ShowShakePopup() {
  PopupView::Open(
      {.title = GetText("Game_Shaking"),
       .message = GetText("What_Kind_Of_Game"),
       .buttons = {GetText("Star_League"), GetText("Random_Opponent")},
       .actions = {{this, &ShakeHandler::OnStarLeagueChosen}, {this, &ShakeHandler::OnRandomOpponentChosen}},
       .cross = true,
       .greenButtons = true});
}

void ShakeHandler::OnStarLeagueChosen() { _screenState->OpenStartTournamentPopup_OnClick(); }

void ShakeHandler::OnRandomOpponentChosen() { _screenState->StartRandomGame_OnClick(); }

void ShakeHandler::describe(Describe& t) { t.members<&ShakeHandler::_screenState>(); }

}  // namespace velmora
