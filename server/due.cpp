/*
 * Keeps a table of what is to happen when, and works it off one entry at a time. A caller asks
 * untilNextDue how long it can wait, then calls doWhatIsDue, which removes the earliest entry and
 * hands its id to the module for its kind. What goes on after that needs a new entry through plan.
 * planWhatRuns restores entries for things that run without one.
 */
#include "server/due.h"

#include <algorithm>

#include "core/clock.h"
#include "core/log.h"
#include "server/clan_games/clan_game_people.h"
#include "server/clan_games/clan_games.h"
#include "server/clans/clan_people.h"
#include "server/days.h"
#include "server/matches/matches.h"
#include "server/matches/opponents.h"
#include "server/questions/reviews.h"
#include "server/tournaments/tournaments.h"

namespace velmora::server {

namespace {

constexpr const char* kNext = "SELECT kind, id, at FROM due ORDER BY at LIMIT 1";

// The id means something different for each kind: mostly a stored object, but for Day the number
// of the day to begin.
void carryOut(World& world, Due kind, int64_t id) {
  switch (kind) {
    case Due::Game:
      return goOn(world, world.game(id));
    case Due::Review:
      return reviewByOwnPlayer(world, world.question(id));
    case Due::Day:
      return beginDay(world, id);
    case Due::Tournament:
      return goOn(world, world.tournament(id));
    case Due::ClanRequest:
      return answerRequest(world, id);
    case Due::ClanInvitation:
      return answerInvitation(world, id);
    case Due::Clan:
      return goOn(world, world.clan(id));
    case Due::ClanOpponent:
      return findOpponent(world, world.clan(id));
    case Due::ClanGame:
      return goOn(world, world.clanGame(id));
  }
}

}  // namespace

void plan(World& world, Due kind, int64_t id, int64_t unixMilliseconds) {
  if (unixMilliseconds)
    world.run("INSERT OR REPLACE INTO due VALUES (?, ?, ?)", {static_cast<int>(kind), id, unixMilliseconds});
  else
    world.run("DELETE FROM due WHERE kind = ? AND id = ?", {static_cast<int>(kind), id});
}

void planWhatRuns(World& world) {
  // The text in running is a table with its WHERE, since the query goes on with AND. Ids are
  // compared within one kind, because a game and a tournament may share a number.
  const auto each = [&](Due kind, const std::string& running, auto planOne) {
    const auto unplanned = "SELECT id FROM " + running + " AND id NOT IN (SELECT id FROM due WHERE kind = ?)";
    for (const auto& row : world.rows(unplanned, {static_cast<int>(kind)})) planOne(row["id"].toInt64());
  };
  each(Due::Game, "games WHERE phase <= 2", [&](int64_t id) { schedule(world, world.game(id)); });
  each(Due::Tournament, "tournaments WHERE phase < 2",
       [&](int64_t id) { schedule(world, world.tournament(id)); });
  each(Due::ClanGame, "clan_games WHERE phase = 0",
       [&](int64_t id) { letMembersPlay(world, world.clanGame(id)); });
  each(Due::ClanOpponent, "clans WHERE seeks_since", [&](int64_t id) { planSearch(world, world.clan(id)); });
}

int64_t untilNextDue(World& world) {
  constexpr int64_t kMinute = 60'000;
  const auto next = world.row(kNext);
  // Negative when the entry is overdue: one planned for two seconds ago gives -2000, one five
  // seconds ahead 5000. An empty list gives the full minute.
  return next.isNull() ? kMinute : std::min(kMinute, next["at"].toInt64() - Clock::unixMilliseconds());
}

bool doWhatIsDue(World& world) {
  // This also covers the empty list, which gives a minute, so the row read next exists.
  if (untilNextDue(world) > 0) return false;
  const auto next = world.row(kNext);
  const auto kind = static_cast<Due>(next["kind"].toInt());
  const auto id = next["id"].toInt64();
  try {
    world.work([&] {
      // Removed before the work, because the work may plan the same kind and id again, and
      // removing it afterwards would delete that new entry.
      plan(world, kind, id, 0);
      carryOut(world, kind, id);
    });
  } catch (const DatabaseClosed&) {
    throw;
  } catch (const std::exception& error) {
    Log::error("what is due (" + next.dump() + ") fails: " + error.what());
    // The failed work also took back the removal, so the entry has to be deleted again. Otherwise
    // it would stay the earliest and come up on every call.
    plan(world, kind, id, 0);
    // beginDay plans the next midnight only at its end, so after a failure it must be done here.
    if (kind == Due::Day) planNextDay(world);
  }
  return true;
}

}  // namespace velmora::server
