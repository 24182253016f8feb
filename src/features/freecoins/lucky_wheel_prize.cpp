/*
 * Shows a won prize in a popup and reveals it step by step. Open clones the scene and hands the
 * prize to Setup, which fills in the texts and the picture, plays a sound and starts the routine
 * that brings the parts in one after another, while update keeps the glow turning. The server's
 * message waits in the closing callback, so it comes up after the popup has closed.
 */
#include "features/freecoins/lucky_wheel_prize.h"

#include <array>

#include "content/asset_update_manager.h"
#include "core/clock.h"
#include "core/localization.h"
#include "engine/describe.h"
#include "engine/scene_file.h"
#include "ui/animation_lib.h"
#include "ui/popup_view.h"
#include "ui/scene_navigator.h"
#include "ui/sound_manager.h"

namespace velmora {

static const Registered<LuckyWheelPrizePopup> type("LuckyWheelPrizePopup");

void ShowPicture(const LuckySpinPrize& prize, Image& image) {
  // Parse fills at most one of the two paths, so a prize with a URL passes an empty path here and
  // gets its picture from the next call.
  image.setPicture(prize.iconPath);
  if (!prize.imageUrl.empty()) AssetUpdateManager::Instance().LoadAndSetTexture(prize.imageUrl, &image);
}

void LuckyWheelPrizePopup::Open(const LuckySpinPrize& prize, const Json& message) {
  // The message is captured by value because this callback runs long after the caller's reference
  // may have gone.
  const auto closed = [message] {
    if (message.empty()) return;
    PopupView::Open({.title = message["title"].toText(""),
                     .message = message["message"].toText(""),
                     .buttons = {Localization::GetText("OK")}});
  };
  if (auto* popup = SceneNavigator::OpenClonedPopup<LuckyWheelPrizePopup>(
          SceneFile::shared("lucky_wheel_prize"), nullptr, closed))
    popup->Setup(prize);
}

void LuckyWheelPrizePopup::Setup(const LuckySpinPrize& prize) {
  // Hearts are told apart by the text of the amount: "1" gives One_Heart, "3" gives Few_Hearts. A
  // type that is not in this table leaves the label's key as it is.
  const std::pair<const char*, const char*> kinds[] = {
      {"coin", "Coin"},
      {"heart", prize.description == "1" ? "One_Heart" : "Few_Hearts"},
      {"booster", "Booster_Title"},
      {"unlimited_game", "Unlimited_Game"}};
  for (const auto& [kind, key] : kinds)
    if (prize.type == kind) prizeKind->setKey(key);
  luckySpinPrizeAmount->setText(prize.description);
  ShowPicture(prize, *luckySpinPrizeImage);
  SoundManager::Instance().PlayAudioOnce(SoundManager::LEVEL_UP_SOUND);
  start(ShowParts());
}

Routine LuckyWheelPrizePopup::ShowParts() {
  constexpr float kDuration = 0.4f;
  const std::array<Ref<Node>, 4> parts{firstRewardGroup, luckySpinPrizeImage->node(), rewardPanelConfetti,
                                       rewardPanelGlow};
  for (const auto& part : parts) {
    if (part == rewardPanelConfetti) fireWorksParticle->setActive(true);
    part->setActive(true);
    AnimationLib::AnimatePopupOpening(*part, {}, kDuration, Ease::OutBack);
    // Waits as long as the animation takes, so a part begins when the one before it has finished:
    // with 0.4 seconds apiece the confetti starts after 0.8 seconds and the glow after 1.2.
    co_await seconds(kDuration);
  }
}

void LuckyWheelPrizePopup::update() {
  rewardPanelGlow->setTurn(rewardPanelGlow->turn() + 30 * static_cast<float>(Clock::frame()));
}

void LuckyWheelPrizePopup::ClosePrizePopup() { SceneNavigator::BackFrom(*this); }

void LuckyWheelPrizePopup::describe(Describe& t) {
  using P = LuckyWheelPrizePopup;
  t.members<&P::firstRewardGroup, &P::rewardPanelConfetti, &P::rewardPanelGlow, &P::fireWorksParticle,
            &P::luckySpinPrizeImage, &P::luckySpinPrizeAmount, &P::prizeKind>()
      .handlers<&P::ClosePrizePopup>();
}

}  // namespace velmora
