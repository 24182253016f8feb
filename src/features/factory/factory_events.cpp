/*
 * Puts the player's id, the given categories, the level, the coins and the screen of origin into
 * one form, in that order, and logs it.
 */
#include "features/factory/factory_events.h"

#include "analytics/analytics_manager.h"
#include "model/local_player.h"

namespace velmora {

void LogFactoryEvent(const std::string& event, const std::string& sourceState, const Form& categories) {
  const auto& me = LocalPlayer::GetInstance();
  Form form{{"UserID", me.id}};
  for (const auto& [name, id] : categories.fields()) form.add(name, id);
  form.add("PlayerLVL", me.level).add("PlayerCoins", me.coin->amount).add("FromScene", sourceState);
  AnalyticsManager::LogParamedEvent(event, form);
}

}  // namespace velmora
