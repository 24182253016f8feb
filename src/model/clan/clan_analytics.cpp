/*
 * Turns what happens in clans into analytics events, each a name with a list of parameters. Some
 * functions get the clan as an argument, while others look up the signed-in player's clan through
 * the helpers at the moment of the call. For those the time of the call matters: creation has to
 * be reported once LocalPlayer has the clan, and leaving while it still has it. Join requests,
 * accepted members and random games also log a milestone.
 */
#include "model/clan/clan_analytics.h"

#include "analytics/analytics_manager.h"
#include "config/server_flags.h"
#include "model/local_player.h"

namespace velmora::ClanAnalytics {

namespace {

using AnalyticsManager::LogParamedEvent;

const LocalPlayer& me() { return LocalPlayer::GetInstance(); }
// Without a clan the id is 0, and so is the score below; the event is sent all the same.
int64_t ownClan() { return me().clan ? me().clan->id : 0; }
int ownClanScore() { return me().clan ? me().clan->score : 0; }

// One event for each changed field, so an edit of three fields sends three.
void logEditedField(const char* field) {
  LogParamedEvent("EditClanInfo", {{"ClanID", ownClan()}, {"ChangedInfoField", field}});
}

}  // namespace

// Takes the clan that is asked, because the player isn't a member of it yet and ownClan() would
// give another id or 0.
void LogJoinRequest(const AbstractClanModel& clan, JoinRequestSource source, const std::string& privacyType) {
  LogParamedEvent("ClanJoin Request", {{"RequestScene", nameOf(source)},
                                       {"ClanPrivacy", privacyType},
                                       {"PlayerID", me().id},
                                       {"clan_id", clan.id}});
  // Logged for the request itself, whether or not the clan's leaders still have to agree.
  AnalyticsManager::LogMilestone("ClanJoin");
}

void LogClanLoad(const ClanModel& clan) {
  // May be null when the player isn't found among the members; then the role is empty and
  // "ReadyForNextGame" is false.
  const auto member = clan.Me();
  LogParamedEvent("ClanLoad", {{"Role", member ? nameOf(member->role) : ""},
                               {"ClanSize", clan.size},
                               {"ClanType", clan.type},
                               {"ClanTickets", clan.GetTotalAllowedPlayTimes()},
                               {"ClanScore", clan.score},
                               {"ClanCoin", clan.coins},
                               {"HasActiveGame", clan.currentGame != nullptr},
                               {"ReadyForNextGame", member && member->isActive},
                               {"ClanID", clan.id}});
}

// Takes everything from LocalPlayer; if the new clan isn't there yet, the id is 0 and the name
// empty.
void LogClanCreated() {
  LogParamedEvent("ClanCreated", {{"PlayerID", me().id},
                                  {"PlayerLVL", me().level},
                                  {"PlayerCurrentCoin", me().coin->amount},
                                  {"ClanID", ownClan()},
                                  {"ClanName", me().clan ? me().clan->title : ""}});
}

// `before` must hold the values from before the edit. Once the change has been written into it,
// nothing differs and nothing is logged.
void LogEdit(const ClanModel& before, const ClanEditData& change) {
  if (before.title != change.title) {
    // A new name sends two events: this one with both names, and the general one that the other
    // fields send too.
    LogParamedEvent("ClanNameChange",
                    {{"ClanID", before.id}, {"ClanOldName", before.title}, {"ClanNewName", change.title}});
    logEditedField("name");
  }
  if (before.desc != change.description) logEditedField("description");
  // The edited level goes through Json to become a number, with 0 as the fallback, so that it can
  // be compared with the clan's.
  if (Json(change.minLevel).toInt(0) != before.minLevel) logEditedField("minLevel");
  if (before.type != change.type) logEditedField("privacy");
}

// "PlayerID" is the member who was removed, not the signed-in player who did it.
void LogMemberFired(int64_t playerId) {
  LogParamedEvent("ClanMemberFire",
                  {{"PlayerID", playerId}, {"ClanID", ownClan()}, {"ClanScore", ownClanScore()}});
}

// Under the same name: what counts is that a clan has one member less.
void LogMemberLeft() {
  // Here "PlayerID" is the signed-in player, and the level and coins are sent too, which
  // LogMemberFired doesn't do.
  LogParamedEvent("ClanMemberFire", {{"PlayerID", me().id},
                                     {"PlayerLVL", me().level},
                                     {"PlayerCurrentCoin", me().coin->amount},
                                     {"ClanID", ownClan()},
                                     {"ClanScore", ownClanScore()}});
}

void LogAdCreated(const ClanModel& clan, int categoryId) {
  LogParamedEvent("ClanAdsCreate", {{"ClanID", clan.id},
                                    {"ClanPrivacy", clan.type},
                                    {"ClanScore", clan.score},
                                    {"AdCategory", categoryId}});
}

// "ClanUserCount" counts only the members who actively play, "ClanTotalUsers" the whole list.
void LogStartRandomGame(const ClanModel& clan) {
  LogParamedEvent("ClanStartRandomGame", {{"ClanID", clan.id},
                                          {"ClanUserCount", clan.CountActivePlayingMembers()},
                                          {"ClanTotalUsers", clan.members.size()},
                                          {"ClanScore", clan.score}});
  AnalyticsManager::LogMilestone("StartClanRandomGame");
}

// `member` must carry the new role already; the old one can't be read from it any more and comes
// as `before`.
void LogRoleChange(const ClanMemberModel& member, ClanRole before) {
  LogParamedEvent("ChangeClanUserRole", {{"PlayerID", me().id},
                                         {"TargetPlayerID", member.id},
                                         {"CurrentUserRole", nameOf(before)},
                                         {"NewUserRole", nameOf(member.role)},
                                         {"ClanID", ownClan()}});
}

// `amount` is in coins, and the number of tickets follows from the price: 500 coins at a price of
// 100 are 5 tickets, and a remainder is dropped. A price of 0 gives 0 tickets instead of a
// division by zero.
void LogTicketPurchase(int amount) {
  const int price = ServerFlags::donationBaseAmount;
  LogParamedEvent("ClanBuyTicket", {{"PlayerID", me().id},
                                    {"PlayerLVL", me().level},
                                    {"PlayerCurrentCoin", me().coin->amount},
                                    {"ClanID", ownClan()},
                                    {"TicketCount", price > 0 ? amount / price : 0},
                                    {"TotalCost", amount}});
}

// The answer picks the event's name and also the key under which the signed-in player's id stands.
// "PlayerID" is the one who asked to join.
void LogRequestAnswered(const ClanJoinRequestEvent& request, bool accepted) {
  LogParamedEvent(accepted ? "ClanJoinAccept" : "ClanJoinReject",
                  {{"PlayerID", request.player.id},
                   {accepted ? "AcceptorID" : "RejectorID", me().id},
                   {"ClanID", ownClan()},
                   {"RequestSource", nameOf(request.joinType)}});
  if (accepted) AnalyticsManager::LogMilestone("ClanJoin");
}

}  // namespace velmora::ClanAnalytics
