#include "features/settings/invitation.h"

#include "analytics/analytics_manager.h"
#include "config/market_links.h"
#include "core/localization.h"
#include "core/text.h"
#include "model/local_player.h"
#include "platform/share_sheet.h"

namespace velmora {
namespace {

std::string fromPlayer(const char* key) {
  const auto& me = LocalPlayer::GetInstance();
  std::string text = Localization::GetText(key);
  replaceAll(text, "$$username", me.username);
  replaceAll(text, "$$invitedCode", me.invitationCode);
  return text;
}

}  // namespace

void Invitation::Share() {
  const auto& me = LocalPlayer::GetInstance();
  AnalyticsManager::LogParamedEvent(
      "InviteInit",
      {{"PlayerID", me.id}, {"PlayerLVL", me.level}, {"PlayerCOINS", me.coin->amount}, {"Via", "SocialMedia"}});
  std::string text = fromPlayer("Social_Invite_Message");
  replaceAll(text, "$$appLink", MarketLinks::ShareLink);
  ShareSheet::share(text);
}

void Invitation::ShareScreenshot(const std::string& file) {
  ShareSheet::share(fromPlayer("Sharing_Message") + "\n" + MarketLinks::DownloadLink, file);
}

}  // namespace velmora
