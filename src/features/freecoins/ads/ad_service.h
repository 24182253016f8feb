#pragma once
#include <memory>
#include <string>

#include "engine/action.h"
#include "platform/ads.h"

namespace velmora {

// Why a rewarded video brought no reward.
enum class AdFailureReason { AdFailed, AD_Unavailable, AD_NotCompletelyWatched };

// Gets a message for the player.
using AdFailure = Callback<const std::string&, AdFailureReason>;

// Ads by their place in the game. Rewarded and native places go by their unit at the ad network,
// interstitials by their name (see AdPlacementIds).
class AdService {
 public:
  virtual ~AdService() = default;
  virtual void Initialize() = 0;             // ads come later
  virtual bool IsInitialized() const = 0;    // it can be asked
  virtual void RequestForRewardedVideo() {}  // a hint that one will be wanted
  virtual bool IsRewardedVideoAvailable(const std::string& zoneId) const = 0;
  virtual bool IsBannerAvailable(const std::string& zoneId) const = 0;
  virtual std::shared_ptr<const NativeAd> GetBanner(const std::string& zoneId) const = 0;
  virtual void ShowRewardedVideo(Action onReward, AdFailure onFailure, const std::string& zoneId) = 0;
  virtual void ShowInterstitial(const std::string& zoneId, Action finishCallback,
                                Action leavingAppCallback) = 0;
};

}  // namespace velmora
