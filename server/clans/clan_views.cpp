/*
 * Turns clans and members into the JSON that clients get, each view built on a smaller one:
 * clanSummary() grows into clanWords(), that into clanView(), and clanData() puts the clan's games
 * beside it. What depends on the viewer comes last, and only the clan's own members get the full
 * answer of addMayPlay().
 */
#include "server/clans/clan_views.h"

#include "server/clan_games/clan_game_view.h"
#include "server/clan_games/clan_games.h"
#include "server/clans/donations.h"
#include "server/client_config.h"
#include "server/views.h"

namespace velmora::server {

Json clanSummary(const Clan& clan) {
  return Json::object({{"id", clan.id}, {"title", clan.title}, {"score", clan.score}, {"size", clan.size}});
}

Json clanWords(const Clan& clan) {
  return clanSummary(clan)
      .set("desc", clan.description)
      .set("type", clan.open ? "PUBLIC" : "PRIVATE")
      .set("min_level", clan.minLevel);
}

// One more than the number of living clans with a strictly higher score, so equals share a place:
// scores of 50, 40, 40 and 30 rank 1, 2, 2 and 4.
int rankOf(World& world, const Clan& clan) {
  constexpr const char* kBetter =
      "SELECT COUNT(*) AS better FROM clans WHERE edition = ? AND score > ? AND size";
  return world.row(kBetter, {static_cast<int>(clan.edition), clan.score})["better"].toInt() + 1;
}

// The two donations with player_ in front count what went to whatever clan, the other two only
// what went to the present one.
Json memberView(World& world, const Player& player) {
  // The role's number picks the text, so this order has to follow the values of ClanRole.
  constexpr const char* kRoles[] = {"ADMIN", "MEMBER", "OWNER"};
  // There may be no game, and then the rounds count as 0.
  const auto* game = gameOfClan(world, player.clan);
  return Json::object({{"player", playerView(world, player)},
                       {"role", kRoles[static_cast<size_t>(player.clanRole)]},
                       {"current_played_rounds_count", game ? game->roundsOf(player.id) : 0},
                       {"player_today_donation", donatedBy(world, player, Period::Day)},
                       {"player_weekly_donation", donatedBy(world, player, Period::Week)},
                       {"today_donation", donatedTo(world, player.clan, player, Period::Day)},
                       {"weekly_donation", donatedTo(world, player.clan, player, Period::Week)},
                       {"allowed_play_times", player.tickets},
                       {"is_active", player.playsForClan}});
}

Json clanView(World& world, const Clan& clan) {
  Json members = Json::array();
  for (const auto& row :
       world.rows("SELECT id FROM players WHERE clan = ? ORDER BY score DESC, id", {clan.id}))
    members.add(memberView(world, world.player(row["id"].toInt64())));
  return clanWords(clan)
      .set("rank", rankOf(world, clan))
      .set("owner_id", clan.owner)
      .set("tag", "")
      .set("max_size", kClanPlaces)
      .set("coins", clan.coins)
      .set("updated_at", clan.updatedAt)
      .set("next_war_start_at", 0)
      .set("members", members)
      .set("waiting_for_opponent", clan.seeksSince != 0);
}

Json clanData(World& world, const Clan& clan, const Player& viewer) {
  auto data = Json::object({{"clan", clanView(world, clan)}, {"games", clanGames(world, clan)}});
  // Others get can_play without a can_play_reason.
  return viewer.clan == clan.id ? addMayPlay(world, viewer, std::move(data)) : data.set("can_play", false);
}

// A null reason means that the player may play, and the text is then empty.
Json addMayPlay(World& world, const Player& player, Json data) {
  const auto* reason = whyNoRound(world, player);
  return data.set("can_play", !reason).set("can_play_reason", reason ? reason->in(player.edition) : "");
}

}  // namespace velmora::server
