/*
 * Fills the panel from the ad that AdsManager gives for the place. The view holds a share of that
 * ad, so what is drawn and what Follow acts on stay the same ad until the next refresh.
 */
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
  using N = NativeAdView;
  // RefreshAd tests just the optional ones before it uses them, so a layout can't do without the
  // panel.
  t.members<&N::nativeAdZone, &N::adNativePanel>()
      .optional<&N::adIcon, &N::adChoices, &N::adHeadline, &N::adCallToAction, &N::adBody>()
      .handlers<&N::Follow>();
}

}  // namespace velmora
