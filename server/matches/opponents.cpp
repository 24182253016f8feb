/*
 * Plays for the server's own players, the ones marked as bots, through the same functions that
 * serve people. goOn() handles a game whose planned time has come: it brings in an opponent,
 * accepts an invitation, plays a move or ends the game. These steps lead back to schedule(), which
 * plans the next time.
 */
#include "server/matches/opponents.h"

#include <algorithm>

#include "server/chance.h"
#include "server/matches/matches.h"
#include "server/players/people.h"

namespace velmora::server {

namespace {

int chooseCategory(World& world, const Game& game, Edition edition) {
  // Categories already used in the game are taken out, because openRound() would refuse them.
  auto offered = world.questions.offered(edition);
  std::erase_if(offered, [&](int id) {
    return std::any_of(game.rounds.begin(), game.rounds.end(),
                       [&](const Round& round) { return round.category == id; });
  });
  return offered.at(static_cast<size_t>(chance(static_cast<int>(offered.size()))));
}

void play(World& world, Game& game, int side) {
  const auto& player = world.player(game.players[static_cast<size_t>(side)]);
  // When the other side has opened a round, that one is answered; a new one is opened only if it's
  // this side's turn to do so.
  if (game.openingRound()) openRound(world, game, side, chooseCategory(world, game, player.edition));
  const auto& round = game.rounds.back();
  std::array<int, kQuestions> choices{};
  for (size_t i = 0; i < kQuestions; ++i)
    choices[i] = answerOf(world, player, round.category, world.question(round.questions[i]), i);
  playRound(world, game, side, game.rounds.size() - 1, choices);
}

}  // namespace

bool joinOne(World& world, Game& game) {
  constexpr int kNearest = 4;
  constexpr const char* kByLevel = "SELECT id FROM players WHERE bot AND edition = ? ORDER BY ABS(level - ?)";
  const auto& player = world.player(game.players[0]);
  std::vector<int64_t> free;
  // Takes the first four that have no unfinished game with the player, then draws one. At level
  // 10, with free ones at 9, 11, 14, 30 and 50, the last is never drawn. The caller has to tell
  // the waiting player.
  for (const auto& row : world.rows(kByLevel, {static_cast<int>(player.edition), player.level}))
    if (free.size() < kNearest && !playing(world, player, row["id"].toInt64()))
      free.push_back(row["id"].toInt64());
  if (free.empty() || !world.switches.opponents) return false;
  join(world, game, world.player(free[static_cast<size_t>(chance(static_cast<int>(free.size())))]));
  return true;
}

void goOn(World& world, Game& game) {
  auto isOurs = [&](int side) { return world.player(game.players[static_cast<size_t>(side)]).bot; };
  if (!world.switches.opponents) return expire(world, game);
  // Tested before isOurs(), since the second seat is still empty. If nobody is free, another
  // attempt is planned.
  if (game.phase == Game::Phase::Searching)
    return joinOne(world, game) ? tellOpponentFound(world, game) : schedule(world, game);
  if (game.phase == Game::Phase::Invited && isOurs(1)) return acceptInvitation(world, game);
  if (auto side = game.toMove(); side && isOurs(*side)) return play(world, game, *side);
  // Reached when a person has let the time pass.
  expire(world, game);
}

}  // namespace velmora::server
