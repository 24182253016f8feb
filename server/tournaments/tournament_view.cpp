/*
 * Builds the JSON that clients see of a tournament: the full view with its ranked players, a
 * sealed form of it, events about one player, and the general settings. The views share entry,
 * which describes the tournament from the side of one seat, and participant, which describes any
 * seat to others. The sealed form is made from the plain view by replacing two of its values.
 */
#include "server/tournaments/tournament_view.h"

#include "server/players/awards.h"
#include "server/questions/asking.h"
#include "server/tournaments/tournaments.h"
#include "server/views.h"

namespace velmora::server {

namespace {

using Phase = Tournament::Phase;

// The phase decides first; only while the tournament is being played does the seat matter. A
// player who is done then waits for the others, and giving up counts as done just as playing does.
const char* statusFor(const Tournament& tournament, const Seat& seat) {
  if (tournament.phase == Phase::Waiting) return "WAITING_FOR_PLAYERS";
  if (tournament.phase == Phase::Finished) return "FINISHED";
  return seat.done() ? "WAITING_FOR_RESULT" : "PLAYING";
}

Json participant(World& world, const Seat& seat) {
  const auto& player = world.player(seat.player);
  return Json::object({{"player", playerView(world, player).set("trophies", player.trophies)},
                       {"score", seat.score},
                       {"turn_played", seat.played},
                       {"total_answer_time", seat.seconds},
                       {"gave_up", seat.gaveUp}});
}

// Everything that starts with "my" comes from the given seat, so the same tournament looks
// different to each player. Despite its key, "remaining_time" carries the moment of the end and
// not a duration.
Json entry(const Tournament& tournament, const Seat& seat) {
  return Json::object({{"id", tournament.id},
                       {"status", statusFor(tournament, seat)},
                       {"joined", static_cast<int>(tournament.seats.size())},
                       {"size", static_cast<int>(kSeats)},
                       {"remaining_time", tournament.endsAt},
                       {"my_score", seat.score},
                       {"my_turn_played", seat.played},
                       {"my_gave_up", seat.gaveUp}});
}

}  // namespace

Json tournamentView(World& world, const Tournament& tournament, const Seat& seat) {
  Json players = Json::array();
  // The list goes out in ranking order, so a player's position in it is the current place, not the
  // order of joining.
  for (const auto& one : tournament.ranking()) players.add(participant(world, one));
  return entry(tournament, seat)
      .set("time", kTournamentClock)
      .set("players", players)
      .set("created_at", tournament.createdAt);
}

// Setting a name again replaces the plain value. Both values are sealed as text, so the end time,
// a number in the plain view, becomes a string here. The tournament's id goes into the sealing as
// well, so whatever opens these values has to work with the same id.
Json sealedTournament(World& world, const Tournament& tournament, const Seat& seat) {
  auto view = tournamentView(world, tournament, seat);
  for (const char* name : {"status", "remaining_time"})
    view.set(name, sealed(world, view[name].toText(), std::to_string(tournament.id)));
  return view;
}

// Two seats take part: the first is that of the player who gets the event and fills the "my"
// values, the second is the one that the event tells about.
Json tournamentEvent(World& world, const Tournament& tournament, const Seat& seat, const Seat& about) {
  return entry(tournament, seat).set("tournament_id", tournament.id).set("player", participant(world, about));
}

Json tournamentConfig(const Player& player) {
  Json awards = Json::array(), stars = Json::array();
  // The list's own length numbers the rewards while it grows: 0, 1 and 2 are added to
  // TournamentGold. The awards for second and third place must therefore follow it directly in the
  // enum, in the order of the prizes.
  for (const auto& [coins, xp, title] : kTournamentPrizes)
    awards.add(Json::object(
        {{"reward_id", static_cast<int>(Award::TournamentGold) + static_cast<int>(awards.size())},
         {"coins", coins},
         {"experience", xp},
         {"title", title.in(player.edition)}}));
  for (int star : kStars) stars.add(star);
  const auto videos = videoEntries(player);
  // The total time here is the 3600 seconds in which everybody may play, while "time" in the
  // tournament's view is the 180 seconds of one player's clock.
  return Json::object({{"required_level", kTournamentLevel},
                       {"size", static_cast<int>(kSeats)},
                       {"total_time", kTournamentSeconds},
                       {"first_rank_coins", kTournamentPrizes[0].coins},
                       {"second_rank_coins", kTournamentPrizes[1].coins},
                       {"third_rank_coins", kTournamentPrizes[2].coins},
                       {"stars", stars},
                       {"awards", awards},
                       {"remaining_advertise_times", videos.left},
                       {"next_advertise_at", videos.nextAt}});
}

}  // namespace velmora::server
