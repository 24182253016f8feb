/*
 * Declares the reports on clans: joining, loading, creating, editing, members and their roles,
 * ads, games and tickets.
 */
#pragma once
#include "model/clan/clan_model.h"

// What the game reports about clans.
namespace velmora::ClanAnalytics {

void LogJoinRequest(const AbstractClanModel& clan, JoinRequestSource source, const std::string& privacyType);
void LogClanLoad(const ClanModel& clan);
void LogClanCreated();
// `before`: the clan as it was, not yet edited.
void LogEdit(const ClanModel& before, const ClanEditData& change);
void LogMemberFired(int64_t playerId);
void LogMemberLeft();
void LogAdCreated(const ClanModel& clan, int categoryId);
void LogStartRandomGame(const ClanModel& clan);
// `member` has the new role, `before` is the old one.
void LogRoleChange(const ClanMemberModel& member, ClanRole before);
// `amount`: coins paid, not tickets.
void LogTicketPurchase(int amount);
void LogRequestAnswered(const ClanJoinRequestEvent& request, bool accepted);

}  // namespace velmora::ClanAnalytics
