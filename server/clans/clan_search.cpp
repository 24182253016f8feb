/*
 * Answers searches for clans and suggestions with lists of clan summaries. Each handler writes
 * only its own conditions, order and values, and summaries() puts them into one query that keeps
 * to living clans of the player's edition. The values must stand in the order of the question
 * marks: the edition first, then those of `which`, then the limit.
 */
#include "core/text/text.h"
#include "server/call.h"
#include "server/clans/clan_views.h"
#include "server/client_config.h"
#include "server/players/name_search.h"

// Clans for those who look for one.
namespace velmora::server {

namespace {

// `which` becomes part of the SQL, so what a client sends goes into `values`. It has to end with
// its ORDER BY, since the LIMIT follows it.
Json summaries(World& world, const std::string& which, std::vector<Json> values) {
  constexpr int kMost = 200;
  values.push_back(kMost);
  Json clans = Json::array();
  for (const auto& row :
       world.rows("SELECT id FROM clans WHERE size AND edition = ? AND " + which + " LIMIT ?", values))
    clans.add(clanSummary(world.clan(row["id"].toInt64())));
  return Json::object({{"clans", clans}});
}

Json byName(Call& call) {
  return summaries(call.world, hasInName("title") + " ORDER BY score DESC, id",
                   {static_cast<int>(call.me().edition), spellingsOf(trimmed(call.text("query")))});
}

// Any type but PRIVATE asks for open clans.
Json byFilter(Call& call) {
  auto least = [&](const char* field) { return call.form[field].toInt(0); };
  return summaries(
      call.world,
      "size BETWEEN ? AND ? AND score >= ? AND min_level >= ? AND open = ? ORDER BY score DESC, id",
      {static_cast<int>(call.me().edition), least("min_size"), least("max_size"), least("min_score"),
       least("min_level"), call.text("type") != "PRIVATE"});
}

Json search(Call& call) { return call.form.has("type") ? byFilter(call) : byName(call); }

// Those that the player may join at once come first, the best of them at the top.
Json suggest(Call& call) {
  const auto& me = call.me();
  return summaries(call.world, "size < ? AND min_level <= ? ORDER BY open DESC, score DESC, id",
                   {static_cast<int>(me.edition), kClanPlaces, me.level});
}

}  // namespace

std::vector<Route> clanSearchRoutes() { return {{"/clan/search", search}, {"/clan/suggest", suggest}}; }

}  // namespace velmora::server
