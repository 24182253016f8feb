/*
 * Declares the advert card, whose visible parts are filled by open() and kept up to date by
 * update() through showTime().
 */
#pragma once
#include "engine/image.h"
#include "engine/label.h"
#include "platform/ads.h"
#include "platform/system_window.h"

namespace velmora {

// A full-screen advert on the screen.
class AdCard : public SystemWindow {
 public:
  Ref<Image> picture, countdownRing;
  Ref<Label> headline, body, callToAction, countdown, note;
  Ref<Node> closeButton;

  static void open(FullScreenAd& ad, const NativeAd& advert);

  void Follow();
  void Close() override;
  void back() override {
    // While the button is hidden, going back does nothing, so an interstitial can't be skipped
    // before its time.
    if (closeButton->active()) Close();
  }

  void started() override;
  void update() override;
  static void describe(Describe& t);

 private:
  void showTime();

  Ref<FullScreenAd> ad_;
  NativeAd advert_;
  bool rewarded_ = false, closing_ = false;
  // left_ runs from whole_ down to 0; their quotient fills the ring.
  float whole_ = 0, left_ = 0;  // seconds
};

}  // namespace velmora
