/*
 * Puts together the large reply that a client reads at its start. playerData takes the player from
 * the call and has a helper build each larger section, while small values such as the mail address
 * are copied in directly. The helpers query the world by the player's id or ask other modules for
 * their views, and they keep nothing between calls. A game to which the player is invited travels
 * among the events and not among the games, so games and pending must agree on the phase that
 * parts them.
 */
#include "server/players/player_data.h"

#include <algorithm>

#include "server/clans/clan_feed.h"
#include "server/clans/clan_views.h"
#include "server/clans/clans.h"
#include "server/client_config.h"
#include "server/inbox.h"
#include "server/news.h"
#include "server/players/friends.h"
#include "server/record/records.h"
#include "server/rewards.h"
#include "server/shop/avatars.h"
#include "server/tournaments/tournament_view.h"
#include "server/tournaments/tournaments.h"
#include "server/views.h"

namespace velmora::server {

namespace {

// Limits the finished games alone; running ones are all sent.
constexpr int kEndedGames = 30;

// Starts from playerView, which is also what friends are shown as, and adds the figures of the
// player's own account. Points and rank of the week come from the board of the player's present
// edition.
Json ownView(World& world, const Player& me) {
  // Compared with the clock once, so that the flag and the expiry below can't disagree if the time
  // runs out in between.
  bool unlimited = me.unlimitedUntil > now();
  const auto points = pointsBoard(me.edition);
  auto view = playerView(world, me)
                  .set("coin", me.coins)
                  .set("hearts", me.hearts)
                  .set("last_heart_revived_at", me.heartsAt)
                  .set("current_xp", me.xp)
                  .set("max_xp", maxXp(me.level))
                  .set("weekly_score", scoreIn(world, points, Period::Week, me.id))
                  .set("weekly_rank", rankIn(world, points, Period::Week, me.id))
                  .set("is_email_verified", me.emailConfirmed)
                  .set("username_changed", me.nameChanged)
                  .set("guest", me.guest)
                  .set("has_unlimited_games", unlimited)
                  .set("invitation_code", me.invitationCode);
  for (auto [name, period] :
       {std::pair("daily_record", Period::Day), std::pair("weekly_record", Period::Week),
        std::pair("all_time_record", Period::Ever)})
    view.set(name, bestOf(world, me.id, period));
  view.set("last_score_record", me.lastRecord);
  // The key is left out when no unlimited time is running, so a reader has to go by
  // has_unlimited_games first.
  if (unlimited) view.set("unlimited_games_expires_at", me.unlimitedUntil);
  return view;
}

// Each game is shown from the player's own side, whichever of the two that is.
Json games(World& world, const Player& me) {
  // Either side can clear a game for itself while the other still sees it. An invitation is listed
  // for the one who sent it, but not for the one invited, who gets it from pending. The text stops
  // before the comparison of the phase because the query below uses it twice with different ones.
  const std::string listed =
      "SELECT id, updated_at FROM games WHERE ((player = ?1 AND NOT cleared) "
      "OR (opponent = ?1 AND NOT opponent_cleared AND phase != ?2)) AND phase ";
  // The second half is wrapped in a SELECT of its own so that its LIMIT counts ended games and not
  // the whole union: 3 running and 40 ended games give 33 rows. The outer ORDER BY then mixes both
  // halves by their last change. This depends on every running phase being numbered no higher than
  // Playing.
  const std::string all = "SELECT id FROM (" + listed + "<= ?3 UNION ALL SELECT * FROM (" + listed +
                          "> ?3 ORDER BY updated_at DESC LIMIT ?4)) ORDER BY updated_at DESC";
  constexpr int kInvited = static_cast<int>(Game::Phase::Invited);
  constexpr int kLastRunning = static_cast<int>(Game::Phase::Playing);
  Json views = Json::array();
  for (const auto& row : world.rows(all, {me.id, kInvited, kLastRunning, kEndedGames})) {
    const auto& game = world.game(row["id"].toInt64());
    views.add(gameView(world, game, game.sideOf(me.id)));
  }
  return views;
}

Json tournaments(World& world, const Player& me) {
  Json views = Json::array();
  for (const auto id : tournamentsOf(world, me)) {
    auto& tournament = world.tournament(id);
    // The dereference relies on tournamentsOf naming tournaments in which the player has a seat.
    views.add(tournamentView(world, tournament, *tournament.seatOf(me.id)));
  }
  return views;
}

// What waits in the inbox, the newest first.
Json pending(World& world, const Player& me) {
  std::vector<Json> events;
  auto add = [&](Event event, int64_t at, Json data) {
    events.push_back(
        Json::object({{"type", static_cast<int>(event)}, {"created_at", at}, {"data", std::move(data)}}));
  };
  // The invited player is the opponent, hence side 1 in the view.
  for (const auto& row : world.rows("SELECT id FROM games WHERE opponent = ? AND phase = ?",
                                    {me.id, static_cast<int>(Game::Phase::Invited)})) {
    const auto& game = world.game(row["id"].toInt64());
    add(Event::NEW_GAME_REQUEST, game.createdAt, Json::object({{"game", gameView(world, game, 1)}}));
  }
  for (const auto& [player, at] : friendRequests(world, me))
    add(Event::FRIEND_REQUEST, at, Json::object({{"player", playerView(world, world.player(player))}}));
  for (const auto& row : clanInvitations(world, me))
    add(Event::PLAYER_CLAN_GOT_INVITED, row["at"].toInt64(),
        Json::object({{"player", playerView(world, world.player(row["inviter"].toInt64()))},
                      {"clan", clanSummary(world.clan(row["clan"].toInt64()))}}));
  for (auto& event : untold(world, me)) events.push_back(std::move(event));
  for (auto& card : cards(world, me)) events.push_back(std::move(card));
  // The sources were appended one after another, so their times are mixed until here. Being
  // stable, the sort leaves events of the same moment in the order in which they were added, games
  // before friend requests.
  std::stable_sort(events.begin(), events.end(), [](const Json& a, const Json& b) {
    return a["created_at"].toInt64() > b["created_at"].toInt64();
  });
  return Json::array(events);
}

// Goes both ways: whom the player has blocked, and who has blocked the player.
Json blockList(World& world, const Player& me) {
  Json blocking = Json::array(), blockers = Json::array();
  for (const auto& row : world.rows("SELECT blocked FROM blocks WHERE player = ?", {me.id}))
    blocking.add(row["blocked"]);
  for (const auto& row : world.rows("SELECT player FROM blocks WHERE blocked = ?", {me.id}))
    blockers.add(row["player"]);
  return Json::object({{"blocking", blocking}, {"blockers", blockers}});
}

// Three unread messages from player 7 make one row with sender_id 7 and message_num 3. A sender
// whose messages have all been seen has no row, rather than one with 0.
Json unseenMessages(World& world, const Player& me) {
  return Json::array(
      world.rows("SELECT sender AS sender_id, COUNT(*) AS message_num FROM messages "
                 "WHERE recipient = ? AND NOT seen GROUP BY sender",
                 {me.id}));
}

}  // namespace

Json playerData(Call& call) {
  auto& world = call.world;
  auto& me = call.me();
  // Both flags go beside the reply's own data, and a forced update is announced only while
  // newUpdate is on as well.
  if (world.switches.newUpdate)
    call.top.set("new_update", true).set("force_update", world.switches.forceUpdate);

  // Keeps its default value unless the booster is still running; an expired one may well remain in
  // the player's fields.
  Json booster;
  if (me.boosterUntil > now()) booster = Json::object({{"id", me.booster}, {"expire_at", me.boosterUntil}});
  Json friends = Json::array();
  for (auto id : friendsOf(world, me)) friends.add(playerView(world, world.player(id)));
  Json clanMember;
  // The role is taken out of memberView instead of being converted here, so it has the same form
  // as wherever that view is used. Without a clan the object keeps its default value.
  if (me.clan) clanMember = Json::object({{"role", memberView(world, me)["role"]}});
  const auto unseen = unseenIn(world, me);
  return Json::object({{"player", ownView(world, me)},
                       {"clan_member", clanMember},
                       {"clan_events_count", unseen.events},
                       {"clan_messages_count", unseen.messages},
                       {"time", now()},
                       {"chat_token", world.tokens.chat(call.session)},
                       {"email", me.email},
                       {"phone_number", me.phone},
                       {"friends", friends},
                       {"block", blockList(world, me)},
                       {"games", games(world, me)},
                       {"tournaments", tournaments(world, me)},
                       {"unseen_messages_count_by_sender", unseenMessages(world, me)},
                       {"events", pending(world, me)},
                       {"special_event", specialEvent(world, me)},
                       {"pass_special_event", quizPass(world, me)},
                       {"is_sale", avatarsOnSale(world)},
                       {"purchased_items", Json::object({{"avatars", ownedParts(world, me)}})},
                       {"next_free_coin_ad_at", me.nextAdAt},
                       {"booster", booster},
                       {"config", configOf(world, me)}});
}

}  // namespace velmora::server
