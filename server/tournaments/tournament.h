#pragma once
#include <array>
#include <cstdint>
#include <vector>

#include "core/json.h"
#include "server/edition.h"

namespace velmora::server {

constexpr int kTournamentLevel = 8;  // opens tournaments
constexpr size_t kSeats = 10;
constexpr size_t kTournamentQuestions = 12;  // clients count on exactly so many
constexpr int kTournamentClock = 180;        // seconds that a player has for all questions together
constexpr int kTournamentSeconds = 3600;     // in which everybody may play

// What the best three win. Entry, rules and ranking promise it.
struct TournamentPrize {
  int coins, xp;
  In3<const char*> title;
};
inline constexpr std::array kTournamentPrizes{
    TournamentPrize{60, 20, {"المركز الأول", "نفر اول", "First place"}},
    TournamentPrize{45, 16, {"المركز الثاني", "نفر دوم", "Second place"}},
    TournamentPrize{30, 12, {"المركز الثالث", "نفر سوم", "Third place"}}};
// Trophies that each place brings or costs. Nobody ever has fewer than none.
inline constexpr std::array<int, kSeats> kStars{5, 4, 3, 2, 1, 1, -1, -1, -2, -3};

struct Seat {
  int64_t player = 0;
  bool played = false, gaveUp = false;
  int score = 0;             // right answers
  int seconds = 0;           // of the clock
  std::vector<int> choices;  // from 1; 0: none in time
  int64_t playsAt = 0;       // Unix milliseconds: when one of the server's own will play; 0: never

  bool done() const { return played || gaveUp; }
  bool isBefore(const Seat& other) const {
    return score != other.score ? score > other.score : seconds < other.seconds;
  }
  bool operator==(const Seat&) const = default;
};

// Ten players who answer the same questions, each when it suits them.
struct Tournament {
  static constexpr const char* kTable = "tournaments";
  enum class Phase { Waiting, Playing, Finished };  // stored

  struct Question {
    int category = 0;
    int64_t id = 0;
    bool operator==(const Question&) const = default;
  };

  int64_t id = 0;
  Edition edition = Edition::Arabic;
  Phase phase = Phase::Waiting;
  std::vector<Seat> seats;          // those taken, in their order
  std::vector<Question> questions;  // once it has started
  int64_t createdAt = 0;
  int64_t nextSeatAt = 0;  // Unix milliseconds: when the next of the server's own comes; 0: never
  int64_t endsAt = 0;      // as the players are told
  int64_t openUntil = 0;   // later than that when somebody began just before the end

  Seat* seatOf(int64_t player);
  bool allDone() const;
  std::vector<Seat> ranking() const;  // the best first

  bool operator==(const Tournament&) const = default;
};

Json toColumn(const std::vector<Seat>& seats);
void fromColumn(const Json& column, std::vector<Seat>& seats);
Json toColumn(const std::vector<Tournament::Question>& questions);
void fromColumn(const Json& column, std::vector<Tournament::Question>& questions);

template <class Visit>
void fields(Tournament& t, Visit visit) {
  visit("edition", t.edition);
  visit("phase", t.phase);
  visit("seats", t.seats);
  visit("questions", t.questions);
  visit("created_at", t.createdAt);
  visit("next_seat_at", t.nextSeatAt);
  visit("ends_at", t.endsAt);
  visit("open_until", t.openUntil);
}

}  // namespace velmora::server
