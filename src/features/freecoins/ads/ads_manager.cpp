/*
 * Stands between the game and the ad service. It owns the current service and checks that it has
 * started, and for videos and native ads that one is there, before it passes a request on. A video
 * that can't be had goes to `onFailure` at once, a native ad comes back as null, and an
 * interstitial is dropped.
 */
#include "features/freecoins/ads/ads_manager.h"

#include "core/localization.h"
#include "engine/stage.h"
#include "features/freecoins/ads/ad_provider_service.h"

namespace velmora {

AdsManager& AdsManager::Instance() {
  static Ref<AdsManager> instance;
  if (!instance) instance = Stage::get().single<AdsManager>("AdsManagerObject");
  return *instance;
}

void AdsManager::started() {
  if (!adService_) LoadAdService();
}

void AdsManager::LoadAdService() {
  // A service from an earlier call is destroyed here together with its slots, and the new one
  // counts as not initialized until its network has started.
  adService_ = std::make_unique<AdProviderService>();
  adService_->Initialize();
}

void AdsManager::RequestForRewardedVideo() {
  if (adService_) adService_->RequestForRewardedVideo();
}

void AdsManager::ShowRewardedVideo(Action onReward, AdFailure onFailure, const std::string& zoneId) {
  if (!adService_ || !adService_->IsInitialized())
    return onFailure(Localization::GetText("Ad_Service_Not_Initialized"), AdFailureReason::AdFailed);
  if (!adService_->IsRewardedVideoAvailable(zoneId))
    return onFailure(Localization::GetText("No_Ad_To_Play"), AdFailureReason::AD_Unavailable);
  adService_->ShowRewardedVideo(onReward, onFailure, zoneId);
}

void AdsManager::ShowInterstitial(const std::string& zoneId, Action finishCallback,
                                  Action leavingAppCallback) {
  if (adService_ && adService_->IsInitialized())
    adService_->ShowInterstitial(zoneId, finishCallback, leavingAppCallback);
}

std::shared_ptr<const NativeAd> AdsManager::GetNativeBanner(const std::string& zoneId) const {
  const bool available = adService_ && adService_->IsInitialized() && adService_->IsBannerAvailable(zoneId);
  return available ? adService_->GetBanner(zoneId) : nullptr;
}

}  // namespace velmora
