/*
 * Seats people and the server's own players in tournaments, draws the questions, counts the games
 * and pays the places. The last seat taken turns Waiting into Playing, and goOn turns that into
 * Finished once all are done or the time is up; play and giveUp only change a seat and leave the
 * end to it. What comes later hangs on one planned time per tournament: planNext derives it from
 * nextSeatAt, the seats' playsAt and openUntil, and has to run after these change.
 */
#include "server/tournaments/tournaments.h"

#include <algorithm>

#include "core/clock.h"
#include "server/chance.h"
#include "server/due.h"
#include "server/players/people.h"
#include "server/questions/asking.h"
#include "server/rewards.h"
#include "server/tournaments/tournament_view.h"

namespace velmora::server {

namespace {

using Phase = Tournament::Phase;

constexpr int kEntryVideos = 3;

int usualPause() { return 2500 + chance(4500); }

void tellOthers(World& world, Tournament& tournament, const Seat& about, Event event) {
  for (const auto& seat : tournament.seats)
    if (seat.player != about.player)
      world.send(world.player(seat.player), event, tournamentEvent(world, tournament, seat, about));
}

// One of each category, as far as there are so many, and harder from one to the next. Those who wait have not
// met them lately.
std::vector<Tournament::Question> pickQuestions(World& world, const Tournament& tournament) {
  auto offered = world.questions.offered(tournament.edition);
  mix(offered, chance);
  std::vector<int64_t> people;
  for (const auto& seat : tournament.seats)
    if (!world.player(seat.player).bot) people.push_back(seat.player);
  // pickQuestion takes two people: a missing one becomes 0, and any after the second are not
  // looked at.
  people.resize(2);

  std::vector<Tournament::Question> picked;
  std::vector<int64_t> asked;
  for (size_t i = 0; picked.size() < kTournamentQuestions; ++i) {
    const int category = offered[i % offered.size()];
    // By thirds: with 12 questions the first four get 1, the next four 2 and the last four 3.
    const int difficulty = 1 + static_cast<int>(picked.size() * 3 / kTournamentQuestions);
    const auto id = pickQuestion(world, category, difficulty, asked, people[0], people[1]);
    if (!id) continue;
    picked.push_back({category, *id});
    asked.push_back(*id);
  }
  return picked;
}

void begin(World& world, Tournament& tournament) {
  // The phase has to change before schedule runs, which gives the server's own a time to play only
  // in a tournament that is Playing.
  tournament.phase = Phase::Playing;
  tournament.endsAt = tournament.openUntil = now() + kTournamentSeconds;
  tournament.questions = pickQuestions(world, tournament);
  schedule(world, tournament);
}

// Whoever takes the last seat starts it.
void sit(World& world, Tournament& tournament, const Player& player) {
  const Seat& seat = tournament.seats.emplace_back(Seat{.player = player.id});
  // Taking the last seat is told as the start alone, not also as an arrival. The reference to the
  // seat stays valid because begin adds none.
  const bool last = tournament.seats.size() == kSeats;
  if (last) begin(world, tournament);
  tellOthers(world, tournament, seat, last ? Event::TOURNAMENT_STARTED : Event::TOURNAMENT_NEW_ATTENDANCE);
}

// One of the server's own, of about the same level. None when all are there already.
Player* findGuest(World& world, Tournament& tournament) {
  constexpr int kNearest = 25;
  constexpr const char* kByLevel =
      "SELECT id FROM players WHERE bot AND edition = ? AND level >= ? ORDER BY ABS(level - ?) LIMIT ?";
  const int level = world.player(tournament.seats[0].player).level;
  auto near = world.rows(kByLevel, {static_cast<int>(tournament.edition), kTournamentLevel, level, kNearest});
  std::erase_if(near, [&](const Json& row) { return tournament.seatOf(row["id"].toInt64()); });
  if (near.empty()) return nullptr;
  return &world.player(near[static_cast<size_t>(chance(static_cast<int>(near.size())))]["id"].toInt64());
}

void planNext(World& world, const Tournament& tournament) {
  // 0 stands for nothing to wait for: a finished tournament, or a waiting one that no guests will
  // join.
  int64_t at = tournament.phase == Phase::Waiting ? tournament.nextSeatAt : 0;
  if (tournament.phase == Phase::Playing) {
    // openUntil counts seconds, the other times here milliseconds.
    at = tournament.openUntil * 1000;
    if (tournament.allDone()) at = Clock::unixMilliseconds() + kAfterReply;
    for (const auto& seat : tournament.seats)
      if (seat.playsAt) at = std::min(at, seat.playsAt);
  }
  plan(world, Due::Tournament, tournament.id, at);
}

void playAsOwn(World& world, Tournament& tournament, Seat& seat) {
  const auto& player = world.player(seat.player);
  std::vector<int> choices;
  int seconds = 0;
  for (const auto& [category, id] : tournament.questions) {
    choices.push_back(answerOf(world, player, category, world.question(id), choices.size()));
    seconds += 5 + chance(9);
  }
  play(world, tournament, seat, choices, seconds);
}

// Equal players share a place, and each gets what it brings.
void finish(World& world, Tournament& tournament) {
  tournament.phase = Phase::Finished;
  for (auto& seat : tournament.seats)
    if (!seat.played) seat.seconds = kTournamentClock;  // behind all who have
  const auto ranking = tournament.ranking();
  size_t place = 0;
  for (size_t i = 0; i < ranking.size(); ++i) {
    // With one ahead, two equal and one behind, the places are 0, 1, 1 and 3: place 2 goes to
    // nobody.
    if (i && ranking[i - 1].isBefore(ranking[i])) place = i;
    auto& player = world.player(ranking[i].player);
    // Made before payPlace changes the player; what that returns is then added to the same event.
    auto event = tournamentEvent(world, tournament, ranking[i], ranking[0]);
    const auto paid = payPlace(player, place, ranking[i].played);
    for (const auto& [name, value] : paid.members()) event.set(name, value);
    world.send(player, Event::TOURNAMENT_EVENT_FINISHED, event);
  }
}

}  // namespace

Tournament& attend(World& world, Player& player) {
  constexpr const char* kWaiting = "SELECT id FROM tournaments WHERE phase = ? AND edition = ? ORDER BY id";
  constexpr const char* kList = "INSERT INTO tournament_lists VALUES (?, ?)";
  // The oldest fills first. One where the player already sits is passed over, so attending twice
  // leads to two tournaments.
  for (const auto& row :
       world.rows(kWaiting, {static_cast<int>(Phase::Waiting), static_cast<int>(player.edition)})) {
    auto& waiting = world.tournament(row["id"].toInt64());
    if (waiting.seatOf(player.id)) continue;
    sit(world, waiting, player);
    world.run(kList, {player.id, waiting.id});
    return waiting;
  }
  auto& fresh = world.add(
      Tournament{.edition = player.edition, .seats = {Seat{.player = player.id}}, .createdAt = now()});
  world.run(kList, {player.id, fresh.id});
  // Two to four guests, or none if opponents are switched off. They are put in without sit, so
  // nothing begins and nobody is told: with the player that makes up to five seats, which has to
  // stay below kSeats.
  const int already = world.switches.opponents ? 2 + chance(3) : 0;
  for (int i = 0; i < already; ++i)
    if (const auto* guest = findGuest(world, fresh)) fresh.seats.push_back({.player = guest->id});
  schedule(world, fresh);
  return fresh;
}

void play(World& world, Tournament& tournament, Seat& seat, const std::vector<int>& choices, int seconds) {
  seat.played = true;
  seat.playsAt = 0;
  seat.choices = choices;
  seat.score = 0;
  // There may be fewer choices than questions but not more, as each index is looked up among the
  // questions.
  for (size_t i = 0; i < choices.size(); ++i)
    seat.score += choices[i] == world.question(tournament.questions[i].id).correct;
  seat.seconds = std::clamp(seconds, 0, kTournamentClock);
  tellOthers(world, tournament, seat, Event::TOURNAMENT_NEW_RESULT);
  planNext(world, tournament);
}

void giveUp(World& world, Tournament& tournament, Seat& seat) {
  // played stays as it was, so whoever gives up before playing is paid like one who never played.
  seat.gaveUp = true;
  // Clients take this one as the end of the tournament, so nobody else may get it.
  world.send(world.player(seat.player), Event::TOURNAMENT_EVENT_GIVE_UP,
             tournamentEvent(world, tournament, seat, seat));
  tellOthers(world, tournament, seat, Event::TOURNAMENT_NEW_RESULT);
  planNext(world, tournament);
}

Json payPlace(Player& player, size_t place, bool played) {
  // Trophies stop at 0: a place that takes 5 from a player with 3 leaves none. Without a game, a
  // place can take but not give.
  player.trophies = std::max(0, player.trophies + (played ? kStars[place] : std::min(0, kStars[place])));
  const bool wins = played && place < kTournamentPrizes.size();
  if (wins) ++player.medals[place];
  auto told =
      wins ? gain(player, kTournamentPrizes[place].coins, kTournamentPrizes[place].xp) : gain(player, 0, 0);
  return told.set("new_score", player.score);
}

// With opponents switched off the times become 0, which goOn takes as never. A game is otherwise
// due after half the clock plus a product of two draws, at most 59 * 29 = 1711 seconds but about
// 428 on average, before pauseOfPeople adapts it.
void schedule(World& world, Tournament& tournament) {
  const bool come = world.switches.opponents;
  tournament.nextSeatAt = come ? Clock::unixMilliseconds() + pauseOfPeople(world, usualPause()) : 0;
  for (auto& seat : tournament.seats) {
    if (seat.done() || !world.player(seat.player).bot) continue;
    // Most play soon, a few take their time.
    const int usual = 1000 * (kTournamentClock / 2 + chance(60) * chance(30));
    seat.playsAt = come && tournament.phase == Phase::Playing
                       ? Clock::unixMilliseconds() + pauseOfPeople(world, usual)
                       : 0;
  }
  planNext(world, tournament);
}

void fill(World& world, Tournament& tournament) {
  while (tournament.phase == Phase::Waiting) {
    const auto* guest = findGuest(world, tournament);
    if (!guest) return;
    sit(world, tournament, *guest);
  }
}

void goOn(World& world, Tournament& tournament) {
  const int64_t time = Clock::unixMilliseconds();
  // Goes on from the planned time, not from the present, so guests missed during a standstill
  // arrive in one go. The time moves before sit is called, because the last seat begins the
  // tournament and schedule then sets it anew.
  while (tournament.phase == Phase::Waiting && tournament.nextSeatAt && tournament.nextSeatAt <= time) {
    tournament.nextSeatAt += pauseOfPeople(world, usualPause());
    if (const auto* guest = findGuest(world, tournament)) sit(world, tournament, *guest);
  }
  for (auto& seat : tournament.seats)
    if (seat.playsAt && seat.playsAt <= time) playAsOwn(world, tournament, seat);
  if (tournament.phase == Phase::Playing && (tournament.allDone() || tournament.openUntil <= now()))
    finish(world, tournament);
  planNext(world, tournament);
}

VideoEntries videoEntries(const Player& player) {
  if (player.entryVideosUntil <= now()) return {.left = kEntryVideos};
  const int left = kEntryVideos - player.entryVideos;
  return {.left = left, .nextAt = left ? 0 : player.entryVideosUntil};
}

void useVideoEntry(Player& player) {
  constexpr int kPause = 6 * 3600;
  const int left = videoEntries(player).left;
  if (!left) throw Refusal(phrases::kAdTooSoon);
  // Each video starts the six hours again: after three at 10:00, 11:00 and 12:00 the next is
  // possible at 18:00. By then videoEntries gives all three back, so the count restarts at 1.
  player.entryVideos = kEntryVideos - left + 1;
  player.entryVideosUntil = now() + kPause;
}

std::vector<int64_t> tournamentsOf(World& world, const Player& player, int ended) {
  // CROSS JOIN makes SQLite start from the player's own list instead of all tournaments. One half
  // takes every phase below Finished, the other the latest ended ones, so Finished has to stay the
  // highest phase.
  static const std::string listed =
      "SELECT tournament FROM tournament_lists CROSS JOIN tournaments ON id = tournament WHERE player = ?1 "
      "AND "
      "phase ";
  static const std::string all = "SELECT * FROM (" + listed + "< ?2) UNION ALL SELECT * FROM (" + listed +
                                 "= ?2 ORDER BY tournament DESC LIMIT ?3) ORDER BY tournament DESC";
  std::vector<int64_t> ids;
  for (const auto& row : world.rows(all, {player.id, static_cast<int>(Phase::Finished), ended}))
    ids.push_back(row["tournament"].toInt64());
  return ids;
}

void clearEndedTournaments(World& world, const Player& player) {
  // SQLite takes a negative limit as none.
  constexpr int kAll = -1;
  for (const auto id : tournamentsOf(world, player, kAll)) {
    auto& tournament = world.tournament(id);
    // attend gives a seat to whoever it lists, so seatOf finds one. A tournament given up leaves
    // the list even while others still play, and its own row stays.
    if (tournament.phase == Phase::Finished || tournament.seatOf(player.id)->gaveUp)
      world.run("DELETE FROM tournament_lists WHERE player = ? AND tournament = ?", {player.id, id});
  }
}

}  // namespace velmora::server
