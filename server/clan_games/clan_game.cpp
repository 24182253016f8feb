/*
 * Works out the score and progress of a game from its rounds, finds a round by its public id, and
 * turns the rounds into one text column and back. Nothing is cached: sums and counts go through
 * the rounds each time. The two column functions agree only by the position of the values, so they
 * have to change together.
 */
#include "server/clan_games/clan_game.h"

#include <algorithm>

namespace velmora::server {

namespace {

template <class Number>
Json list(const std::vector<Number>& numbers) {
  return Json::array({numbers.begin(), numbers.end()});
}

}  // namespace

// The side must be 0 or 1, never the -1 that sideOf gives for a third clan.
int ClanGame::score(int side) const {
  int sum = 0;
  for (const auto& round : rounds) sum += round.sides[static_cast<size_t>(side)].correct;
  return sum;
}

// A round counts as soon as the player has taken it, before any answers are in.
int ClanGame::roundsOf(int64_t player) const {
  return static_cast<int>(std::ranges::count_if(rounds, [&](const ClanRound& round) {
    return round.sides[0].player == player || round.sides[1].player == player;
  }));
}

// True for a game without rounds, too.
bool ClanGame::allPlayed() const {
  return std::ranges::all_of(
      rounds, [](const ClanRound& round) { return round.sides[0].played() && round.sides[1].played(); });
}

// In game 12, id 1203 gives index 1203 - 1200 - 1 = 2, the third round; 1200 gives -1 and so null.
// The pointer holds only until the vector of rounds is resized.
ClanRound* ClanGame::roundWith(int64_t roundId) {
  const auto index = roundId - id * kIds - 1;
  const bool ours = index >= 0 && index < static_cast<int64_t>(rounds.size());
  return ours ? &rounds[static_cast<size_t>(index)] : nullptr;
}

// One round looks like [4,[11,12],[[7,[1,0],1,0],[0,[],0,0]]]: here player 7 has answered for the
// first side, and the second is free.
Json toColumn(const std::vector<ClanRound>& rounds) {
  Json all = Json::array();
  for (const auto& round : rounds) {
    Json sides = Json::array();
    for (const auto& side : round.sides)
      sides.add(Json::array({side.player, list(side.choices), side.correct, side.playsUntil}));
    all.add(Json::array({round.category, list(round.questions), sides}));
  }
  return all.dump();
}

void fromColumn(const Json& column, std::vector<ClanRound>& rounds) {
  rounds.clear();
  const auto all = Json::parse(column.toText("[]")).value_or(Json());
  for (const auto& saved : all.items()) {
    ClanRound round{.category = saved[0].toInt(0)};
    for (const auto& question : saved[1].items()) round.questions.push_back(question.toInt64(0));
    for (size_t i = 0; i < round.sides.size(); ++i) {
      const auto& from = saved[2][i];
      auto& side = round.sides[i];
      side.player = from[0].toInt64(0);
      for (const auto& choice : from[1].items()) side.choices.push_back(choice.toInt(0));
      side.correct = from[2].toInt(0);
      side.playsUntil = from[3].toInt64(0);
    }
    rounds.push_back(std::move(round));
  }
}

}  // namespace velmora::server
