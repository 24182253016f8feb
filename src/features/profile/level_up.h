#pragma once
#include <string>

#include "engine/label.h"
#include "ui/avatar_controller.h"

namespace velmora {

// Celebrates a new level over whatever is on the screen. It stays there while pages change below it.
class LevelUpPopup : public Component {
 public:
  Ref<Node> confettiTransform;  // template of one burst
  Ref<Label> username, level, rewardCoin;
  Ref<AvatarController> avatar;
  Ref<Image> shineImage;  // turns and pulses
  Ref<Node> background;   // the box that opens and closes
  Ref<Node> coinHolder;

  void Setup(const std::string& name, int newLevel, const AvatarModel& look, int coins, Action onClose,
             Action onShare);
  void OnClose();
  void OnShare() { shareAction_(); }

  void created() override;
  void update() override;
  static void describe(Describe& t);

 private:
  Routine SpawnConfetti();
  Routine PulseShine();
  void takeBackKey();
  void giveBackKey();

  Action closeAction_, shareAction_;
  bool closed_ = false;
};

// Of a screen on which players can reach a new level.
class LevelUpManager : public Component {
 public:
  Ref<Node> levelUpPopup;  // template

  void ShowLevelUpPoppup(int rewardedCoins, Action onClose = {});
  void ClosePopup() { closeAction_(); }
  void Share();

  static void describe(Describe& t);

 private:
  void LogLevelUp(int rewardedCoins);

  Action closeAction_;
};

}  // namespace velmora
