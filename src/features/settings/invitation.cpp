/*
 * Fills localized invitation texts with the local player's name and code and hands them to the
 * share sheet, alone or with a picture.
 */
#include "features/settings/invitation.h"

#include "analytics/analytics_manager.h"
#include "config/market_links.h"
#include "core/localization.h"
#include "model/local_player.h"
#include "platform/share_sheet.h"

namespace velmora {
namespace {

std::string fromPlayer(const char* key) {
  const auto& me = LocalPlayer::GetInstance();
  // The text of the key carries these placeholders, so a translation can put them in any order.
  return Localization::GetText(key, {{"$$username", me.username},
                                     {"$$invitedCode", me.invitationCode},
                                     {"$$appLink", MarketLinks::ShareLink}});
}

}  // namespace

void Invitation::Share() {
  const auto& me = LocalPlayer::GetInstance();
  AnalyticsManager::LogParamedEvent("InviteInit", {{"PlayerID", me.id},
                                                   {"PlayerLVL", me.level},
                                                   {"PlayerCOINS", me.coin->amount},
                                                   {"Via", "SocialMedia"}});
  ShareSheet::share(fromPlayer("Social_Invite_Message"));
}

void Invitation::ShareScreenshot(const std::string& file) {
  // The download link gets a line of its own below the text, apart from the share link that the
  // text itself may hold.
  ShareSheet::share(fromPlayer("Sharing_Message") + "\n" + MarketLinks::DownloadLink, file);
}

}  // namespace velmora
