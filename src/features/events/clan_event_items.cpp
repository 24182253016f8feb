/*
 * Turns two clan notices into inbox items: an invitation, which the player accepts or rejects, and
 * a removal, which is only told. ParseEvent comes first, as it sets the type and id by which the
 * inbox recognises an event it already has. Both answers to an invitation go through sendAnswer,
 * which removes the request once the server has replied.
 */
#include "features/events/clan_event_items.h"

#include "config/server_paths.h"
#include "core/localization.h"
#include "core/push_event_type.h"
#include "core/utils.h"
#include "model/local_player.h"
#include "ui/app_link.h"
#include "ui/theme_colors.h"

namespace velmora {

using Localization::GetText;

void ClanInvitationEventModel::ParseEvent(const Json& event) {
  const Json& data = unwrap(event);
  player_.ParseUser(data["player"]);
  clan_.ParseClanData(data["clan"]);
  eventType = PushEventType::PLAYER_CLAN_GOT_INVITED;
  eventId = clan_.id;
}

// Membership of any clan settles the invitation, not just of the one that sent it.
bool ClanInvitationEventModel::IsSettled() const { return LocalPlayer::GetInstance().HasClan(); }

RequestCellContent ClanInvitationEventModel::GetCell() {
  // Needs a request that a shared_ptr already owns. The cast is there because shared_from_this
  // returns the base type.
  auto me = std::static_pointer_cast<ClanInvitationEventModel>(shared_from_this());
  return {.title = player_.username,
          .description = GetText("PLAYER_CLAN_GOT_INVITEDـEVENT",
                                 {{"$$inviter", player_.username}, {"$$id", clan_.title}}),
          .note = GetText("do_you_want_join_clan"),
          .accept = {me, &ClanInvitationEventModel::AcceptInvitation},
          .reject = {me, &ClanInvitationEventModel::RejectInvitation}};
}

void ClanInvitationEventModel::AcceptInvitation() {
  // The clan is captured by copy, so the join doesn't reach back into this request.
  auto join = [clan = clan_](Reply success, Reply failure) {
    clan.Join(JoinRequestSource::INVITATION, "", success, failure);
  };
  sendAnswer(join, [](const Json&) { appLink.reloadClan(); });
}

void ClanInvitationEventModel::RejectInvitation() {
  // Nothing is left to do on success, since sendAnswer itself takes the request out of the inbox.
  sendAnswer(ServerPaths::clanReject, {{"clan_id", clan_.id}}, "RejectInvite", [](const Json&) {});
}

// The notice's own id tells two removals by the same leader apart.
bool ClanKickEventModel::ParseEvent(const Json& event) {
  eventType = PushEventType::Player_Clan_kicked;
  const AbstractPlayer kicker(event["kicker"]);
  // Without an id of its own the notice takes the kicker's, and a second such notice from that
  // player then counts as the same event.
  eventId = event["event_id"].toInt64(kicker.id);
  createdAt = event["created_at"].toInt64(Utils::LocalNowSeconds());
  opponentName = kicker.username;
  messageKey = "kick";
  color = ThemeColors::GetBlue(6);
  return true;
}

std::string ClanKickEventModel::GetNameText() const {
  return GetText("Clan_Kicked_By", {{"$$kicker", opponentName}});
}

}  // namespace velmora
