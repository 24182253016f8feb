#pragma once
#include "features/freecoins/ads/ad_service.h"

namespace velmora {

// Keeps one rewarded video ready for a place in the game. After each that was shown it loads the next.
class RewardedAdSlot : public Object {
 public:
  explicit RewardedAdSlot(std::string adUnitId) : adUnitId(std::move(adUnitId)) {}

  const std::string adUnitId;

  void RequestNewAd();
  bool IsLoaded() const { return rewardedAd_ && rewardedAd_->loaded(); }
  void SetShowCallbacks(Action onSuccess, AdFailure onFailure);
  void ShowAd() { rewardedAd_->show(); }

 private:
  void Ad_OnClosed();
  void Ad_OnFailedToShow(const std::string& error);

  std::unique_ptr<FullScreenAd> rewardedAd_;
  bool isRewarded_ = false;
  Action onSuccess_;
  AdFailure onFailure_;
};

}  // namespace velmora
