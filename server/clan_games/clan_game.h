#pragma once
#include <array>
#include <cstdint>
#include <vector>

#include "core/json.h"
#include "server/edition.h"

namespace velmora::server {

constexpr int kClanGameSeconds = 86400;
constexpr int kClanGameRounds = 19;      // one for each category, where an edition has so many
constexpr int kClanRoundQuestions = 10;  // so 190 right answers are a perfect game, for which clients look
constexpr int kClanRoundsEach = 2;       // that a member may play in one game, for one ticket
constexpr int kClanGameEntry = 50;       // coins of the clan, for each member who can play
constexpr int kClanRoundSeconds = 600;   // in which whoever has begun a round in time may still send it

// Both clans answer the same questions, each by one member.
struct ClanRound {
  struct Side {
    int64_t player = 0;        // 0: the round is free
    std::vector<int> choices;  // from 1; 0: none in time. None at all until it is played.
    int correct = 0;
    int64_t playsUntil = 0;  // Unix milliseconds: when one of the server's own is through with it; 0: never

    bool played() const { return !choices.empty(); }
    bool operator==(const Side&) const = default;
  };

  int category = 0;
  std::vector<int64_t> questions;  // once somebody has begun it
  std::array<Side, 2> sides;

  bool operator==(const ClanRound&) const = default;
};

// A game of one clan against another, within a day.
struct ClanGame {
  static constexpr const char* kTable = "clan_games";
  enum class Phase { Playing, Finished, Expired };  // stored. It ends when all is played or the day is over.

  int64_t id = 0;
  Edition edition = Edition::Arabic;
  Phase phase = Phase::Playing;
  std::array<int64_t, 2> clans{};
  // Unix milliseconds: when one of the server's own begins a round; 0: never.
  std::array<int64_t, 2> nextRoundAt{};
  std::vector<ClanRound> rounds;
  int64_t createdAt = 0, updatedAt = 0;
  int64_t endsAt = 0;     // as the players are told
  int64_t openUntil = 0;  // later than that when somebody began a round just before the end

  bool running() const { return phase == Phase::Playing; }
  int sideOf(int64_t clan) const { return clan == clans[0] ? 0 : clan == clans[1] ? 1 : -1; }
  int score(int side) const;  // right answers
  int roundsOf(int64_t player) const;
  bool allPlayed() const;

  // Rounds are asked for by ids of their own, in which the game's stands too.
  int64_t roundId(size_t index) const { return id * kIds + static_cast<int64_t>(index) + 1; }
  static int64_t gameOf(int64_t round) { return round / kIds; }
  ClanRound* roundWith(int64_t roundId);

  bool operator==(const ClanGame&) const = default;

 private:
  static constexpr int64_t kIds = 100;
};

Json toColumn(const std::vector<ClanRound>& rounds);
void fromColumn(const Json& column, std::vector<ClanRound>& rounds);

template <class Visit>
void fields(ClanGame& g, Visit visit) {
  visit("edition", g.edition);
  visit("phase", g.phase);
  visit("clan", g.clans[0]);
  visit("other", g.clans[1]);
  visit("next_round_at", g.nextRoundAt[0]);
  visit("next_round_of_other_at", g.nextRoundAt[1]);
  visit("rounds", g.rounds);
  visit("created_at", g.createdAt);
  visit("updated_at", g.updatedAt);
  visit("ends_at", g.endsAt);
  visit("open_until", g.openUntil);
}

}  // namespace velmora::server
