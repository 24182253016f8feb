#pragma once
#include "core/log.h"
#include "platform/ads.h"

namespace velmora {

// One native ad for a place in the game, loaded once and shown by every screen that has the place.
class NativeAdItem : public Object {
 public:
  explicit NativeAdItem(std::string adUnitId) : adUnitId(std::move(adUnitId)) {}

  const std::string adUnitId;
  std::shared_ptr<const NativeAd> nativeAd;  // none until it is loaded

  void RequestNativeAd() {
    NativeAd::load(adUnitId, {this, [](NativeAdItem& item, auto ad) { item.nativeAd = ad; }},
                   [](const std::string& error) { Log::warning("No native ad: " + error); });
  }
};

}  // namespace velmora
