/*
 * Puts together invitation texts from the player's data and hands them to other programs. Share,
 * Mail and Sms first log the way that was chosen. Mail and Sms then go through write, which falls
 * back on the share sheet; the others open that sheet directly, with a picture.
 */
#include "ui/invitation.h"

#include "analytics/analytics_manager.h"
#include "config/market_links.h"
#include "core/localization.h"
#include "core/text/text.h"
#include "model/local_player.h"
#include "platform/links.h"
#include "platform/share_sheet.h"

namespace velmora {
namespace {

std::string fromPlayer(const char* key) {
  const auto& me = LocalPlayer::GetInstance();
  return Localization::GetText(key, {{"$$username", me.username},
                                     {"$$invitedCode", me.invitationCode},
                                     {"$$appLink", MarketLinks::ShareLink}});
}

// Where no program writes such letters the player sends the text another way.
void write(const std::string& letter, const char* key) {
  const std::string text = fromPlayer(key);
  if (!Links::open(letter + percentEncoded(text))) ShareSheet::share(text);
}

// Runs before anything opens, so it counts attempts and not invitations sent.
void LogInviteInit(const char* via) {
  const auto& me = LocalPlayer::GetInstance();
  AnalyticsManager::LogParamedEvent(
      "InviteInit",
      {{"PlayerID", me.id}, {"PlayerLVL", me.level}, {"PlayerCOINS", me.coin->amount}, {"Via", via}});
}

}  // namespace

void Invitation::Share() {
  LogInviteInit("SocialMedia");
  ShareSheet::share(fromPlayer("Social_Invite_Message"));
}

void Invitation::Mail() {
  LogInviteInit("Email");
  write("mailto:?subject=" + percentEncoded(Localization::GetText("App_Name")) + "&body=",
        "Email_Invite_Message");
}

void Invitation::Sms() {
  LogInviteInit("SMS");
  write("sms:?body=", "Sms_Invite_Message");
}

void Invitation::ShareScreenshot(const std::string& file, const std::string& link) {
  ShareSheet::share(fromPlayer("Sharing_Message") + "\n" + link, file);
}

void Invitation::ShareClan(const std::string& clan, const std::string& file) {
  const auto& me = LocalPlayer::GetInstance();
  // Doesn't use fromPlayer, which has no place for the clan's name; the download link follows
  // after a space.
  ShareSheet::share(
      Localization::GetText(
          "Sharing_Message_For_Clan_Invitation",
          {{"$$username", me.username}, {"$$clan", clan}, {"$$invitedCode", me.invitationCode}}) +
          " " + MarketLinks::DownloadLink,
      file);
}

void Invitation::ShareLevel(const std::string& file) {
  const std::string level = std::to_string(LocalPlayer::GetInstance().level);
  // Only the level is filled in; no code or link is added here.
  ShareSheet::share(Localization::GetText("Level_Up_Share_Message", {{"$$value", level}}), file);
}

}  // namespace velmora
