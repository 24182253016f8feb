/*
 * Does the daily work once for all days missed, not once for each. The day handed in comes from
 * the entry in the list of due things, and its distance from today says how much there is to make
 * up for. Planning the next midnight comes last and keeps the chain going.
 */
#include "server/days.h"

#include <algorithm>

#include "server/clans/clan_feed.h"
#include "server/clans/own_clans.h"
#include "server/due.h"
#include "server/players/awards.h"
#include "server/players/people.h"
#include "server/questions/reviews.h"
#include "server/scores.h"

namespace velmora::server {

namespace {

// Those before the last day and the last week, which nobody asks for any more.
void forgetFormerScores(World& world) {
  // In week 120 this deletes what is below 119, so the running week and the one before remain.
  for (const std::string table : {"scores", "records"})
    for (const auto period : {Period::Day, Period::Week})
      world.run("DELETE FROM " + table + " WHERE period = ? AND number < ?",
                {static_cast<int>(period), number(period) - 1});
}

}  // namespace

void planNextDay(World& world) {
  constexpr const char* kPlanned = "SELECT 1 FROM due WHERE kind = ?";
  // Any entry of this kind counts, whatever its day, so calling this twice plans one midnight.
  if (world.row(kPlanned, {static_cast<int>(Due::Day)}).isNull())
    plan(world, Due::Day, number(Period::Day) + 1, endOf(Period::Day) * 1000);
}

void beginDay(World& world, int64_t day) {
  // The week in which the last day already begun lay. If that was 40 and now it is 43, the next
  // line passes 3; within the same week the difference is 0 and becomes 1.
  const int64_t lastWeek = number(Period::Week, (day - 1) * kDay);
  payWeek(world, static_cast<int>(std::max<int64_t>(1, number(Period::Week) - lastWeek)));
  // Today counts too: with day 100 not begun and today 102, three are missed. The next line caps
  // that at the days of this week.
  const int64_t missed = number(Period::Day) - day + 1;
  letPeoplePlay(world, static_cast<int>(std::min<int64_t>(missed, daysOfThisWeek())));
  letClansGoOn(world);
  offerAgain(world);
  forgetFormerScores(world);
  forgetFormerEntries(world);
  planNextDay(world);
}

}  // namespace velmora::server
