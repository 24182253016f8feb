/*
 * Settles a game between clans once it is over and pays out what it brought. finish closes the
 * game, frees both clans, counts the outcome for them and then goes through their members: the
 * server's own players are paid at once, while people get an inbox entry that claimReward later
 * takes out and pays. Coins and experience are thus fixed when the game ends, not when they are
 * claimed. countGame also feeds the board of right answers from which the clans' weekly and best
 * figures are read.
 */
#include "server/clan_games/clan_game_result.h"

#include <optional>

#include "server/clan_games/clan_game_view.h"
#include "server/inbox.h"
#include "server/players/awards.h"
#include "server/record/records.h"

namespace velmora::server {

namespace {

constexpr const char* kAnswers = "clan answers";  // board of the clans of all editions

int pointsFor(Outcome outcome) {
  return outcome == Outcome::Won ? kWonClanPoints : outcome == Outcome::Tied ? kTiedClanPoints : 0;
}

struct Gain {
  int coins = 0, xp = 0;
};

// Right answers that the player has given for that clan; none when they haven't sent any to it.
std::optional<int> answersFor(const ClanGame& game, int side, int64_t player) {
  // A player whose only round had no right answer gets 0 and is still paid as one who took part.
  // Without a played round the value stays empty, and reward falls back to a Gain of zeros.
  std::optional<int> correct;
  for (const auto& round : game.rounds) {
    const auto& own = round.sides[static_cast<size_t>(side)];
    if (own.player == player && own.played()) correct = correct.value_or(0) + own.correct;
  }
  return correct;
}

// Like a match, by the player's own right answers.
Gain gainOf(Outcome outcome, int correct) {
  // These are whole numbers: 7 right answers give 10 experience in a won game (21 / 2), 7 in a
  // tied one and 3 in a lost one. The coins don't depend on the answers.
  switch (outcome) {
    case Outcome::Won:
      return {kWonClanCoins, correct * 3 / 2};
    case Outcome::Tied:
      return {kTiedClanCoins, correct};
    default:
      return {kLostClanCoins, correct / 2};
  }
}

// Whoever comes back after weeks would have to close a popup for each game that was played without them.
void forgetFormerWithout(World& world, const Player& player) {
  // Only those without a played round have 0 coins, as even a lost game brings kLostClanCoins.
  // Entries with something to claim therefore stay.
  constexpr const char* kFormer =
      "DELETE FROM inbox WHERE player = ? AND type = ? AND data ->> 'added_coins' = 0";
  world.run(kFormer, {player.id, static_cast<int>(Event::Player_Clan_Reward)});
}

void reward(World& world, const ClanGame& game, int side, Outcome outcome) {
  constexpr const char* kVictory = "INSERT OR IGNORE INTO awards VALUES (?, ?, ?)";
  const auto &own = world.clan(game.clans[static_cast<size_t>(side)]),
             &other = world.clan(game.clans[static_cast<size_t>(1 - side)]);
  for (const auto& row : world.rows("SELECT id FROM players WHERE clan = ?", {own.id})) {
    auto& player = world.player(row["id"].toInt64());
    const auto correct = answersFor(game, side, player.id);
    const auto [coins, xp] = correct ? gainOf(outcome, *correct) : Gain();
    if (outcome == Outcome::Won && correct)
      world.run(kVictory,
                {player.id, static_cast<int>(Award::ClanVictory), "clan game " + std::to_string(game.id)});
    if (player.bot) {
      gain(player, coins, xp);
      continue;
    }
    // This must come before inform, as the new entry may have 0 coins itself and would be deleted
    // again.
    forgetFormerWithout(world, player);
    inform(world, player, Event::Player_Clan_Reward,
           Json::object({{"game_id", game.id},
                         {"my_score", game.score(side)},
                         {"opponent_clan_score", game.score(1 - side)},
                         {"my_clan_name", own.title},
                         {"opponent_clan_name", other.title},
                         {"clan_added_score", pointsFor(outcome)},
                         {"added_xp", xp},
                         {"added_coins", coins}}));
  }
}

}  // namespace

Outcome outcomeOf(const ClanGame& game, int side) {
  const int own = game.score(side), other = game.score(1 - side);
  if (own != other) return own > other ? Outcome::Won : Outcome::Lost;
  return own == kPerfectClanGame ? Outcome::Won : Outcome::Tied;
}

void finish(World& world, ClanGame& game) {
  game.phase = game.allPlayed() ? ClanGame::Phase::Finished : ClanGame::Phase::Expired;
  game.updatedAt = now();
  for (int side : {0, 1}) {
    auto& clan = world.clan(game.clans[static_cast<size_t>(side)]);
    // One of the server's own clans can hold several games at a time, and its field names the one
    // begun last. An older game that ends must not clear it.
    if (clan.game == game.id) clan.game = 0;
    countGame(world, clan, outcomeOf(game, side), game.score(side));
  }
  tellClans(world, game, Event::Clan_GAME_FINISHED, Event::Clan_GAME_FINISHED, Json::object());
  for (int side : {0, 1}) reward(world, game, side, outcomeOf(game, side));
}

Json claimReward(World& world, Player& player, int64_t game) {
  // Taking and reading the entry are one statement, so a second claim finds no row and pays
  // nothing.
  constexpr const char* kTake =
      "DELETE FROM inbox WHERE player = ? AND type = ? AND data ->> 'game_id' = ? RETURNING data";
  const auto kept = world.row(kTake, {player.id, static_cast<int>(Event::Player_Clan_Reward), game});
  if (kept.isNull()) return {};
  const auto data = Json::parse(kept["data"].toText()).value();
  return gain(player, data["added_coins"].toInt(), data["added_xp"].toInt());
}

void countGame(World& world, Clan& clan, Outcome outcome, int correct) {
  // The choice yields the counter itself, so exactly one of the three goes up.
  ++(outcome == Outcome::Won ? clan.won : outcome == Outcome::Tied ? clan.tied : clan.lost);
  clan.score += pointsFor(outcome);
  clan.correct += correct;
  clan.perfect += correct == kPerfectClanGame;
  if (!clan.id) return;  // its past, before it is founded
  // addScore feeds the sum and reach the best single game, which answersThisWeek returns as total
  // and most.
  addScore(world, kAnswers, clan.id, correct);
  reach(world, kAnswers, clan.id, correct);
}

ClanAnswers answersThisWeek(World& world, const Clan& clan) {
  return {scoreIn(world, kAnswers, Period::Week, clan.id),
          recordOf(world, {kAnswers, Period::Week}, clan.id)};
}

int mostAnswers(World& world, const Clan& clan) { return recordOf(world, {kAnswers}, clan.id); }

void noteMostAnswers(World& world, const Clan& clan, int correct) {
  reachAll(world, {},
           {Json::array({kAnswers, static_cast<int>(Period::Ever), 0, clan.id, correct, clan.foundedAt})});
}

}  // namespace velmora::server
