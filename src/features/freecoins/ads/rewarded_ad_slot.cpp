/*
 * Takes a rewarded video from loading to its outcome. Earning the reward merely sets a flag; the
 * decision falls when the ad closes, where the flag picks between success and failure.
 */
#include "features/freecoins/ads/rewarded_ad_slot.h"

#include "core/localization.h"

namespace velmora {

void RewardedAdSlot::RequestNewAd() {
  isRewarded_ = false;
  rewardedAd_ = std::make_unique<FullScreenAd>(FullScreenAd::Kind::Rewarded, adUnitId);
  rewardedAd_->closed = {this, &RewardedAdSlot::Ad_OnClosed};
  rewardedAd_->failedToShow = {this, &RewardedAdSlot::Ad_OnFailedToShow};
  rewardedAd_->earnedReward = {this, [](RewardedAdSlot& slot, double amount) {
                                 // An amount of 0 leaves the flag unset, and closing then counts
                                 // as skipped.
                                 if (amount > 0) slot.isRewarded_ = true;
                               }};
  rewardedAd_->load();
}

// The reward must reach the player even when the screen that asked for the video is closed by then.
void RewardedAdSlot::SetShowCallbacks(Action onSuccess, AdFailure onFailure) {
  onSuccess_ = onSuccess.pinned();
  onFailure_ = onFailure.pinned();
}

void RewardedAdSlot::Ad_OnClosed() {
  // The outcome and the callbacks are taken out first, since RequestNewAd clears the flag and a
  // callback may already set new ones for the next video.
  const bool rewarded = isRewarded_;
  const Action onSuccess = std::exchange(onSuccess_, {});
  const AdFailure onFailure = std::exchange(onFailure_, {});
  RequestNewAd();
  if (rewarded)
    onSuccess();
  else
    onFailure(Localization::GetText("Video_Ad_Skipped"), AdFailureReason::AD_NotCompletelyWatched);
}

void RewardedAdSlot::Ad_OnFailedToShow(const std::string& error) {
  onSuccess_ = {};
  std::exchange(onFailure_, {})(error, AdFailureReason::AdFailed);
}

}  // namespace velmora
