/*
 * Answers a request for a rank list in record mode. records reads the period and the kind of list
 * from the request, brings the records of the server's own players up to date and hands over to
 * players, friends or clans. These fetch standings by place or by ids and turn them into rows
 * through views or clanViews. Except among friends, a list of a day or week also carries the
 * winners of the period before, and one of all time tells how long its leader has held the top.
 */
#include <algorithm>

#include "server/call.h"
#include "server/clans/clan_views.h"
#include "server/client_config.h"
#include "server/players/friends.h"
#include "server/record/record_people.h"
#include "server/record/records.h"

// The rank lists of record mode: players or friends, of today, this week or ever, in all categories or one.
namespace velmora::server {

namespace {

constexpr int kTop = 30;   // by this clients tell the best from the rows around their player
constexpr int kSide = 10;  // rows above the player, and as many below

Json views(World& world, const std::vector<Standing>& standings) {
  Json rows = Json::array();
  for (const auto& [id, score, place] : standings) {
    const auto& player = world.player(id);
    rows.add(Json::object({{"user_info", Json::object({{"id", id},
                                                       {"username", player.name},
                                                       {"level", player.level},
                                                       {"face_id", player.avatar.face},
                                                       {"eye_id", player.avatar.eye},
                                                       {"mouth_id", player.avatar.mouth},
                                                       {"hair_id", player.avatar.hair},
                                                       {"special_id", player.avatar.special}})},
                           {"record_score", score},
                           {"record_rank", place}}));
    // Set afterwards, since a player without a clan gets no such member at all.
    if (player.clan)
      rows.at(rows.size() - 1).at("user_info").set("clan", clanSummary(world.clan(player.clan)));
  }
  return rows;
}

Json clanViews(World& world, const std::vector<Standing>& standings) {
  Json rows = Json::array();
  for (const auto& [id, score, place] : standings)
    rows.add(clanSummary(world.clan(id)).set("clan_score", score).set("rank", place));
  return rows;
}

std::vector<Standing> best(World& world, const RecordList& list) { return standings(world, list, 1, kTop); }

// None for whoever is among the best, or has no record yet.
std::vector<Standing> around(World& world, const RecordList& list, int64_t who) {
  const int place = placeOf(world, list, who);
  if (place <= kTop) return {};
  // Never reaches back into the best, so no row comes twice. Place 35 gives 31 to 45, fifteen
  // rows; place 100 gives 90 to 110.
  const int first = std::max(kTop + 1, place - kSide);
  return standings(world, list, first, place + kSide - first + 1);
}

Json heldFor(World& world, const RecordList& list, int64_t leader) {
  return Json::object({{"flag_hold_time_seconds", leadOf(world, list.board, leader).seconds}});
}

Json players(Call& call, const RecordList& list, const std::string& name) {
  auto& world = call.world;
  const auto me = call.me().id;
  auto rows = best(world, list);
  const auto near = around(world, list, me);
  if (list.period == Period::Ever) {
    auto reply = Json::object({{"best_rank", views(world, rows)}, {"near_my_best_rank", views(world, near)}});
    // An empty list has no leader to ask about.
    if (!rows.empty()) reply.set("user_flag_hold_best_record", heldFor(world, list, rows[0].id));
    return reply;
  }
  // For a day or week the best and the nearby rows share one list, while for all time they go
  // apart. The place in each row shows where the gap is.
  rows.insert(rows.end(), near.begin(), near.end());
  // The 1 goes one period back, to the winners of yesterday or last week.
  const RecordList last{list.board, list.period, 1};
  return Json::object({{name + "_rank", views(world, rows)},
                       {"last_" + name + "_rank", views(world, standings(world, last, 1, kRecordWinners))}});
}

Json friends(Call& call, const RecordList& list, const std::string& name) {
  auto ids = friendsOf(call.world, call.me());
  // The player's own id goes in too, to be ranked among the friends.
  ids.push_back(call.me().id);
  return Json::object(
      {{"friends_" + name + "_rank", views(call.world, standingsAmong(call.world, list, ids))}});
}

Json clans(Call& call, Period period, const std::string& name) {
  auto& world = call.world;
  const auto& me = call.me();
  // The clans' board has no categories, so one named in the request makes no difference here.
  const RecordList list{clanRecordBoard(me.edition), period};
  auto rows = best(world, list);
  // The clan stands in for the player as the one whose neighbours are sought.
  const auto near = around(world, list, me.clan);
  if (period == Period::Ever) {
    auto reply = Json::object(
        {{"clan_best_rank", clanViews(world, rows)}, {"near_my_clan_best_rank", clanViews(world, near)}});
    if (!rows.empty()) reply.set("clan_flag_hold_best_record", heldFor(world, list, rows[0].id));
    return reply;
  }
  rows.insert(rows.end(), near.begin(), near.end());
  const RecordList last{list.board, period, 1};
  return Json::object(
      {{"clan_" + name + "_rank", clanViews(world, rows)},
       {"last_clan_" + name + "_rank", clanViews(world, standings(world, last, 1, kRecordWinners))}});
}

Json records(Call& call) {
  const auto type = call.text("list_type");  // such as "show_category_users_daily_record"
  auto asksFor = [&](const char* what) { return type.find(what) != std::string::npos; };
  // Whatever names neither day nor week is for all time. The example above gives Day and, with
  // neither clans nor friends in it, ends in players; which category it is comes from category_id
  // alone.
  const auto period = asksFor("daily") ? Period::Day : asksFor("weekly") ? Period::Week : Period::Ever;
  const std::string name = period == Period::Day ? "daily" : period == Period::Week ? "weekly" : "best";

  const auto edition = call.me().edition;
  // Must come before any standings are read, or the lists would miss what those players have
  // reached since the last look.
  letPeopleSetRecords(call.world, edition);
  const RecordList list{recordBoard(edition, call.form["category_id"].toInt(kAllCategories)), period};
  auto reply = asksFor("clans")     ? clans(call, period, name)
               : asksFor("friends") ? friends(call, list, name)
                                    : players(call, list, name);
  // In seconds. All time has no end to count down to.
  if (period != Period::Ever) reply.set("remaining_" + name + "_record_time", endOf(period) - now());
  return reply;
}

}  // namespace

std::vector<Route> recordRankRoutes() { return {{"/player/rank/record", records}}; }

}  // namespace velmora::server
