#pragma once
#include "net/form.h"
#include "platform/ads.h"

namespace velmora {

// Keeps one interstitial ready for a place in the game, and reports what players do with it.
class InterstitialAdSlot : public Object {
 public:
  InterstitialAdSlot(std::string zoneId, std::string adUnitId);

  const std::string zoneId, adUnitId;

  // Without a loaded ad it asks for another one and is finished at once.
  void Show(Action finishCallback, Action leavingAppCallback);

 private:
  void RequestInterstitial();
  void Opening();
  void Closed();
  void LeavingApp();
  Form parameters() const;
  int millisecondsOpen() const;

  std::unique_ptr<FullScreenAd> interstitialAd_;
  Action finish_, leaving_;
  double openedAt_ = 0;  // Unix milliseconds
  bool isUserClicked_ = false;
};

}  // namespace velmora
