/*
 * Looks up and ranks the seats of a tournament, and turns its seats and questions into JSON text
 * that fits one column each, and back. The table of records reaches these conversions through the
 * visitor in fields, once for each direction, so the two sides of a pair must agree on keys and
 * positions.
 */
#include "server/tournaments/tournament.h"

#include <algorithm>

namespace velmora::server {

// The pointer leads into the vector itself: changes through it change the tournament, and adding
// or removing seats can leave it dangling.
Seat* Tournament::seatOf(int64_t player) {
  const auto seat = std::ranges::find(seats, player, &Seat::player);
  return seat == seats.end() ? nullptr : &*seat;
}

bool Tournament::allDone() const { return std::ranges::all_of(seats, &Seat::done); }

// Sorts a copy, since the seats themselves keep the order in which they were taken. Nine right in
// 100 seconds comes before nine in 120, and both before eight in 50; full ties stay in seat order.
std::vector<Seat> Tournament::ranking() const {
  auto sorted = seats;
  std::ranges::stable_sort(sorted, [](const Seat& a, const Seat& b) { return a.isBefore(b); });
  return sorted;
}

Json toColumn(const std::vector<Seat>& seats) {
  Json all = Json::array();
  for (const auto& seat : seats) {
    Json choices = Json::array();
    for (int choice : seat.choices) choices.add(choice);
    all.add(Json::object({{"player", seat.player},
                          {"played", seat.played},
                          {"gave_up", seat.gaveUp},
                          {"score", seat.score},
                          {"seconds", seat.seconds},
                          {"choices", choices},
                          {"plays_at", seat.playsAt}}));
  }
  return all.dump();
}

// Whatever the list held before is dropped. A value that can't be read falls back to zero or
// false.
void fromColumn(const Json& column, std::vector<Seat>& seats) {
  seats.clear();
  const auto all = Json::parse(column.toText("[]")).value_or(Json());
  for (const auto& saved : all.items()) {
    Seat seat{.player = saved["player"].toInt64(0),
              .played = saved["played"].toBool(false),
              .gaveUp = saved["gave_up"].toBool(false),
              .score = saved["score"].toInt(0),
              .seconds = saved["seconds"].toInt(0),
              .playsAt = saved["plays_at"].toInt64(0)};
    for (const auto& choice : saved["choices"].items()) seat.choices.push_back(choice.toInt(0));
    seats.push_back(std::move(seat));
  }
}

// Each question becomes a pair told apart by position alone, category first: [[3,120],[5,88]].
Json toColumn(const std::vector<Tournament::Question>& questions) {
  Json all = Json::array();
  for (const auto& [category, id] : questions) all.add(Json::array({category, id}));
  return all.dump();
}

void fromColumn(const Json& column, std::vector<Tournament::Question>& questions) {
  questions.clear();
  const auto all = Json::parse(column.toText("[]")).value_or(Json());
  for (const auto& saved : all.items()) questions.push_back({saved[0].toInt(0), saved[1].toInt64(0)});
}

}  // namespace velmora::server
