#pragma once
#include <vector>

#include "config/ad_placement_ids.h"
#include "features/freecoins/ads/interstitial_ad_slot.h"
#include "features/freecoins/ads/native_ad_item.h"
#include "features/freecoins/ads/rewarded_ad_slot.h"

namespace velmora {

// The ads of the ad network: one slot for each place in the game that the server has switched on. The slots
// are there when the network has started.
class AdProviderService : public AdService, public Object {
 public:
  void Initialize() override;
  bool IsInitialized() const override { return initialized_; }
  bool IsRewardedVideoAvailable(const std::string& zoneId) const override;
  bool IsBannerAvailable(const std::string& zoneId) const override;
  std::shared_ptr<const NativeAd> GetBanner(const std::string& zoneId) const override;
  void ShowRewardedVideo(Action onReward, AdFailure onFailure, const std::string& zoneId) override;
  void ShowInterstitial(const std::string& zoneId, Action finishCallback, Action leavingAppCallback) override;

 private:
  void HandleInitializationCompletion();

  bool initialized_ = false;
  std::vector<AdUnitEntry> interstitialUnits_;
  std::vector<std::unique_ptr<RewardedAdSlot>> rewardedSlots_;
  std::vector<std::unique_ptr<NativeAdItem>> nativeItems_;
  std::vector<std::unique_ptr<InterstitialAdSlot>> interstitialSlots_;
};

}  // namespace velmora
