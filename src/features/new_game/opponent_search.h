#pragma once
#include "core/json.h"
#include "engine/controls/button.h"
#include "engine/label.h"
#include "ui/avatar_controller.h"

namespace velmora {

// One face after the other, as long as it is shown.
class ChangingFaces : public Component {
 public:
  Ref<AvatarController> avatar;
  float interval = 0.12f;  // seconds for each

  void enabled() override;
  static void describe(Describe& t);

 private:
  Routine change();
};

// Looks for an opponent, shows who it is, and opens the game. There is no way back once the server has been
// asked.
class NewOpponentSearch : public Component {
 public:
  Ref<Node> cancelBtn;
  Ref<AvatarController> userAvatar, oppAvatar;
  Ref<Node> oppAvatarAnim;  // in place of the opponent, until there is one
  Ref<Label> userNameTxt, OppNameTxt;
  Ref<Node> found;  // celebrates

  void Setup(bool watchedAd) { adWatched_ = watchedAd; }  // asked with the request
  void CancelGame_OnClick();

  void enabled() override;
  static void describe(Describe& t);

 private:
  Routine SearchRoutine();
  Routine OpenGameRoutine();
  Routine CloseAfterDelay();
  void ShowLocalPlayer();
  void RandomGameSuccess(const Json& reply);
  void RandomGameFailure(const Json& reply);
  void ShowOpponent();

  bool adWatched_ = false;
};

}  // namespace velmora
