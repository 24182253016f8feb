#pragma once
#include "engine/image.h"
#include "engine/input.h"
#include "engine/label.h"
#include "platform/ads.h"

namespace velmora {

// A full-screen advert on the screen, above everything of the game. It takes the back key while it is there.
class AdCard : public Component, public Typed {
 public:
  Ref<Image> picture, countdownRing;
  Ref<Label> headline, body, callToAction, countdown, note;
  Ref<Node> closeButton;

  static void open(FullScreenAd& ad, const NativeAd& advert);

  void Follow();
  void Close();

  void started() override;
  void update() override;
  void typed(std::string_view) override {}
  bool key(Key key) override;
  void focusLost() override;
  static void describe(Describe& t);

 private:
  void showTime();

  Ref<FullScreenAd> ad_;
  NativeAd advert_;
  bool rewarded_ = false;
  float whole_ = 0, left_ = 0;  // seconds
};

}  // namespace velmora
