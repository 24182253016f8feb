/*
 * Answers what players ask about their clan: founding, editing, joining, inviting, roles, leaving
 * and donating. The handlers read and check the form, leave the changes themselves to shared
 * functions, and build the answer from the state after them. Founding and donating cost coins, so
 * they go through foundOnce and giveOnce, which recognise a repeated tap and don't charge for it
 * twice. clanRoutes ties the handlers to their paths.
 */
#include <algorithm>

#include "core/clan_rules.h"
#include "core/text/text.h"
#include "core/text/utf16.h"
#include "server/call.h"
#include "server/clans/clan_feed.h"
#include "server/clans/clan_views.h"
#include "server/clans/clans.h"
#include "server/clans/donations.h"
#include "server/client_config.h"
#include "server/repetition.h"
#include "server/rewards.h"

// What players do about their clan and with its members.
namespace velmora::server {

namespace {

constexpr Phrase kForm{"تأكد من اسم العشيرة ووصفها وأقل مستوى لها.",
                       "نام، توضیح و حداقل سطح گروه را دوباره نگاه کنید.",
                       "Please check the clan's name, description and lowest level."};

// As the client's forms check it.
void readForm(const Call& call, Clan& clan) {
  clan.title = call.text("title");
  clan.description = call.text("description");
  clan.open = call.text("type") != "PRIVATE";
  clan.minLevel = call.form["min_level"].toInt(0);
  // Lengths are counted in UTF-16 units, not in bytes, of which an Arabic letter takes two in
  // UTF-8. A title of nothing but spaces or half-spaces is refused, as is one with a line break; a
  // description may have one break, so two lines.
  const bool fits = !trimmed(withoutHalfSpaces(clan.title)).empty() &&
                    Utf16::length(clan.title) <= kLongestClanName &&
                    clan.title.find('\n') == std::string::npos && !clan.description.empty() &&
                    Utf16::length(clan.description) <= kLongestClanDescription &&
                    std::ranges::count(clan.description, '\n') <= 1 && clan.minLevel >= kClanLevel &&
                    clan.minLevel <= kHighestClanLevel;
  if (!fits) throw Refusal(kForm);
}

// With all that its members have said and done.
Json ownClan(Call& call) {
  auto& me = call.me();
  auto data = clanData(call.world, clanOf(call.world, me), me);
  // Read before the feed is marked as seen. The messages and events are then laid beside the
  // clan's own data in one object.
  const auto feed = clanFeed(call.world, me);
  // Older clients load it only to show it. Others do so in the background, too, and tell what has been seen.
  if (!call.flag("tells_of_seeing")) seeClanFeed(call.world, me);
  for (const auto& [name, value] : feed.members()) data.set(name, value);
  return data;
}

Json see(Call& call) {
  seeClanFeed(call.world, call.me());
  return {};
}

Json found(Call& call) {
  auto& me = call.me();
  if (me.level < kClanLevel) throw Refusal(phrases::kLevelTooLow);
  Clan clan;
  readForm(call, clan);
  // Paid after level and form have been checked, so a refused form costs nothing.
  pay(me, kClanCost);
  return foundClan(call.world, me, clan).id;
}

// Whoever has left the clan that this tap has brought before wants another one.
Json foundOnce(Call& call) {
  const auto& me = call.me();
  // 0 means that this tap has founded nothing yet. If the tap led to clan 12 and the player is
  // still in 12, that clan is shown again without paying; if they have left it, a new one is
  // founded.
  const auto before = ledTo(call, tap(call)).toInt64(0);
  if (!before || before != me.clan) keep(call, tap(call), found(call));
  return Json::object({{"clan", clanView(call.world, clanOf(call.world, me))}, {"player_coins", me.coins}});
}

Json edit(Call& call) {
  auto& clan = clanOwnedBy(call.world, call.me());
  readForm(call, clan);
  clan.updatedAt = now();
  // Goes to the members who are there and isn't kept in the feed; others get the new words when
  // they load the clan.
  callMembers(call.world, clan.id,
              Json::object({{"type", static_cast<int>(Event::CLAN_EDITED)},
                            {"data", Json::object({{"clan", clanWords(clan)}})}}));
  return Json::object({{"clan", clanView(call.world, clan)}});
}

Json fetch(Call& call) {
  const auto& clan = call.world.clan(call.id("clan_id"));
  // A clan without members has ended, though its row is still there.
  if (!clan.size) throw Refusal(phrases::kNoSuchClan);
  return clanData(call.world, clan, call.me());
}

// Without an answer's data the client knows that it has to wait for the leaders.
Json join(Call& call) {
  auto& me = call.me();
  auto& clan = call.world.clan(call.id("clan_id"));
  // A repeated request of somebody who is in by now gets the clan instead of a refusal. Somebody
  // without a clan has 0 here and goes on to the checks.
  if (me.clan && me.clan == clan.id) return ownClan(call);  // asked again
  const auto source = joinRequestSource(call.text("join_type"));
  // An invitation opens a closed clan, whatever source the client names, but doesn't lift the
  // level that is asked for. Naming an invitation that no longer holds is refused even where the
  // clan is open.
  const bool invited = isInvited(call.world, me, clan);
  if (source == JoinRequestSource::INVITATION && !invited) throw Refusal(phrases::kInvitationGone);
  if (me.level < std::max(kClanLevel, clan.minLevel)) throw Refusal(phrases::kLevelTooLow);
  if (!invited && !clan.open) {
    askToJoin(call.world, me, clan, source);
    return {};
  }
  enterClan(call.world, me, clan);
  return ownClan(call);
}

Json accept(Call& call) {
  letIn(call.world, call.me(), call.world.player(call.id("player_id")));
  return {};
}

Json reject(Call& call) {
  turnAway(call.world, call.me(), call.world.player(call.id("player_id")));
  return {};
}

Json invite(Call& call) {
  // One after the other: a refusal for one ends the request, and those after it aren't reached.
  for (auto id : call.ids("invitee_ids")) inviteToClan(call.world, call.me(), call.world.player(id));
  return {};
}

Json refuseInvitation(Call& call) {
  refuseClan(call.world, call.me(), call.id("clan_id"));
  return {};
}

Json leave(Call& call) {
  // Asking again after having left does nothing and still succeeds.
  if (call.me().clan) leaveClan(call.world, call.me());
  return {};
}

Json remove(Call& call) {
  removeMember(call.world, call.me(), call.world.player(call.id("member_id")));
  return {};
}

Json giveRole(Call& call, ClanRole role) {
  const auto& clan = clanOwnedBy(call.world, call.me());
  auto& member = call.world.player(call.id("member_id"));
  // Owners can't change their own role, so the clan doesn't lose its owner this way.
  if (member.clan != clan.id || member.id == call.me().id) throw Refusal(phrases::kNoSuchPlayer);
  setRole(call.world, call.me(), member, role);
  return Json::object({{"new_role", memberView(call.world, member)["role"]}});
}

Json promote(Call& call) { return giveRole(call, ClanRole::Admin); }
Json demote(Call& call) { return giveRole(call, ClanRole::Member); }

Json takePart(Call& call) {
  clanOf(call.world, call.me());
  call.me().playsForClan = call.flag("status");
  return Json::object({{"is_active", call.me().playsForClan}});
}

// A missing amount counts as 0, and donate has to deal with it.
Json give(Call& call) { return donate(call.world, call.me(), call.form["amount"].toInt(0)); }

// With the totals of now: a client that asks again may have loaded the player meanwhile.
Json giveOnce(Call& call) {
  clanOf(call.world, call.me());
  // A repeated tap gets the answer kept from the first one without donating again. The totals are
  // written over it afterwards, so they have to be read after this step.
  auto told = once(call, tap(call), give);
  const auto& me = call.me();
  const auto member = memberView(call.world, me);
  return addMayPlay(call.world, me, std::move(told))
      .set("player_xp", me.xp)
      .set("player_coins", me.coins)
      .set("allowed_play_times", me.tickets)
      .set("clan_coins", clanOf(call.world, me).coins)
      .set("daily_donation", member["today_donation"])
      .set("weekly_donation", member["weekly_donation"])
      .set("player_daily_donation", member["player_today_donation"]);
}

}  // namespace

// Two paths look alike: "/clan/join/reject" is a leader turning somebody away, "/clan/reject" is a
// player declining an invitation.
std::vector<Route> clanRoutes() {
  return {{"/clan/new", foundOnce},
          {"/clan/edit", edit},
          {"/clan/load", ownClan},
          {"/clan/seen", see},
          {"/clan/fetch", fetch},
          {"/clan/join/request", join},
          {"/clan/join/accept", accept},
          {"/clan/join/reject", reject},
          {"/clan/invitation", invite},
          {"/clan/reject", refuseInvitation},
          {"/clan/leave", leave},
          {"/clan/kick", remove},
          {"/clan/membership/upgrade", promote},
          {"/clan/membership/downgrade", demote},
          {"/clan/change/state", takePart},
          {"/clan/donate", giveOnce}};
}

}  // namespace velmora::server
