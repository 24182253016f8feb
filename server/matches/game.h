#pragma once
#include <array>
#include <cstdint>
#include <optional>
#include <vector>

#include "core/json.h"
#include "core/match_rules.h"

namespace velmora::server {

struct Answer {
  int choice = -1;  // from 1; 0: none in time; -1: not played yet
  bool right = false;
  bool operator==(const Answer&) const = default;
};

struct Round {
  int category = 0;
  std::array<int64_t, kQuestions> questions{};
  std::array<std::array<Answer, kQuestions>, 2> answers;  // of each side

  bool playedBy(int side) const { return answers[static_cast<size_t>(side)][0].choice != -1; }
  bool complete() const { return playedBy(0) && playedBy(1); }
  int correct(int side) const;
  bool operator==(const Round&) const = default;
};

// One game between two sides: side 0 asked for it, side 1 joined it or was invited. Whoever plays a round
// second opens the next one.
struct Game {
  static constexpr const char* kTable = "games";
  enum class Phase { Searching, Invited, Playing, Finished, GivenUp, Expired, Refused };  // stored

  int64_t id = 0;
  std::array<int64_t, 2> players{};  // 0: nobody yet
  Phase phase = Phase::Searching;
  int opener = 0;             // side that opens the first round
  int quitter = 0;            // side that gave up or let its time run out
  std::vector<Round> rounds;  // those whose category is chosen
  int64_t createdAt = 0, updatedAt = 0;
  std::array<bool, 2> cleared{};  // removed from that side's list

  bool running() const { return phase <= Phase::Playing; }
  bool playedBy(int side) const { return !rounds.empty() && rounds[0].playedBy(side); }  // any round
  bool played() const { return playedBy(0) || playedBy(1); }
  int sideOf(int64_t player) const { return players[1] == player ? 1 : 0; }
  int64_t opponentOf(int side) const { return players[static_cast<size_t>(1 - side)]; }
  std::optional<int> toMove() const;  // the side whose turn it is, while the game runs
  bool openingRound() const;          // the next move is a new category
  GameState state(int side) const;
  int roundNumber() const;  // from 1, the one in play or to be opened
  // Right answers, as far as that side may know them: an opponent's round counts once it is answered.
  int score(int side) const;
  int opponentScore(int side) const;

  bool operator==(const Game&) const = default;
};

// Rounds are known to the clients by a number that also tells the game.
constexpr int64_t roundId(int64_t game, size_t index) { return game * 10 + static_cast<int64_t>(index) + 1; }
constexpr int64_t gameOfRound(int64_t id) { return id / 10; }
constexpr size_t indexOfRound(int64_t id) { return static_cast<size_t>(id % 10 - 1); }

Json toColumn(const std::vector<Round>& rounds);
void fromColumn(const Json& column, std::vector<Round>& rounds);

template <class Visit>
void fields(Game& g, Visit visit) {
  visit("player", g.players[0]);
  visit("opponent", g.players[1]);
  visit("phase", g.phase);
  visit("opener", g.opener);
  visit("quitter", g.quitter);
  visit("rounds", g.rounds);
  visit("created_at", g.createdAt);
  visit("updated_at", g.updatedAt);
  visit("cleared", g.cleared[0]);
  visit("opponent_cleared", g.cleared[1]);
}

}  // namespace velmora::server
