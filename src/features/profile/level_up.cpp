/*
 * Announces a new level in a popup and reports it to analytics. LevelUpManager copies the popup
 * template onto the root of its node tree, fills it from the local player and logs the event. The
 * popup then animates itself with two endless routines until OnClose. Closing and sharing lead
 * back to the manager through the two actions handed to Setup. Several popups can be open
 * together, and they pass the back key on through the one appLink.
 */
#include "features/profile/level_up.h"

#include "analytics/analytics_manager.h"
#include "core/clock.h"
#include "core/files.h"
#include "engine/describe.h"
#include "engine/stage.h"
#include "model/local_player.h"
#include "ui/app_link.h"
#include "ui/hierarchy_utils.h"
#include "ui/invitation.h"
#include "ui/screenshot.h"
#include "ui/ui_animations.h"

namespace velmora {
namespace {

const Registered<LevelUpPopup> popupType("LevelUpPopup");
const Registered<LevelUpManager> managerType("LevelUpManager");

constexpr float kConfettiInterval = 1.5f;

LocalPlayer& player() { return LocalPlayer::GetInstance(); }

// A random offset around zero: a length of 400 gives values from -200 to 200.
float anywhere(float length) {
  return length * (static_cast<float>(std::rand()) / static_cast<float>(RAND_MAX) - 0.5f);
}

}  // namespace

// ---- The popup

void LevelUpPopup::created() {
  start(SpawnConfetti());
  start(PulseShine());
  takeBackKey();
}

void LevelUpPopup::takeBackKey() {
  appLink.OnBackCallback = {this, &LevelUpPopup::OnClose};
  appLink.isBackDefaultMasked = true;
}

void LevelUpPopup::Setup(const std::string& name, int newLevel, const AvatarModel& look, int coins,
                         Action onClose, Action onShare) {
  closeAction_ = std::move(onClose);
  shareAction_ = std::move(onShare);
  username->setText(name);
  level->setText(std::to_string(newLevel));
  avatar->CreateAvatar(look);
  rewardCoin->setText("+" + std::to_string(coins));
  coinHolder->setActive(coins > 0);
  PopupAnimations::OpenPopup(*background);
}

Routine LevelUpPopup::SpawnConfetti() {
  for (;;) {
    // The copy is destroyed before the loop makes the next one, so a popup shows one burst at a
    // time.
    Node& burst = HierarchyUtils::Duplicate(*confettiTransform, node());
    burst.setActive(true);
    burst.setPosition({anywhere(node().width()), anywhere(node().height())});
    co_await seconds(kConfettiInterval);
    burst.destroy();
  }
}

// Fades to 0.3 and back; above 1 it stays as it is for a while.
Routine LevelUpPopup::PulseShine() {
  float alpha = 1, direction = -1;
  for (;;) {
    co_await nextFrame();
    alpha += direction * static_cast<float>(Clock::frame());
    if (alpha < 0.3f) alpha = 0.3f, direction = 1;
    // The climb from 1 to 2 isn't visible, as the drawn alpha is capped at 1, and that makes the
    // pause. Starting again from 1 instead of 2 lets the fade begin at once.
    if (alpha > 2) alpha = 1, direction = -1;
    shineImage->setAlpha(std::min(alpha, 1.0f));
  }
}

void LevelUpPopup::update() {
  Node& shine = shineImage->node();
  shine.setTurn(shine.turn() + 30 * static_cast<float>(Clock::frame()));
}

void LevelUpPopup::OnClose() {
  // A second tap or the back key may come while the box is still closing; closeAction_ must run
  // once. The flag also has to be set before giveBackKey, which skips closed popups and would
  // otherwise hand the key back to this one.
  if (std::exchange(closed_, true)) return;
  PopupAnimations::ClosePopup(*background, {this, [](LevelUpPopup& popup) { popup.node().destroy(); }});
  giveBackKey();
  closeAction_();
}

// To the popup below, or to the game.
void LevelUpPopup::giveBackKey() {
  // Cleared first, so that the game has the key again if no other popup is open. With several
  // open, each one found overwrites the callback and the last keeps it.
  appLink.OnBackCallback = {};
  appLink.isBackDefaultMasked = false;
  for (auto* other : Stage::get().root().allInChildren<LevelUpPopup>(false))
    if (!other->closed_) other->takeBackKey();
}

void LevelUpPopup::describe(Describe& t) {
  using L = LevelUpPopup;
  t.members<&L::confettiTransform, &L::username, &L::level, &L::rewardCoin, &L::avatar, &L::shineImage,
            &L::background, &L::coinHolder>()
      .handlers<&L::OnClose, &L::OnShare>();
}

// ---- The manager

void LevelUpManager::ShowLevelUpPoppup(int rewardedCoins, Action onClose) {
  closeAction_ = std::move(onClose);
  // Name, level and look are read from the local player here, so the model must already hold the
  // new level when this is called.
  HierarchyUtils::Duplicate(*levelUpPopup, *node().root())
      .need<LevelUpPopup>()
      .Setup(player().username, player().level, *player().avatar, rewardedCoins,
             {this, &LevelUpManager::ClosePopup}, {this, &LevelUpManager::Share});
  LogLevelUp(rewardedCoins);
}

void LevelUpManager::Share() {
  const std::string path = Files::dataFolder() + "/image.png";
  // The callback holds its own copy of the path, so it doesn't depend on this call still running.
  Screenshot::CaptureScreenshot(*this, 0.1f, path, [path] { Invitation::ShareLevel(path); });
}

void LevelUpManager::LogLevelUp(int rewardedCoins) {
  AnalyticsManager::LogParamedEvent("LvlUp Event", {{"UserID", player().id},
                                                    {"toLevel", player().level},
                                                    {"Rewarded Coin", rewardedCoins},
                                                    {"CurrentCoin", player().coin->amount},
                                                    {"Current Pvp Score", player().score}});
  // Compares for equality: a jump from 4 to 6 logs no milestone.
  if (player().level == 10) AnalyticsManager::LogMilestone("Level 10", true);
  if (player().level == 5) AnalyticsManager::LogMilestone("Level 5", true);
}

void LevelUpManager::describe(Describe& t) { t.members<&LevelUpManager::levelUpPopup>(); }

}  // namespace velmora
