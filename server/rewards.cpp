/*
 * Works out what games bring and applies it to the `Player` it is given. A single game goes
 * through `reward`: it counts the game, adds the points, and lets `gain` add coins and experience
 * and raise the level. `rewardAll` does the same for a batch, without boosters or boards. Hearts
 * grow back by the clock, so `growHearts` has to run before their number is read or lowered.
 */
#include "server/rewards.h"

#include <algorithm>

#include "core/ad_check.h"
#include "server/client_config.h"
#include "server/scores.h"

namespace velmora::server {

namespace {

struct Gain {
  int coins;
  int xpPercent;  // for each right answer
  int score;
};

constexpr int kLevelCoins = 50;

// Giving up takes the default and brings nothing.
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
  // Giving up counts as lost.
  ++(outcome == Outcome::Won ? player.won : outcome == Outcome::Tied ? player.tied : player.lost);
  player.correct += correct;
  if (correct == kRounds * kQuestions) ++player.perfect;
}

}  // namespace

// Grows by 10 a level: 30 for level 1, 40 for level 2.
int maxXp(int level) { return 20 + 10 * level; }

// One more than the players of the same edition with a higher score, so equal scores share a rank.
int rank(World& world, const Player& player) {
  return world
             .row("SELECT COUNT(*) AS better FROM players WHERE edition = ? AND score > ?",
                  {static_cast<int>(player.edition), player.score})["better"]
             .toInt() +
         1;
}

Json totals(World& world, const Player& player) {
  return Json::object({{"rank", rank(world, player)},
                       {"new_coin", player.coins},
                       {"new_score", player.score},
                       {"current_xp", player.xp}});
}

Json gain(Player& player, int coins, int xp) {
  if (player.bot && player.id) xp = 0;  // whoever has moved in stays a good match for newcomers
  player.coins += coins;
  // Kept for `acceptAdvert`, and just when experience really changes; a gain of coins alone must
  // not overwrite it.
  if (xp) player.formerXp = player.xp;
  player.xp += xp;
  const int before = player.level;
  // One gain can bring several levels. At level 1 with 25, a gain of 50 makes 75: 30 end level 1,
  // 40 end level 2, and 5 are left at level 3, with 100 coins on top.
  for (; player.xp >= maxXp(player.level); ++player.level) {
    player.xp -= maxXp(player.level);
    player.coins += kLevelCoins;
  }
  auto told = Json::object({{"new_coin", player.coins}, {"current_xp", player.xp}});
  if (player.level != before)
    told.set("change_level", true)
        .set("level", player.level)
        .set("max_xp", maxXp(player.level))
        .set("reward_coin", kLevelCoins * (player.level - before));
  return told;
}

void addPoints(World& world, Player& player, int points) {
  player.score += points;
  addScore(world, pointsBoard(player.edition), player.id, points);
}

Json reward(World& world, Player& player, Outcome outcome, int correct) {
  count(player, outcome, correct);
  auto [coins, xpPercent, score] = gainOf(outcome);
  if (outcome != Outcome::GaveUp) addPoints(world, player, correct + score);
  const int power = player.boosterUntil > now() ? player.boosterPower : 1;
  // Rounds down, but a game that wasn't given up brings at least 1 before the booster multiplies
  // it. Seven right answers in a won game give 10; one in a lost game gives 1 instead of 0.
  const int xp = xpPercent ? std::max(1, correct * xpPercent / 100) * power : 0;
  return gain(player, coins, xp)
      .set("added_coins", coins)
      .set("added_xp", xp)
      .set("new_score", player.score)
      .set("rank", rank(world, player));
}

int rewardAll(Player& player, const Results& results) {
  const int games = results.won + results.tied + results.lost;
  // Also keeps the division by `games` below from dividing by zero.
  if (!games) return 0;
  int coins = 0, points = results.correct;
  int64_t xp = 0;
  for (auto [outcome, count] : {std::pair(Outcome::Won, results.won), std::pair(Outcome::Tied, results.tied),
                                std::pair(Outcome::Lost, results.lost)}) {
    const Gain one = gainOf(outcome);
    coins += one.coins * count;
    points += one.score * count;
    // Spreads the right answers evenly over the games. With 40 right in 6 won and 4 lost games,
    // the won ones bring 36 and the lost ones 8. The product is taken in 64 bits and divided last,
    // to lose little by rounding.
    xp += int64_t{results.correct} * one.xpPercent * count / games / 100;
  }
  player.played += games;
  player.won += results.won;
  player.tied += results.tied;
  player.lost += results.lost;
  player.correct += results.correct;
  player.perfect += results.perfect;
  player.score += points;
  gain(player, coins, static_cast<int>(xp));
  return points;
}

void pay(Player& player, int coins) {
  // Checked before anything is taken, so a refusal leaves the coins as they were.
  if (player.coins < coins) throw Refusal(phrases::kTooFewCoins);
  player.coins -= coins;
}

void acceptAdvert(const Player& player, const Json& key) {
  const auto value = key.toInt64(0);
  // The former value lets a client through that hasn't yet heard of the latest gain.
  if (value != adCheckValue(player.xp) && value != adCheckValue(player.formerXp))
    throw Refusal(phrases::kOutdated);
}

void takeCoins(Player& player, int coins) { player.coins = std::max(0, player.coins - coins); }

void growHearts(Player& player) {
  const auto grown = (now() - player.heartsAt) / kHeartSeconds;
  // Growth stops at `kMaxHearts`, but whoever has more than that keeps them.
  player.hearts =
      std::max(player.hearts, static_cast<int>(std::min<int64_t>(kMaxHearts, player.hearts + grown)));
  // Moves on by whole intervals, so a started one isn't lost: after two and a half, two are used
  // up and the half counts towards the next heart.
  player.heartsAt += grown * kHeartSeconds;
}

void needHeart(Player& player) {
  growHearts(player);
  if (!player.hearts) throw Refusal(phrases::kNoHeart);
}

void payHeart(Player& player) {
  needHeart(player);
  takeHeart(player);
}

void takeHeart(Player& player) {
  growHearts(player);
  if (!player.hearts) return;
  // With full hearts nothing was growing, so the wait for the next one starts now. Has to be asked
  // before the heart is taken.
  if (player.hearts >= kMaxHearts) player.heartsAt = now();
  --player.hearts;
}

}  // namespace velmora::server
