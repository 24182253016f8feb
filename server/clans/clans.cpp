/*
 * Moves players into and out of clans and changes their roles, keeping the player's clan and role,
 * the clan's size and owner and the feed in step. Here players come in through foundClan() or
 * enterClan() and go out through part(), and all three use setClan(). Refusals are thrown before
 * anything is changed, so a refused call leaves no half-done move. A clan with size 0 has ended:
 * its row stays, but needPlace() lets nobody in again.
 */
#include "server/clans/clans.h"

#include "core/clan_rules.h"
#include "server/clans/clan_feed.h"
#include "server/clans/clan_people.h"
#include "server/clans/clan_views.h"
#include "server/client_config.h"
#include "server/inbox.h"
#include "server/net/hearing.h"
#include "server/players/friends.h"
#include "server/record/records.h"
#include "server/views.h"

namespace velmora::server {

namespace {

constexpr Phrase kNoClan{"لست عضوا في عشيرة.", "عضو هیچ گروهی نیستید.", "You aren't in a clan."};
constexpr Phrase kHasClan{"أنت عضو في عشيرة بالفعل.", "شما عضو یک گروه هستید.", "You're already in a clan."};
constexpr Phrase kInOtherClan{"هذا اللاعب عضو في عشيرة بالفعل.", "این بازیکن عضو یک گروه است.",
                              "This player is already in a clan."};
constexpr Phrase kClanFull{"اكتمل عدد أعضاء هذه العشيرة.", "ظرفیت این گروه پر است.", "This clan is full."};
constexpr Phrase kForLeaders{"هذا للزعيم ونوابه فقط.",
                             "این کار فقط با رهبر و معاون‌های گروه است.",
                             "Only the leader and co-leaders can do this."};
constexpr Phrase kForOwner{"هذا لزعيم العشيرة فقط.", "این کار فقط با رهبر گروه است.",
                           "Only the clan's leader can do this."};
constexpr Phrase kNotAsking{"لم يعد هذا اللاعب ينتظر ردا.", "این بازیکن دیگر منتظر پاسخ نیست.",
                            "This player isn't waiting for an answer any more."};
constexpr Phrase kTheirLevel{"مستوى هذا اللاعب لا يكفي لعشيرتك بعد.",
                             "سطح این بازیکن هنوز برای گروه شما کافی نیست.",
                             "This player's level isn't high enough for your clan yet."};

// Each change of clan starts the player afresh: tickets bought with donations to one clan don't
// come along to the next. The broker gets only the id, so it's told last, once the new clan stands
// in the player.
void setClan(World& world, Player& player, int64_t clan, ClanRole role) {
  player.clan = clan;
  player.clanRole = role;
  player.tickets = 0;
  player.playsForClan = true;
  if (!player.bot) tellBroker(world, player.id);
}

// Whoever has a clan asks no other, and others don't ask for them.
void endSearch(World& world, const Player& player) {
  endJoinRequestsOf(world, player.id);
  world.run("DELETE FROM clan_invitations WHERE player = ?", {player.id});
}

// Size 0 is an ended clan. Without this check a new member would raise it to 1 and live in a clan
// that has no owner.
void needPlace(const Clan& clan) {
  if (!clan.size) throw Refusal(phrases::kNoSuchClan);
  if (clan.size >= kClanPlaces) throw Refusal(kClanFull);
}

// With too few members it can't play, so the next one comes soon.
void fillUp(World& world, const Clan& clan) {
  if (clan.size < kClanGameMembers) lookIn(world, clan);
}

// The members hear of it only afterwards, when the broker knows who is one.
Clan& part(World& world, Player& player) {
  // Has to be fetched first, as setClan() below sets the player's clan to 0. Callers get it back
  // for the same reason.
  auto& clan = clanOf(world, player);
  --clan.size;
  clan.updatedAt = now();
  setClan(world, player, 0, ClanRole::Member);
  fillUp(world, clan);
  return clan;
}

// Clears what hangs on the clan but leaves its row, with size 0 and no owner, which searches and
// ranks pass over.
void end(World& world, Clan& clan) {
  clan.owner = 0;
  for (const char* table : {"clan_feed", "clan_invitations", "clan_adverts"})
    world.run("DELETE FROM " + std::string(table) + " WHERE clan = ?", {clan.id});
  world.run("DELETE FROM records WHERE board = ? AND id = ?", {clanRecordBoard(clan.edition), clan.id});
}

// Comes after part(), so the former owner isn't among the members any more, and needs at least one
// who stays. An admin goes before any plain member, whatever the score: one with 10 points takes
// over before a member with 500.
void handOver(World& world, Clan& clan, const Player& former) {
  constexpr const char* kHeir =
      "SELECT id FROM players WHERE clan = ? ORDER BY clan_role = ? DESC, score DESC, id LIMIT 1";
  auto& heir = world.player(world.row(kHeir, {clan.id, static_cast<int>(ClanRole::Admin)})["id"].toInt64());
  setRole(world, former, heir, ClanRole::Owner);
  clan.owner = heir.id;
  // These entries go through expectAnswer() again, now that the clan has another owner.
  for (const auto& row : world.rows("SELECT id FROM clan_feed WHERE type = 18 AND clan = ?", {clan.id}))
    expectAnswer(world, clan, row["id"].toInt64());
}

}  // namespace

Clan& clanOf(World& world, const Player& player) {
  if (!player.clan) throw Refusal(kNoClan, kNoClanMember);
  return world.clan(player.clan);
}

Clan& clanLedBy(World& world, const Player& player) {
  auto& clan = clanOf(world, player);
  if (player.clanRole == ClanRole::Member) throw Refusal(kForLeaders);
  return clan;
}

Clan& clanOwnedBy(World& world, const Player& player) {
  auto& clan = clanOf(world, player);
  if (player.clanRole != ClanRole::Owner) throw Refusal(kForOwner);
  return clan;
}

Clan& foundClan(World& world, Player& owner, Clan clan) {
  if (owner.clan) throw Refusal(kHasClan);
  clan.edition = owner.edition;
  clan.owner = owner.id;
  clan.size = 1;
  clan.foundedAt = clan.updatedAt = now();
  // The id comes only with add(), so what refers to the clan has to use `founded` and not the
  // `clan` that was moved away.
  auto& founded = world.add(std::move(clan));
  endSearch(world, owner);
  setClan(world, owner, founded.id, ClanRole::Owner);
  lookIn(world, founded);
  return founded;
}

// Checks just for another clan and for a free place. Whether the clan is open, the level is high
// enough or an invitation exists is up to the caller.
void enterClan(World& world, Player& player, Clan& clan, const Player* leader) {
  if (player.clan) throw Refusal(leader ? kInOtherClan : kHasClan);
  needPlace(clan);
  auto about = Json::object({{"clan_member", player.id}});
  // Read before endSearch() ends the request, or the feed entry couldn't name it.
  if (const auto request = joinRequest(world, clan.id, player.id)) about.set("pending_event_id", request);
  if (leader) about.set("clan_leader", leader->id);
  endSearch(world, player);
  ++clan.size;
  clan.updatedAt = now();
  setClan(world, player, clan.id, ClanRole::Member);
  // clanSeen starts at the entry that tells of this very arrival.
  player.clanSeen = tellClan(world, clan.id, Event::CLAN_USER_ACCEPTED, about)["id"].toInt64();
  // A bot sets off another look only while members are lacking for a game, a person always.
  player.bot ? fillUp(world, clan) : lookIn(world, clan);
}

void leaveClan(World& world, Player& player) {
  // part() makes everyone a plain member, so ownership has to be read before it.
  const bool owned = player.clanRole == ClanRole::Owner;
  auto& clan = part(world, player);
  // The last one is out: nobody is left to be told or to take over.
  if (!clan.size) return end(world, clan);
  tellClan(world, clan.id, Event::CLAN_LEAVE, Json::object({{"clan_member", player.id}}));
  if (owned) handOver(world, clan, player);
}

// An admin may remove plain members only; for another admin it takes the owner. The owner can't be
// removed at all: an admin fails at clanOwnedBy(), and the owner at kYourself.
void removeMember(World& world, const Player& leader, Player& member) {
  const auto& clan = clanLedBy(world, leader);
  if (member.clan != clan.id) return;  // asked again, or gone meanwhile
  if (member.id == leader.id) throw Refusal(phrases::kYourself);
  if (member.clanRole != ClanRole::Member) clanOwnedBy(world, leader);
  part(world, member);
  const auto told = tellClan(world, clan.id, Event::CLAN_KICK,
                             Json::object({{"clan_leader", leader.id}, {"clan_member", member.id}}));
  // The broker lets them hear the clan no more.
  world.send(member, Event::CLAN_KICK, told["data"]);
  keepForLoad(world, member, Event::Player_Clan_kicked,
              Json::object({{"kicker", playerView(world, leader)}, {"created_at", now()}}));
}

// Checks no rights, so callers have to. It doesn't touch clan.owner either; handOver() sets that
// itself.
void setRole(World& world, const Player& leader, Player& member, ClanRole role) {
  if (member.clanRole == role) return;
  const bool lower = role == ClanRole::Member;
  member.clanRole = role;
  tellClan(world, member.clan, lower ? Event::CLAN_USER_DEMOTE : Event::CLAN_USER_PROMOTE,
           Json::object({{"clan_leader", leader.id}, {"clan_member", member.id}}));
}

void askToJoin(World& world, const Player& player, const Clan& clan, JoinRequestSource source) {
  if (player.clan) throw Refusal(kHasClan);
  needPlace(clan);
  // Asking again while a request waits ends quietly, with no second entry in the feed.
  if (joinRequest(world, clan.id, player.id)) return;
  const auto told = tellClan(world, clan.id, Event::PENDING_JOIN_REQUEST,
                             Json::object({{"player", player.id}, {"join_type", nameOf(source)}}));
  expectAnswer(world, clan, told["id"].toInt64());
}

void letIn(World& world, const Player& leader, Player& player) {
  auto& clan = clanLedBy(world, leader);
  if (player.clan == clan.id) return;  // asked again
  if (player.clan) throw Refusal(kInOtherClan);
  // enterClan() ends the request, so this has to follow the test for a player who is in already.
  if (!joinRequest(world, clan.id, player.id)) throw Refusal(kNotAsking);
  enterClan(world, player, clan, &leader);
  world.send(player, Event::ACCEPTED_TO_CLAN, Json::object({{"clan", clanSummary(clan)}}));
}

void turnAway(World& world, const Player& leader, const Player& player) {
  const auto& clan = clanLedBy(world, leader);
  const auto request = joinRequest(world, clan.id, player.id);
  if (!request) return;  // asked again, or answered by somebody else
  endJoinRequest(world, request);
  tellClan(world, clan.id, Event::CLAN_USER_REJECTED,
           Json::object({{"pending_event_id", request}, {"clan_leader", leader.id}, {"player", player.id}}));
  fillUp(world, clan);
}

void inviteToClan(World& world, const Player& leader, const Player& player) {
  constexpr const char* kInvite =
      "INSERT INTO clan_invitations (player, clan, inviter, at) VALUES (?, ?, ?, ?) ON CONFLICT DO NOTHING "
      "RETURNING id";
  const auto& clan = clanLedBy(world, leader);
  if (player.clan) throw Refusal(kInOtherClan);
  if (blocks(world, player.id, leader.id)) throw Refusal(phrases::kNotReachable);
  // enterClan() doesn't look at the level, so it's tested here.
  if (player.level < clan.minLevel) throw Refusal(kTheirLevel);
  needPlace(clan);
  // An invitation that conflicts with one already there inserts nothing and returns no row, so a
  // bot isn't made to consider it again.
  const auto invitation = world.row(kInvite, {player.id, clan.id, leader.id, now()});
  if (player.bot && !invitation.isNull()) considerInvitation(world, invitation["id"].toInt64());
}

bool isInvited(World& world, const Player& player, const Clan& clan) {
  constexpr const char* kInvitation = "SELECT 1 FROM clan_invitations WHERE player = ? AND clan = ?";
  return !world.row(kInvitation, {player.id, clan.id}).isNull();
}

void refuseClan(World& world, const Player& player, int64_t clan) {
  world.run("DELETE FROM clan_invitations WHERE player = ? AND clan = ?", {player.id, clan});
}

std::vector<Json> clanInvitations(World& world, const Player& player) {
  return world.rows("SELECT clan, inviter, at FROM clan_invitations WHERE player = ?", {player.id});
}

}  // namespace velmora::server
