/*
 * Finds the route for a request's path, runs it as one piece of work on the world, and wraps what
 * it returns or throws into a JSON reply with a status. Slow work interrupts a route by an
 * exception: it is done outside the world, its result is kept in the call, and the route runs
 * again from its start. Each request leaves one line in the log, whatever its outcome.
 */
#include "server/net/requests.h"

#include <unicode/uchar.h>

#include <algorithm>
#include <cstdio>
#include <ctime>

#include "core/text/utf8.h"

namespace velmora::server {

namespace {

// "/users/42/phone_number" is answered as "/users/*/phone_number", whoever the number names.
std::string withoutId(const std::string& path) {
  constexpr std::string_view kUsers = "/users/";
  if (!path.starts_with(kUsers)) return path;
  auto end = std::min(path.find('/', kUsers.size()), path.size());
  bool number =
      end > kUsers.size() && std::all_of(path.begin() + kUsers.size(), path.begin() + static_cast<long>(end),
                                         [](char c) { return (c >= '0' && c <= '9') || c == '-'; });
  return number ? std::string(kUsers) + "*" + path.substr(end) : path;
}

// One line for each request: when, who, what and how it went. Never what a form holds.
void note(const char* path, int64_t player, const std::string& outcome) {
  char time[16];
  auto seconds = static_cast<time_t>(now());
  tm local{};
  std::strftime(time, sizeof time, "%H:%M:%S", localtime_r(&seconds, &local));
  std::fprintf(stderr, "%s  player %-4lld %s: %s\n", time, static_cast<long long>(player), path,
               outcome.c_str());
}

// By default a refusal travels with HTTP status 200, and only "status": false in the body tells it
// from a success.
Reply refused(const std::string& message, int status = 200) {
  return {status, Json::object({{"status", false}, {"message", message}})};
}

// For paths that no route knows: a line break or an endless path would spoil the one line that
// note() writes.
bool isReadable(const std::string& path) {
  return path.size() < 100 &&
         std::all_of(path.begin(), path.end(), [](char c) { return c > ' ' && c < 127; });
}

constexpr UChar32 kHalfSpace = 0x200C, kJoiner = 0x200D, kBlankBraille = 0x2800;

// Turns others round, or does nothing. Half-spaces and the joiners of emoji are no such signs.
bool isFormat(UChar32 c) { return u_charType(c) == U_FORMAT_CHAR && c != kHalfSpace && c != kJoiner; }

// Leaves out the characters that isHidden picks and copies the bytes of the others unchanged.
// isHidden also gets the last character that was kept, not the last one sent; at the beginning
// that is a space, so a leading joiner has nothing to join. Of two joiners after an emoji, the
// second goes, as the first is no visible character.
template <class Hidden>
std::string without(const std::string& sent, Hidden isHidden) {
  std::string seen;
  UChar32 before = ' ';
  for (size_t at = 0; at < sent.size();) {
    const size_t start = at;
    const auto c = static_cast<UChar32>(Utf8::next(sent, at));
    if (isHidden(c, before)) continue;
    seen.append(sent, start, at - start);
    before = c;
  }
  return seen;
}

}  // namespace

// Others read what players write, so nothing stays that can't be seen, such as a joiner with nothing to join.
std::string Call::text(const char* field) const {
  return without(form[field].toText(""), [](UChar32 c, UChar32 before) {
    if (c == kJoiner) return !u_isgraph(before);
    return isFormat(c) || c == kBlankBraille ||
           (c != kHalfSpace && u_hasBinaryProperty(c, UCHAR_DEFAULT_IGNORABLE_CODE_POINT));
  });
}

// Takes out less than text() does: a blank braille sign or a lone joiner remains part of the
// password.
std::string Call::password(const char* field) const {
  return without(form[field].toText(""), [](UChar32 c, UChar32) { return isFormat(c); });
}

// The field holds a list written as JSON text, such as "[5, 8]". What can't be parsed gives an
// empty list.
std::vector<int64_t> Call::ids(const char* field) const {
  std::vector<int64_t> ids;
  if (auto list = Json::parse(text(field)))
    for (const auto& item : list->items()) ids.push_back(item.toInt64(0));
  return ids;
}

// The first time, this leaves the route by throwing; workOn() catches it, does the work and stores
// the result under the name. The next run finds it there. So a name must be the same in every run
// and differ between different pieces of work, and whatever a route does before this call is done
// again.
const std::string& Call::slowly(const std::string& name, std::function<std::string()> work) const {
  auto found = prepared.find(name);
  if (found == prepared.end()) throw Slow{name, std::move(work)};
  return found->second;
}

// Were two routes to share a path, emplace would keep the first.
Requests::Requests(World& world, Apart apart) : world_(world), apart_(std::move(apart)) {
  for (const auto& routes :
       {accountRoutes(),    gameRoutes(),       friendRoutes(),         statisticsRoutes(), rankRoutes(),
        recordRoutes(),     recordRankRoutes(), tournamentRoutes(),     chatRoutes(),       reportRoutes(),
        inboxRoutes(),      goodsRoutes(),      avatarRoutes(),         paymentRoutes(),    giftRoutes(),
        phoneStoreRoutes(), factoryRoutes(),    invitationRoutes(),     wheelRoutes(),      clanRoutes(),
        clanSearchRoutes(), clanAdvertRoutes(), clanStatisticsRoutes(), clanGameRoutes()})
    for (const auto& route : routes) routes_.emplace(route.path, route);
}

Reply Requests::answer(const Request& request) {
  auto edition = editionOf(request.language);
  auto found = routes_.find(withoutId(request.path));
  if (found == routes_.end()) {
    note(isReadable(request.path) ? request.path.c_str() : "a path", 0, "unknown");
    return refused(phrases::kUnknownRequest.in(edition), 404);
  }
  const auto& route = found->second;
  Call call{.world = world_, .path = route.path, .form = request.form, .edition = edition};
  // A token that can't be read isn't refused here: it leaves an empty session, which is enough for
  // open routes.
  call.session = world_.tokens.readAccess(request.token).value_or(Session{});
  std::string outcome = "ok";
  auto reply = carryOut(route, call, outcome);
  note(route.path, call.session.player, outcome);
  return reply;
}

// Runs the route once. The owner of the session is looked up inside the work, in each run, since a
// readable token alone doesn't prove that the session still counts.
bool Requests::workOn(const Route& route, Call& call, Json& data) {
  try {
    world_.work([&] {
      if (!route.open) {
        auto* me = ownerOf(world_, call.session);
        if (!me) throw Refusal(phrases::kSignInAgain, 401);
        // Changed at most about once a minute, not with every request.
        if (now() - me->seenAt > 60) me->seenAt = now();
        me->edition = call.edition;  // that of the phone in hand: another one may have another
      }
      data = route.answer(call);
    });
    return true;
  } catch (const Slow& slow) {
    // Caught outside world_.work(), so the slow part doesn't run as a piece of the world's work.
    apart_([&] { call.prepared[slow.name] = slow.work(); });
    return false;
  }
}

// The switches come first and hold for open routes too. What is put into outcome ends up in the
// log.
Reply Requests::carryOut(const Route& route, Call& call, std::string& outcome) {
  if (world_.switches.trouble) return refused(outcome = "in trouble", 500);
  if (world_.switches.refuse == route.path) return refused(outcome = world_.switches.refuseMessage);
  if (!route.open && !call.session.player) {
    outcome = "has to sign in";
    return refused("errors.player.not_logged_in", 401);
  }
  // Each run that returns false has added one prepared result to the call, so a route with two
  // slow steps runs three times.
  Json data;
  try {
    while (!workOn(route, call, data)) continue;
  } catch (const Refusal& refusal) {
    outcome = refusal.what();
    auto reply = refused(refusal.message.in(call.edition));
    // A code such as 401 becomes the HTTP status and also replaces false in the body; with 0 the
    // reply keeps 200 and false.
    if (refusal.code) reply.body.set("status", reply.status = refusal.code);
    return reply;
  } catch (const std::exception& error) {
    outcome = std::string("failed: ") + error.what();
    return refused(phrases::kServerTrouble.in(call.edition), 500);
  }
  // A route that returns nothing still gives an empty object as "data". The members of call.top go
  // beside it, not into it.
  auto body = Json::object({{"status", true}, {"data", data.isNull() ? Json::object() : data}});
  for (const auto& [name, value] : call.top.members()) body.set(name, value);
  return {200, body};
}

}  // namespace velmora::server
