/*
 * Wraps a request for a rewarded video in its reports and messages. AdsManager gets two closures:
 * the one for success reports and then runs the caller's action, the one for failure reports two
 * of the three reasons and shows the message for all of them.
 */
#include "features/freecoins/ads/rewarded_video.h"

#include "analytics/analytics_manager.h"
#include "features/freecoins/ads/ads_manager.h"
#include "model/local_player.h"
#include "ui/popup_view.h"

namespace velmora {

void RewardedVideo::Watch(const std::string& unitId, const std::string& reward, const std::string& screen,
                          Action onWatched) {
  // Copies the strings, as the video outlasts this call, but reads the player when an event is
  // reported, so level and coins are those of that moment.
  const auto report = [=](const char* event) {
    const auto& me = LocalPlayer::GetInstance();
    Form parameters{{"PlayerID", me.id},
                    {"PlayerLVL", me.level},
                    {"PlayerCoins", me.coin->amount},
                    {"RewardForAD", reward},
                    {"FromScene", screen}};
    const auto& source = AdsManager::Instance().CurrentAdService;
    if (!source.empty()) parameters.add("ADSource", source);
    AnalyticsManager::LogParamedEvent(event, parameters);
  };
  const auto watched = [report, onWatched = onWatched.pinned()] {
    report("ADWatched");
    AnalyticsManager::LogMilestone("AdWatched");
    AnalyticsManager::LogMilestone("FirstAdWatched", true);
    onWatched();
  };
  const auto failed = [report](const std::string& message, AdFailureReason reason) {
    if (reason == AdFailureReason::AD_Unavailable) report("AD_Unavailable");
    if (reason == AdFailureReason::AD_NotCompletelyWatched) report("AD_NotCompletelyWatched");
    tell("Error", message);
  };
  AdsManager::Instance().ShowRewardedVideo(watched, failed, unitId);
}

}  // namespace velmora
