#pragma once
#include <array>

#include "engine/component.h"
#include "engine/node.h"

namespace velmora {

class MainScreenState;

// Offers a game when the phone is shaken, on the main screen and on most pages above it. The player can
// switch that off in the settings.
class ShakeHandler : public Component {
 public:
  Ref<MainScreenState> _screenState;

  void SimulateShake();

  void started() override;
  void update() override;
  static void describe(Describe& t);

 private:
  using Acceleration = std::array<float, 3>;
  static Acceleration acceleration();
  void ShowShakePopup();
  void OnStarLeagueChosen();
  void OnRandomOpponentChosen();

  Acceleration lowPassValue_{};  // which way is down: what changes slowly
};

}  // namespace velmora
