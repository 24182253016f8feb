#include "features/settings/invitation.h"

#include "analytics/analytics_manager.h"
#include "config/market_links.h"
#include "core/localization.h"
#include "core/text.h"
#include "model/local_player.h"
#include "platform/share_sheet.h"

namespace velmora {

void Invitation::Share() {
  const auto& me = LocalPlayer::GetInstance();
  AnalyticsManager::LogParamedEvent(
      "InviteInit",
      {{"PlayerID", me.id}, {"PlayerLVL", me.level}, {"PlayerCOINS", me.coin->amount}, {"Via", "SocialMedia"}});
  std::string text = Localization::GetText("Social_Invite_Message");
  replaceAll(text, "$$username", me.username);
  replaceAll(text, "$$invitedCode", me.invitationCode);
  replaceAll(text, "$$appLink", MarketLinks::ShareLink);
  ShareSheet::share(text);
}

}  // namespace velmora
