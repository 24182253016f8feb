/*
 * Carries an interstitial from loading to closing. The constructor already asks for an ad; Show
 * keeps the two callbacks and hands over to the platform, whose events drive the rest: opening
 * notes the time, leaving the app counts as a click, and closing reports, loads the next ad and
 * lets the game go on. The finish callback is taken out of its field before it is called, so one
 * showing can't run it twice.
 */
#include "features/freecoins/ads/interstitial_ad_slot.h"

#include <algorithm>
#include <limits>

#include "analytics/analytics_manager.h"
#include "core/debug_log.h"
#include "core/utils.h"
#include "model/local_player.h"

namespace velmora {

InterstitialAdSlot::InterstitialAdSlot(std::string zoneId, std::string adUnitId)
    : zoneId(std::move(zoneId)), adUnitId(std::move(adUnitId)) {
  RequestInterstitial();
}

void InterstitialAdSlot::RequestInterstitial() {
  isUserClicked_ = false;
  interstitialAd_ = std::make_unique<FullScreenAd>(FullScreenAd::Kind::Interstitial, adUnitId);
  interstitialAd_->failedToLoad = [](const std::string& error) {
    DebugLog::LogError("Problem occured in loading interstitial ad : " + error);
  };
  interstitialAd_->opening = {this, &InterstitialAdSlot::Opening};
  interstitialAd_->closed = {this, &InterstitialAdSlot::Closed};
  interstitialAd_->leavingApp = {this, &InterstitialAdSlot::LeavingApp};
  interstitialAd_->failedToShow = {this, [](InterstitialAdSlot& slot) { std::exchange(slot.finish_, {})(); }};
  interstitialAd_->load();
}

void InterstitialAdSlot::Show(Action finishCallback, Action leavingAppCallback) {
  if (!interstitialAd_->loaded()) {
    RequestInterstitial();
    return finishCallback();
  }
  finish_ = finishCallback.pinned();
  leaving_ = leavingAppCallback.pinned();
  interstitialAd_->show();
}

void InterstitialAdSlot::Opening() {
  openedAt_ = Utils::UtcNowMilliseconds();
  AnalyticsManager::LogParamedEvent("InterstitialAD Shown", parameters());
}

void InterstitialAdSlot::Closed() {
  AnalyticsManager::LogParamedEvent(
      "InterstitialAD Closed",
      parameters().add("TimeToClose", millisecondsOpen()).add("IsUserClicked", isUserClicked_));
  // The report above has to come first, because RequestInterstitial clears `isUserClicked_`. The
  // callback runs last, when the slot is already set up for its next ad.
  const Action finish = std::exchange(finish_, {});
  leaving_ = {};
  RequestInterstitial();
  finish();
}

void InterstitialAdSlot::LeavingApp() {
  isUserClicked_ = true;
  AnalyticsManager::LogParamedEvent("InterstitialAD Clicked",
                                    parameters().add("TimeToClick", millisecondsOpen()));
  leaving_();
}

Form InterstitialAdSlot::parameters() const {
  const auto& player = LocalPlayer::GetInstance();
  return {{"PlayerID", player.id},
          {"PlayerLVL", player.level},
          {"PlayerCoins", player.coin->amount},
          {"ADPlace", zoneId},
          {"ADSource", "Velmora Ads"}};
}

int InterstitialAdSlot::millisecondsOpen() const {
  // The bounds keep the cast within int. With `openedAt_` still 0 the difference would be the
  // whole Unix time, and it becomes 2147483647; it is negative when the clock has been set back.
  constexpr double kMost = std::numeric_limits<int>::max();
  return static_cast<int>(std::clamp(Utils::UtcNowMilliseconds() - openedAt_, -kMost, kMost));
}

}  // namespace velmora
