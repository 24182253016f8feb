#pragma once
#include <vector>

#include "engine/image.h"
#include "engine/label.h"
#include "engine/node.h"
#include "engine/particles.h"
#include "ui/bars/bars.h"
#include "ui/shop_page.h"

namespace velmora {

// The bar along the top of the main scene: coins, hearts, level and experience of the signed-in player, and
// their booster. Its object is named "NavBarCanvas" and has two faces, "NavBar" for the main screen and
// "NavBarShop" for the shop, which show the same. The navigator shows and hides it with the pages. It redraws
// when the model says so through NavbarEvents.
class Navbar : public Component {
 public:
  // What one face shows.
  Ref<Label> level, childLevel;
  Ref<Label> Xp, childXp;
  Ref<Label> coin, childCoin;
  Ref<Image> progressBar, childProgressBar;
  Ref<Node> hearts, childHearts;
  Ref<Label> heartsText, childHeartsText;
  Ref<Label> heartsTimerStatusText, childHeartsTimerStatusText;
  Ref<Node> xpIcon, childXpIcon;
  Ref<Node> xpBoostedIcon, childXpBoostedIcon;

  Ref<Particles> xpLevelup;          // celebrates new experience
  Ref<ShopPage> shopController;      // what a tap opens
  std::vector<Ref<Node>> shopSigns;  // what invites there; hidden while there is no shop
  Ref<Node> boosterGuide;            // moves between the faces, to the place of these two
  Ref<Node> boosterGuideButton, childBoosterGuideButton;
  Ref<Label> boosterGuideTimer;
  Ref<Node> shopHeartIconRect, shopCoinIconRect;  // where bought things fly to

  void UpdateNavBar();
  // Comes and goes with pages that slide to the left (-1) or to the right (1); with 0 at once.
  void Show(UpperBar face, int direction = 0);

  void OnClick();  // on coins or experience: opens the shop, or tells about the booster that runs
  void OpenShop();
  void SetupBoosterGuide();
  void StopBoosterCoroutine();  // closes what tells about the booster

  void started() override;
  void enabled() override;
  void disabled() override;
  void update() override;
  static void describe(Describe& t);

 private:
  Node& face(bool ofShop) const { return *node().child(ofShop ? "NavBarShop" : "NavBar"); }
  void UpdateHearts();
  void UpdateBoosterStatus();
  void ShowHeartsComplete();
  void MoveBoosterGuide(bool toShopFace);
  void QueueIncreaseXpAnimation();
  void PlayXpIncrease();
  Routine HeartTimerRoutine();
  Routine BoosterCountdownRoutine();

  Routine heartTimer_, boosterCountdown_;
  UpperBar shown_ = UpperBar::Main;
  bool heartTimerRunning_ = false;
  bool xpAnimationPending_ = false;
};

}  // namespace velmora
