/*
 * Answers `/player/rank/record`. `records` reads period and kind of list from the text of
 * `list_type`, picks the board by the caller's edition and the category, and hands over to
 * `clans`, `friends` or `players`. These turn standings into rows through `views` and name their
 * keys after the period. For days and weeks the reply also tells how many seconds are left.
 */
#include <algorithm>

#include "server/call.h"
#include "server/client_config.h"
#include "server/friends.h"
#include "server/record_people.h"
#include "server/records.h"

// The rank lists of record mode: players or friends, of today, this week or ever, in all categories or one.
namespace velmora::server {

namespace {

constexpr int kTop = 30;   // by this clients tell the best from the rows around their player
constexpr int kSide = 10;  // rows above the player, and as many below

// Keeps the order and the places of the standings, and looks up each player for name, level and
// avatar.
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
  }
  return rows;
}

Json best(World& world, const RecordList& list) { return views(world, standings(world, list, 1, kTop)); }

// None for whoever is among the best, or has no record yet.
Json around(World& world, const RecordList& list, int64_t who) {
  // `placeOf` gives 0 for no record, so one comparison covers both cases.
  const int place = placeOf(world, list, who);
  if (place <= kTop) return Json::array();
  // Starts below the top rows, so that none is sent twice. Place 35 gives 31 to 45, which is 15
  // rows; place 60 gives 50 to 70, which is 21. At the end of the board there are fewer.
  const int first = std::max(kTop + 1, place - kSide);
  return views(world, standings(world, list, first, place + kSide - first + 1));
}

// The all-time reply keeps the player's surroundings under a key of their own and adds how long
// the leader has held the lead. For a day or week they are appended to the best, and the winners
// of the period before come along.
Json players(Call& call, const RecordList& list, const std::string& name) {
  auto& world = call.world;
  const auto me = call.me().id;
  auto rows = best(world, list);
  const auto near = around(world, list, me);
  if (list.period == Period::Ever) {
    auto reply = Json::object({{"best_rank", rows}, {"near_my_best_rank", near}});
    // An empty board has no first row to ask about, and the key is then left out.
    if (!rows.empty()) {
      const auto lead = leadOf(world, list.board, rows[0]["user_info"]["id"].toInt64());
      reply.set("user_flag_hold_best_record", Json::object({{"flag_hold_time_seconds", lead.seconds}}));
    }
    return reply;
  }
  // These places begin after `kTop`, so the joined rows stay in order of place.
  for (const auto& row : near.items()) rows.add(row);
  // One period back: yesterday for a day, the previous week for a week.
  const RecordList last{list.board, list.period, 1};
  return Json::object({{name + "_rank", rows},
                       {"last_" + name + "_rank", views(world, standings(world, last, 1, kRecordWinners))}});
}

// The caller joins the list, so the places are those within this circle. An id that occurs twice
// still gives one row, as the query tests for membership.
Json friends(Call& call, const RecordList& list, const std::string& name) {
  auto ids = friendsOf(call.world, call.me());
  ids.push_back(call.me().id);
  return Json::object(
      {{"friends_" + name + "_rank", views(call.world, standingsAmong(call.world, list, ids))}});
}

// No clan has been founded yet.
Json clans(const std::string& name) {
  return Json::object({{"clan_" + name + "_rank", Json::array()},
                       {"last_clan_" + name + "_rank", Json::array()},
                       {"clan_flag_hold_best_record", Json::object()}});
}

Json records(Call& call) {
  const auto type = call.text("list_type");  // such as "show_category_users_daily_record"
  // Looks for a word anywhere in the type. The example above has "daily", so it gives the day and
  // the keys `daily_rank` and `last_daily_rank`; a type with none of the words gives the all-time
  // list of players.
  auto asksFor = [&](const char* what) { return type.find(what) != std::string::npos; };
  const auto period = asksFor("daily") ? Period::Day : asksFor("weekly") ? Period::Week : Period::Ever;
  const std::string name = period == Period::Day ? "daily" : period == Period::Week ? "weekly" : "best";

  const auto edition = call.me().edition;
  // Comes before the lists are read, so that whatever it changes in the records shows in this
  // reply.
  letPeopleSetRecords(call.world, edition);
  const RecordList list{recordBoard(edition, call.form["category_id"].toInt(kAllCategories)), period};
  auto reply = asksFor("clans")     ? clans(name)
               : asksFor("friends") ? friends(call, list, name)
                                    : players(call, list, name);
  // The all-time list has no end to count down to.
  if (period != Period::Ever) reply.set("remaining_" + name + "_record_time", endOf(period) - now());
  return reply;
}

}  // namespace

std::vector<Route> recordRankRoutes() { return {{"/player/rank/record", records}}; }

}  // namespace velmora::server
