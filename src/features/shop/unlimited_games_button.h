#pragma once
#include "engine/controls/button.h"
#include "engine/label.h"
#include "ui/bars/navbar.h"

namespace velmora {

// The main screen's button that offers a time of unlimited games, and counts that time down while it runs.
class UnlimitedGameButtonController : public Component {
 public:
  Ref<Label> mainTitle;
  Ref<Label> unlimitedGamePrice;
  Ref<Node> unlimitedGamePricePanel;
  Ref<Button> unlimitedGameButton;
  Ref<Label> subTitle;      // of the large one
  Ref<Node> subTitlePanel;  // of the small one
  bool isMini = false;

  void Setup(Ref<Navbar> navbar);
  void CheckUnlimitedGame();
  void UnlimitedGamePurchaseAnalyticsEvent();
  void OnUnlimitedGameClick();

  void update() override;
  static void describe(Describe& t);

 private:
  void OnPurchaseSuccess();

  Ref<Navbar> navbar_;
  bool isRunning_ = false;  // as shown
  int64_t shownMinute_ = 0;
};

}  // namespace velmora
