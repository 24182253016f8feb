#pragma once
#include "features/freecoins/ads/ad_service.h"

namespace velmora {

// The one door to ads: rewarded videos, interstitials between screens, and native ads inside them. Signing in
// loads the ads anew, since the server's switches may have changed.
class AdsManager : public Component {
 public:
  static AdsManager& Instance();

  std::string CurrentAdService;  // where the ads come from, for reports; empty when that isn't known

  void LoadAdService();
  void RequestForRewardedVideo();
  // One of the two is called, perhaps at once.
  void ShowRewardedVideo(Action onReward, AdFailure onFailure, const std::string& zoneId);
  // `finishCallback` runs when the player goes on; neither runs for a place that is switched off.
  void ShowInterstitial(const std::string& zoneId, Action finishCallback = {},
                        Action leavingAppCallback = {});
  std::shared_ptr<const NativeAd> GetNativeBanner(
      const std::string& zoneId) const;  // none while there is no ad

  void started() override;

 private:
  std::unique_ptr<AdService> adService_;
};

}  // namespace velmora
