/*
 * Lets the leaders of a clan place adverts that run for a day, and shows players those of clans
 * they could join. Reading goes through running, which picks the rows that haven't expired, and
 * views, which turns them into what clients read. Placing goes from placeOnce, which answers a
 * repeated tap with the earlier advert while that still holds, through place to advertise, where
 * the limits are checked and the row is written.
 */
#include "server/clans/clan_adverts.h"

#include "server/call.h"
#include "server/clans/clan_people.h"
#include "server/clans/clan_views.h"
#include "server/clans/clans.h"
#include "server/client_config.h"
#include "server/repetition.h"

namespace velmora::server {

namespace {

// Both how long an advert runs and the "time_to_update" that the board tells clients.
constexpr int kHours = 24;
constexpr Phrase kTaken{"لعشيرتك إعلان في هذه الفئة بالفعل.", "گروه شما در این موضوع آگهی دارد.",
                        "Your clan already has an advert in this category."};
constexpr Phrase kEnough{"لعشيرتك إعلانات كثيرة الآن. انتظر حتى ينتهي أحدها.",
                         "گروه شما الان چند آگهی دارد. صبر کنید تا یکی تمام شود.",
                         "Your clan has enough adverts now. Please wait until one runs out."};

// `which` goes into the statement as it is, so it has to be fixed text with a placeholder for each
// of `values`, and may end in an ORDER BY. The time is put in front because its placeholder comes
// first. Both tables have an id, so `which` must name the table for it.
std::vector<Json> running(World& world, const std::string& which, std::vector<Json> values) {
  values.insert(values.begin(), now());
  return world.rows(
      "SELECT clan_adverts.* FROM clan_adverts JOIN clans ON clans.id = clan WHERE expires_at > ? "
      "AND " +
          which,
      values);
}

Json views(World& world, const std::vector<Json>& adverts) {
  Json views = Json::array();
  for (const auto& advert : adverts)
    views.add(Json::object({{"id", advert["id"]},
                            {"created_at", advert["created_at"]},
                            {"expires_at", advert["expires_at"]},
                            {"status", "ACTIVE"},
                            {"clan", clanSummary(world.clan(advert["clan"].toInt64()))},
                            {"category_id", advert["category"]}}));
  return views;
}

// Only of clans that would take the player, the newest first.
Json board(Call& call) {
  const auto& me = call.me();
  const auto adverts =
      running(call.world, "edition = ? AND size < ? AND min_level <= ? ORDER BY clan_adverts.id DESC",
              {static_cast<int>(me.edition), kClanPlaces, me.level});
  return Json::object({{"time_to_update", kHours}, {"advertise", views(call.world, adverts)}});
}

Json own(Call& call) {
  const auto& clan = clanLedBy(call.world, call.me());
  return Json::object(
      {{"advertise",
        views(call.world, running(call.world, "clan = ? ORDER BY clan_adverts.id", {clan.id}))}});
}

Json place(Call& call) {
  const auto& clan = clanLedBy(call.world, call.me());
  const auto id = advertise(call.world, clan, call.form["category_id"].toInt(0));
  lookIn(call.world, clan);
  // The new advert expires a day from now, so the query finds exactly this one and [0] exists.
  return Json::object(
      {{"advertise", views(call.world, running(call.world, "clan_adverts.id = ?", {id}))[0]}});
}

// When the advert that this tap has brought before has run out, or was another clan's, another one is wanted.
Json placeOnce(Call& call) {
  const auto& clan = clanLedBy(call.world, call.me());
  auto placed = ledTo(call, tap(call));
  const Json& advert = placed["advertise"];
  // Without an earlier answer the clan's id reads as 0, which differs from the leader's clan, so
  // the time of expiry isn't looked at.
  if (advert["clan"]["id"].toInt64(0) != clan.id || advert["expires_at"].toInt64() <= now())
    keep(call, tap(call), placed = place(call));
  return placed;
}

}  // namespace

int64_t advertise(World& world, const Clan& clan, int category) {
  constexpr size_t kMost = 3;
  constexpr const char* kPlace =
      "INSERT INTO clan_adverts (clan, category, created_at, expires_at) VALUES (?, ?, ?, ?) RETURNING id";
  // Of any edition: leaders choose in the language of their phone, whatever that of the clan is.
  if (!world.questions.category(category)) throw Refusal(phrases::kNoSuchCategory);
  // What has run out goes first, or it would still count towards the three and block its category.
  // An advert whose time is exactly now is deleted here, just as running no longer shows it.
  world.run("DELETE FROM clan_adverts WHERE clan = ? AND expires_at <= ?", {clan.id, now()});
  const auto adverts = world.rows("SELECT category FROM clan_adverts WHERE clan = ?", {clan.id});
  for (const auto& advert : adverts)
    if (advert["category"].toInt() == category) throw Refusal(kTaken);
  if (adverts.size() >= kMost) throw Refusal(kEnough);
  // In seconds: an advert placed at 1000 expires at 1000 + 24 * 3600 = 87400.
  return world.row(kPlace, {clan.id, category, now(), now() + kHours * 3600})["id"].toInt64();
}

bool advertises(World& world, const Clan& clan) {
  return !world.row("SELECT 1 FROM clan_adverts WHERE clan = ? AND expires_at > ?", {clan.id, now()})
              .isNull();
}

std::vector<Route> clanAdvertRoutes() {
  return {{"/clan/fetch_advertises_for_user", board},
          {"/clan/fetch_advertises_for_admin", own},
          {"/clan/create_advertise", placeOnce}};
}

}  // namespace velmora::server
