#pragma once
#include "engine/image.h"
#include "engine/label.h"
#include "platform/ads.h"

namespace velmora {

// Draws the native ad of a place in the game. While there is none its panel is hidden, and it keeps asking.
class NativeAdView : public Component {
 public:
  std::string nativeAdZone;  // as the settings call the place, such as "gameExit"
  Ref<Node> adNativePanel;
  Ref<Image> adIcon, adChoices;
  Ref<Label> adHeadline, adCallToAction, adBody;

  void Follow();  // a tap on the panel

  void enabled() override { RefreshAd(); }
  void update() override {
    if (!nativeAd_) RefreshAd();
  }
  static void describe(Describe& t);

 private:
  void RefreshAd();

  std::shared_ptr<const NativeAd> nativeAd_;
};

}  // namespace velmora
