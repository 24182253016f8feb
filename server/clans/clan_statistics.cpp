/*
 * Builds the reply about one clan's results out of its own counters, its members and the score and
 * record boards. statistics() loads the members once and hands them to categories(), numbers()
 * and, through that, bestScorer(), so they all speak of the same people. Boards go by the clan's
 * edition, the categories by that of the call. A scorer or donor who doesn't exist becomes an
 * empty value, and a clan without games gets zeros for its percentages and average.
 */
#include <algorithm>

#include "server/call.h"
#include "server/clan_games/clan_game_result.h"
#include "server/clans/clan_views.h"
#include "server/clans/donations.h"
#include "server/players/statistics.h"
#include "server/record/record_people.h"
#include "server/record/records.h"
#include "server/views.h"

// What a clan's profile tells.
namespace velmora::server {

namespace {

using Members = std::vector<const Player*>;

// Points at the world's own players, so the list holds no copies and lasts no longer than they do.
Members membersOf(World& world, const Clan& clan) {
  Members members;
  for (const auto& row : world.rows("SELECT id FROM players WHERE clan = ?", {clan.id}))
    members.push_back(&world.player(row["id"].toInt64()));
  return members;
}

// The shares of the members, one as good as the other; the best category first.
Json categories(World& world, const Members& members, Edition reader) {
  std::map<int, std::pair<double, int>> sums;
  for (const auto* member : members) {
    const auto known = categoriesOf(world, *member, reader);
    for (const auto& category : known.items()) {
      // A new category starts at zero and is counted at once, so the division below never meets a
      // count of 0.
      auto& [sum, count] = sums[category["category_id"].toInt()];
      sum += category["correct_percent"].toDouble() / 100;
      ++count;
    }
  }
  std::vector<std::pair<double, int>> shares;
  for (const auto& [category, sum] : sums) shares.emplace_back(sum.first / sum.second, category);
  // Pairs compare the share first; equal shares put the higher category id first.
  std::ranges::sort(shares, std::greater());
  Json rows = Json::array();
  for (const auto& [share, category] : shares)
    rows.add(Json::object({{"id", category}, {"correct_percent", share}}));
  return rows;
}

// An empty value when nobody has any points.
Json bestScorer(World& world, const Clan& clan, const Members& members, Period period) {
  Json ids = Json::array();
  for (const auto* member : members) ids.add(member->id);
  const auto thisWeek = scoresIn(world, pointsBoard(clan.edition), Period::Week, ids);
  const Player* best = nullptr;
  // Starting from 0 with a strict comparison leaves out whoever has no points, and on a tie the
  // member listed earlier stays.
  int most = 0;
  for (const auto* member : members) {
    const auto found = thisWeek.find(member->id);
    // Only Ever reads the player's own score. Whoever isn't on this week's board counts as 0.
    const int points = period == Period::Ever ? member->score : found == thisWeek.end() ? 0 : found->second;
    if (points > most) {
      best = member;
      most = points;
    }
  }
  return best ? playerView(world, *best) : Json();
}

Json donor(World& world, const Donor& donor) {
  return donor.player ? playerView(world, world.player(donor.player)) : Json();
}

Json numbers(World& world, const Clan& clan, const Members& members) {
  const int games = clan.won + clan.tied + clan.lost;
  // Three won, one tied and four lost make 8 games, so 37.5, 12.5 and 50 percent.
  auto percent = [&](int count) { return games ? 100.0 * count / games : 0.0; };
  const auto ever = bestDonor(world, clan.id, Period::Ever), week = bestDonor(world, clan.id, Period::Week);
  const auto thisWeek = answersThisWeek(world, clan);
  return Json::object({{"clan_size", clan.size},
                       {"games_played", games},
                       {"won_count", clan.won},
                       {"tied_count", clan.tied},
                       {"lost_count", clan.lost},
                       {"won_percent", percent(clan.won)},
                       {"tied_percent", percent(clan.tied)},
                       {"lost_percent", percent(clan.lost)},
                       {"perfect_games", clan.perfect},
                       {"average_score", games ? 1.0 * clan.correct / games : 0.0},
                       {"total_correct_answers", clan.correct},
                       {"max_correct_answers", mostAnswers(world, clan)},
                       {"weekly_total_correct_answers", thisWeek.total},
                       {"weekly_max_correct_answers", thisWeek.most},
                       {"best_scorer", bestScorer(world, clan, members, Period::Ever)},
                       {"weekly_best_scorer", bestScorer(world, clan, members, Period::Week)},
                       {"max_donation", ever.coins},
                       {"weekly_max_donation", week.coins},
                       {"best_donator", donor(world, ever)},
                       {"weekly_best_donator", donor(world, week)}});
}

Json statistics(Call& call) {
  auto& world = call.world;
  const auto& clan = world.clan(call.id("clan_id"));
  const auto members = membersOf(world, clan);
  // Stands before the two reads of the record board below, so that they see the board after it.
  letPeopleSetRecords(world, clan.edition);
  const RecordList records{clanRecordBoard(clan.edition)};
  return Json::object({{"clan_rank", rankOf(world, clan)},
                       {"record_statistic", Json::object({{"rank", placeOf(world, records, clan.id)},
                                                          {"score", recordOf(world, records, clan.id)}})},
                       {"category_stats", categories(world, members, call.edition)},
                       {"statistic", numbers(world, clan, members)}});
}

}  // namespace

std::vector<Route> clanStatisticsRoutes() { return {{"/clan/statistics", statistics}}; }

}  // namespace velmora::server
