#pragma once
#include "engine/action.h"
#include "engine/component.h"

namespace velmora {

// What the features' pages ask of the program around them. The main screen fills it in while it is there.
struct AppLink {
  Action listGames;   // shows the player's games anew
  Action openMatch;   // a new one, which CurrentGameHolder holds, over the main screen
  Action reloadClan;  // leads to the player's clan
  Action loadPlayer;  // anew: something may have happened that no reply tells

  // Where a guest chooses a name. What it is given runs when the guest has come back as a member.
  Callback<const Action&> signUp;

  // For a full-screen overlay that wants the back key: its own step, and whether the game's is left out
  // meanwhile.
  Action OnBackCallback;
  bool isBackDefaultMasked = false;

  // A long absence starts the game anew, unless one of the screens in sight must not be interrupted: those
  // that have an OutlastsAbsence.
  int outlastingScreens = 0;
};
inline AppLink appLink;

class OutlastsAbsence : public Component {
 public:
  void enabled() override { ++appLink.outlastingScreens; }
  void disabled() override { --appLink.outlastingScreens; }
};

}  // namespace velmora
