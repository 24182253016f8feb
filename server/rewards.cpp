#include "server/rewards.h"

#include <algorithm>

namespace velmora::server {

namespace {

struct Gain {
  int coins;
  int xpPercent;  // for each right answer
  int score;
};

constexpr int kLevelCoins = 50;

Gain gainOf(Outcome outcome) {
  switch (outcome) {
    case Outcome::Won:
      return {kWonCoins, 150, 10};
    case Outcome::Tied:
      return {kTiedCoins, 100, 5};
    case Outcome::Lost:
      return {kLostCoins, 50, 0};
    default:
      return {0, 0, 0};
  }
}

void count(Player& player, Outcome outcome, int correct) {
  ++player.played;
  ++(outcome == Outcome::Won ? player.won : outcome == Outcome::Tied ? player.tied : player.lost);
  player.correct += correct;
  if (correct == kRounds * kQuestions) ++player.perfect;
}

}  // namespace

int maxXp(int level) { return 20 + 10 * level; }

int rank(World& world, const Player& player) {
  return world
             .row("SELECT COUNT(*) AS better FROM players WHERE edition = ? AND score > ?",
                  {static_cast<int>(player.edition), player.score})["better"]
             .toInt() +
         1;
}

int weeklyScore(const Player& player) { return player.week == thisWeek() ? player.weeklyScore : 0; }

int weeklyRank(World& world, const Player& player) {
  return world
             .row(
                 "SELECT COUNT(*) AS better FROM players WHERE edition = ? AND week = ? AND weekly_score > ?",
                 {static_cast<int>(player.edition), thisWeek(), weeklyScore(player)})["better"]
             .toInt() +
         1;
}

Json reward(World& world, Player& player, Outcome outcome, int correct) {
  count(player, outcome, correct);
  auto gain = gainOf(outcome);
  int points = outcome == Outcome::GaveUp ? 0 : correct + gain.score;
  player.score += points;
  player.weeklyScore = weeklyScore(player) + points;
  player.week = thisWeek();
  player.coins += gain.coins;
  if (gain.xpPercent) player.xp += std::max(1, correct * gain.xpPercent / 100);

  int before = player.level;
  for (; player.xp >= maxXp(player.level); ++player.level) {
    player.xp -= maxXp(player.level);
    player.coins += kLevelCoins;
  }
  auto told = Json::object({{"rank", rank(world, player)},
                            {"new_coin", player.coins},
                            {"new_score", player.score},
                            {"current_xp", player.xp}});
  if (player.level != before)
    told.set("change_level", true)
        .set("level", player.level)
        .set("max_xp", maxXp(player.level))
        .set("reward_coin", kLevelCoins * (player.level - before));
  return told;
}

void takeCoins(Player& player, int amount) { player.coins = std::max(0, player.coins - amount); }

}  // namespace velmora::server
