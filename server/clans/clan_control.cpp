/*
 * Brings clans and their games into a wanted state on command, using the same functions that real
 * play uses. controlClan picks the action by "do"; commands about a game first find the running
 * game and the side meant through sideOf. Rounds are then taken and played by the server's own
 * members, and end adds points to whichever side needs them before it finishes the game. What
 * can't be done throws a runtime_error.
 */
#include "server/clans/clan_control.h"

#include <algorithm>
#include <stdexcept>

#include "server/clan_games/clan_game_result.h"
#include "server/clan_games/clan_games.h"
#include "server/clans/clans.h"
#include "server/clans/own_clans.h"

namespace velmora::server {

namespace {

// The player leads it, and it has all that a game asks for.
Clan& makeReady(World& world, Player& leader) {
  // Filling comes before the tickets, which go to whoever is in the clan at that moment.
  constexpr int kCoins = 5000, kTickets = 5;
  auto& clan = leader.clan ? world.clan(leader.clan)
                           : foundClan(world, leader, {.title = "Velmora", .description = "Velmora"});
  fillClan(world, clan, kClanGameMembers);
  clan.coins = kCoins;
  world.run("UPDATE players SET tickets = ? WHERE clan = ?", {kTickets, clan.id});
  return clan;
}

// Refers to the game without owning it, so it is meant to last no longer than one command.
struct Side {
  ClanGame& game;
  size_t index;
};

// The two sides are 0 and 1, so 1 - own is the opponent. "other" lets a test that knows one clan's
// id act for the clan it plays against.
Side sideOf(World& world, const Json& command) {
  const auto clan = command["id"].toInt64();
  auto* game = gameOfClan(world, clan);
  if (!game) throw std::runtime_error("the clan isn't playing: " + command.dump());
  const int own = game->sideOf(clan);
  return {*game, static_cast<size_t>(command["other"].toBool(false) ? 1 - own : own)};
}

// Whoever has played least of the server's own.
Player& memberFor(World& world, const ClanGame& game, size_t side) {
  Player* found = nullptr;
  for (const auto& row :
       world.rows("SELECT id FROM players WHERE clan = ? AND bot ORDER BY id", {game.clans[side]})) {
    auto& player = world.player(row["id"].toInt64());
    // Strictly fewer rounds are needed to replace the one found, so among equals the lowest id
    // stays and the choice is the same on every run.
    if (!found || game.roundsOf(player.id) < game.roundsOf(found->id)) found = &player;
  }
  if (!found)
    throw std::runtime_error("nobody of the server's own is in clan " + std::to_string(game.clans[side]));
  return *found;
}

// The one with that number, or the first that is free or begun by one of the server's own.
ClanRound& roundFor(World& world, ClanGame& game, size_t side, int number) {
  for (size_t i = 0; i < game.rounds.size(); ++i) {
    auto& own = game.rounds[i].sides[side];
    // A round that a person has begun stays theirs, and one that has been played is closed.
    // Numbers count from 1, so 3 means rounds[2]; with 0 the first open one is taken.
    const bool open = !own.player || (!own.played() && world.player(own.player).bot);
    if (open && (!number || number == static_cast<int>(i) + 1)) return game.rounds[i];
  }
  throw std::runtime_error("no such round is free");
}

void begin(World& world, const Side& side, ClanRound& round) {
  // A round that already has a player keeps them, so one that was begun by an earlier command can
  // be played by a later one.
  if (round.sides[side.index].player) return;
  auto& player = memberFor(world, side.game, side.index);
  player.tickets = std::max(player.tickets, 1);
  takeRound(world, side.game, round, player);
}

void play(World& world, const Side& side, ClanRound& round, int correct) {
  begin(world, side, round);
  std::vector<int> choices;
  for (const auto id : round.questions) {
    const int right = world.question(id).correct;
    // Wrong answers come from moving one on within 1 to 4: 2 becomes 3 and 4 becomes 1, so they
    // can't hit the right one. With `correct` at 2, the first two are right and the rest wrong.
    choices.push_back(static_cast<int>(choices.size()) < correct ? right : right % 4 + 1);
  }
  playRound(world, side.game, round, side.index, choices);
}

// Fills whole rounds and puts what is left into the last one. If a round had 5 questions, 12
// points would take three rounds with 5, 5 and 2 right. Zero or fewer points play nothing; too few
// open rounds make roundFor throw.
void score(World& world, const Side& side, int points) {
  for (; points > 0; points -= kClanRoundQuestions)
    play(world, side, roundFor(world, side.game, side.index, 0), std::min(points, kClanRoundQuestions));
}

// Whoever is behind plays on until the game ends as it is told to: 1 won, 0 tied, -1 lost.
void end(World& world, const Side& own, int result) {
  const Side other{own.game, 1 - own.index};
  const int ahead =
      own.game.score(static_cast<int>(own.index)) - own.game.score(static_cast<int>(other.index));
  // The side that has to gain gets just enough points. To win when 3 behind, ahead is -3 and it
  // plays for 1 + 3 = 4; when already 2 ahead, 1 - 2 is negative and nothing is played. To lose
  // when 2 ahead, the other side plays for 2 + 1 = 3.
  if (result > 0 || (!result && ahead < 0)) score(world, own, result - ahead);
  if (result < 0 || (!result && ahead > 0)) score(world, other, ahead - result);
  finish(world, own.game);
  planNext(world, own.game);
}

}  // namespace

Json controlClan(World& world, const Json& command) {
  const auto what = command["do"].toText();
  auto done = Json::object({{"ok", true}});
  if (what == "clan_fill") {
    fillClan(world, world.clan(command["id"].toInt64()), command["members"].toInt());
  } else if (what == "clan_ready") {
    done.set("id", makeReady(world, world.player(command["player"].toInt64())).id);
  } else if (what == "clan_opponent") {
    findOpponent(world, world.clan(command["id"].toInt64()));
    // Looking the game up again also makes the command fail when no opponent was found.
    done.set("game", sideOf(world, command).game.id);
  } else if (what == "clan_round") {
    const auto side = sideOf(world, command);
    auto& round = roundFor(world, side.game, side.index, command["number"].toInt(0));
    if (command["begin"].toBool(false))
      begin(world, side, round);
    else
      play(world, side, round, command["correct"].toInt(0));
  } else if (what == "clan_end") {
    end(world, sideOf(world, command), command["result"].toInt());
  } else {
    throw std::runtime_error("unknown command " + command.dump());
  }
  return done;
}

}  // namespace velmora::server
