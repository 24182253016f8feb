#include "features/freecoins/ads/native_ad_view.h"

#include "core/settings.h"
#include "engine/describe.h"
#include "features/freecoins/ads/ads_manager.h"

namespace velmora {

static const Registered<NativeAdView> type("NativeAdView");

void NativeAdView::RefreshAd() {
  nativeAd_ = AdsManager::Instance().GetNativeBanner(Settings::text("ads." + nativeAdZone));
  adNativePanel->setActive(nativeAd_ != nullptr);
  if (!nativeAd_) return;
  if (adIcon) adIcon->setTexture(nativeAd_->icon);
  if (adChoices) adChoices->setTexture(nativeAd_->choicesLogo);
  if (adHeadline) adHeadline->setText(nativeAd_->headline);
  if (adBody) adBody->setText(nativeAd_->body);
  if (adCallToAction) adCallToAction->setText(nativeAd_->callToAction);
}

void NativeAdView::Follow() {
  if (nativeAd_) nativeAd_->follow();
}

void NativeAdView::describe(Describe& t) {
  t.field<&NativeAdView::nativeAdZone>("nativeAdZone")
      .field<&NativeAdView::adNativePanel>("adNativePanel")
      .optional<&NativeAdView::adIcon>("adIcon")
      .optional<&NativeAdView::adChoices>("adChoices")
      .optional<&NativeAdView::adHeadline>("adHeadline")
      .optional<&NativeAdView::adCallToAction>("adCallToAction")
      .optional<&NativeAdView::adBody>("adBody")
      .handler<&NativeAdView::Follow>("Follow");
}

}  // namespace velmora
