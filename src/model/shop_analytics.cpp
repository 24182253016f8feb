/*
 * Describes the signed-in player for analytics and logs shop visits with it. Coins are read at the
 * time of the call, and a visit carries them as both PlayerCurrentCoin and CoinStock.
 */
#include "model/shop_analytics.h"

#include "analytics/analytics_manager.h"
#include "model/local_player.h"

namespace velmora {

Form ShopAnalytics::Customer() {
  const LocalPlayer& me = LocalPlayer::GetInstance();
  return {{"PlayerId", me.id}, {"PlayerLvl", me.level}, {"PlayerCurrentCoin", me.coin->amount}};
}

void ShopAnalytics::LogVisit(const char* event, const char* clickFrom) {
  AnalyticsManager::LogParamedEvent(
      event,
      Customer().add("ClickFrom", clickFrom).add("CoinStock", LocalPlayer::GetInstance().coin->amount));
}

}  // namespace velmora
