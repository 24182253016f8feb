/*
 * Plays clan games for the members that the server runs itself. Two kinds of times drive it, both
 * in Unix milliseconds with 0 for never: when a side next sends somebody, and when a member is
 * through with a round. letMembersPlay sets them, and membersPlay then carries out whatever is
 * due, reckoning from the planned times rather than from now, so that it can catch up after a
 * pause.
 */
#include "server/clan_games/clan_game_people.h"

#include <algorithm>

#include "core/clock.h"
#include "server/chance.h"
#include "server/clan_games/clan_games.h"
#include "server/clans/donations.h"
#include "server/client_config.h"
#include "server/players/people.h"

namespace velmora::server {

namespace {

constexpr int64_t kSecond = 1000, kMinute = 60 * kSecond, kHour = 60 * kMinute;

// 10 to 50 minutes, before pauseOfPeople has its say.
int64_t untilNextRound(const World& world) {
  return pauseOfPeople(world, static_cast<int>(10 * kMinute + chance(40 * kMinute)));
}
int64_t forOneRound(const World& world) {
  return pauseOfPeople(world, static_cast<int>(2 * kMinute + chance(2 * kMinute)));
}

bool isBusy(const ClanGame& game, const Player& player) {
  return std::ranges::any_of(game.rounds, [&](const ClanRound& round) {
    const auto is = [&](const ClanRound::Side& side) { return side.player == player.id && !side.played(); };
    return is(round.sides[0]) || is(round.sides[1]);
  });
}

// Whoever has no ticket buys one, as people do.
bool mayPlay(World& world, const ClanGame& game, Player& player) {
  const int played = game.roundsOf(player.id);
  // One ticket covers both rounds, so a member who has played here needs no other, but must have
  // finished the first round before taking the second.
  if (played) return played < kClanRoundsEach && !isBusy(game, player);
  if (!player.tickets && canDonate(world, player, kDonationStep)) donate(world, player, kDonationStep);
  return player.tickets > 0;
}

Player* whoPlays(World& world, const ClanGame& game, int64_t clan) {
  constexpr const char* kMembers =
      "SELECT id FROM players WHERE clan = ? AND bot AND plays_for_clan ORDER BY RANDOM()";
  // Asks no further than the first who may play, since mayPlay can already make a donation.
  for (const auto& row : world.rows(kMembers, {clan})) {
    auto& player = world.player(row["id"].toInt64());
    if (mayPlay(world, game, player)) return &player;
  }
  return nullptr;
}

// Rounds that the clan's people may still play. They are left to them until the last hours.
size_t keptForPeople(World& world, const ClanGame& game, int64_t clan, int64_t at) {
  constexpr int kLastHours = 6;
  constexpr const char* kPeople = "SELECT id FROM players WHERE clan = ? AND NOT bot AND plays_for_clan";
  if (at > game.endsAt * kSecond - kLastHours * kHour) return 0;
  int kept = 0;
  // Two people, one of whom has taken a round, keep 2 + 1 = 3. With 3 rounds free the server's
  // members wait; with 4 they take one.
  for (const auto& row : world.rows(kPeople, {clan}))
    kept += std::max(0, kClanRoundsEach - game.roundsOf(row["id"].toInt64()));
  return static_cast<size_t>(kept);
}

// At a time that may be past already, when the server was off. Returns when the next one does; 0: nobody.
int64_t sendSomebody(World& world, ClanGame& game, size_t side, int64_t at) {
  std::vector<ClanRound*> free;
  for (auto& round : game.rounds)
    if (!round.sides[side].player) free.push_back(&round);
  // endsAt is in seconds, the planned times in milliseconds. In the last 600 seconds nobody begins
  // any more, and the 0 ends this side's plan.
  if (free.empty() || at > (game.endsAt - kClanRoundSeconds) * kSecond) return 0;
  const auto clan = game.clans[side];
  auto* player = free.size() > keptForPeople(world, game, clan, at) ? whoPlays(world, game, clan) : nullptr;
  // Asks again an hour later, when fewer rounds may be kept or somebody may have a ticket.
  if (!player) return at + kHour;
  auto& round = *free[static_cast<size_t>(chance(static_cast<int>(free.size())))];
  takeRound(world, game, round, *player);
  round.sides[side].playsUntil = at + forOneRound(world);
  return at + untilNextRound(world);
}

void answer(World& world, ClanGame& game, ClanRound& round, size_t side) {
  const auto& player = world.player(round.sides[side].player);
  std::vector<int> choices;
  // The size before each addition is the question's place in the round, from 0.
  for (const auto id : round.questions)
    choices.push_back(answerOf(world, player, round.category, world.question(id), choices.size()));
  playRound(world, game, round, side, choices);
}

// Goes through both sides, whichever one's plan is being followed. Any time that has come counts
// unless it is 0, so a round whose playsUntil stayed set would be answered again at the next call.
void endRounds(World& world, ClanGame& game, int64_t until) {
  for (auto& round : game.rounds)
    for (size_t side : {0u, 1u})
      if (const auto at = round.sides[side].playsUntil; at && at <= until) answer(world, game, round, side);
}

}  // namespace

// Starts the plan afresh from now, or stops it when the switch is off. Rounds that the server's
// members have begun get a new end or none; those of people are left alone.
void letMembersPlay(World& world, ClanGame& game) {
  const int64_t time = Clock::unixMilliseconds();
  const bool play = world.switches.opponents;
  for (auto& next : game.nextRoundAt)
    next = play ? time + pauseOfPeople(world, static_cast<int>(kMinute + chance(5 * kMinute))) : 0;
  for (auto& round : game.rounds)
    for (auto& side : round.sides)
      if (side.player && !side.played() && world.player(side.player).bot)
        side.playsUntil = play ? time + forOneRound(world) : 0;
  // Comes last, once all the times are set.
  planNext(world, game);
}

void membersPlay(World& world, ClanGame& game) {
  const int64_t time = Clock::unixMilliseconds();
  for (size_t side : {0u, 1u})
    while (game.nextRoundAt[side] && game.nextRoundAt[side] <= time) {
      const auto at = game.nextRoundAt[side];
      // Ends what was due by then before sending the next one, since a member still in a round
      // counts as busy and would be passed over.
      endRounds(world, game, at);
      game.nextRoundAt[side] = sendSomebody(world, game, side, at);
    }
  // Rounds that ended after the last sending, or were begun while catching up, are finished here.
  endRounds(world, game, time);
}

}  // namespace velmora::server
