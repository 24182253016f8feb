#pragma once
#include "core/clan_rules.h"
#include "server/world.h"

// Who belongs to a clan and who may do what there. Each change is told to the members.
namespace velmora::server {

// The player's clan. They throw a Refusal when there is none or the player's role doesn't allow it.
Clan& clanOf(World& world, const Player& player);
Clan& clanLedBy(World& world, const Player& player);  // the owner and admins lead
Clan& clanOwnedBy(World& world, const Player& player);

Clan& foundClan(World& world, Player& owner, Clan clan);
// `leader` is who has let the player in; none when nobody had to.
void enterClan(World& world, Player& player, Clan& clan, const Player* leader = nullptr);
// The best of those who stay takes over from an owner. Without anybody the clan ends.
void leaveClan(World& world, Player& player);
void removeMember(World& world, const Player& leader, Player& member);
void setRole(World& world, const Player& leader, Player& member, ClanRole role);

// Asks the leaders to let the player in, unless that waits for an answer already. `source` is where the
// player has found the clan.
void askToJoin(World& world, const Player& player, const Clan& clan, JoinRequestSource source);
// Leaders answer.
void letIn(World& world, const Player& leader, Player& player);
void turnAway(World& world, const Player& leader, const Player& player);

// Whoever was invited may join without being asked for, and in a clan that isn't open too.
void inviteToClan(World& world, const Player& leader, const Player& player);
bool isInvited(World& world, const Player& player, const Clan& clan);
void refuseClan(World& world, const Player& player, int64_t clan);
std::vector<Json> clanInvitations(World& world, const Player& player);  // rows of "clan", "inviter" and "at"

}  // namespace velmora::server
