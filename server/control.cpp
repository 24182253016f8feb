/*
 * Carries out commands that come as JSON objects, with the action's name under "do". The
 * dispatcher at the end either calls a helper here, for switches, players and tournaments, or goes
 * straight to the module in charge. Most changes take the same functions as the game itself, so
 * that their side effects happen too, while plain amounts are assigned directly. A command without
 * an answer of its own returns {"ok": true}, and an unknown one throws.
 */
#include "server/control.h"

#include <stdexcept>

#include "server/clans/clan_control.h"
#include "server/clans/clans.h"
#include "server/due.h"
#include "server/matches/matches.h"
#include "server/record/records.h"
#include "server/rewards.h"
#include "server/tournaments/tournaments.h"

namespace velmora::server {

namespace {

// One overload for each type a switch can have. The reader in set picks the conversion by the type
// of the field, so a switch of a new type needs an overload here.
void change(const Json& value, bool& into) { into = value.toBool(); }
void change(const Json& value, int& into) { into = value.toInt(); }
void change(const Json& value, double& into) { into = value.toDouble(); }
void change(const Json& value, std::string& into) { into = value.toText(); }
void change(const Json& value, Json& into) { into = value; }

// The ids are read to the end before the first tournament is filled, so fill may change phases
// without disturbing the loop.
void fillTournaments(World& world) {
  constexpr int kWaiting = static_cast<int>(Tournament::Phase::Waiting);
  for (const auto& row : world.rows("SELECT id FROM tournaments WHERE phase = ?", {kWaiting}))
    fill(world, world.tournament(row["id"].toInt64()));
}

// A switch that the command doesn't name keeps its value. Each one that is named is counted, to
// find names that nobody knows.
void set(World& world, const Json& command) {
  auto& switches = world.switches;
  size_t known = 1;  // "do"
  auto read = [&](const char* name, auto& value) {
    if (!command.has(name)) return;
    change(command[name], value);
    ++known;
  };
  read("opponents", switches.opponents);
  read("opponent_delay", switches.opponentDelay);
  read("opponent_correct", switches.opponentCorrect);
  read("sales", switches.sales);
  read("news", switches.news);
  read("adverts", switches.adverts);
  read("wheel_prize", switches.wheelPrize);
  read("new_update", switches.newUpdate);
  read("force_update", switches.forceUpdate);
  read("new_catalogues", switches.newCatalogues);
  read("lose_request_to", switches.loseRequestTo);
  read("lose_reply_to", switches.loseReplyTo);
  read("refuse", switches.refuse);
  read("refuse_message", switches.refuseMessage);
  read("trouble", switches.trouble);
  read("unreachable", switches.unreachable);
  read("slowness", switches.slowness);
  // The command {"do": "set", "opponent_delay": 0} has two keys, and known ends at 2. With a
  // misspelt name known stays at 1, and the command is refused instead of being quietly ignored.
  if (known != command.size()) throw std::runtime_error("unknown switch in " + command.dump());

  // The server's own people go by the switches from now on.
  world.run("DELETE FROM due WHERE kind IN (?, ?, ?, ?)",
            {static_cast<int>(Due::Game), static_cast<int>(Due::Tournament), static_cast<int>(Due::ClanGame),
             static_cast<int>(Due::ClanOpponent)});
  // This plans only what has no entry, so the old entries had to go first; otherwise they would
  // keep times worked out under the former switches. The four kinds deleted are the four it plans
  // again, and other kinds stay as they are.
  planWhatRuns(world);
}

// Into a clan or out of it, whatever it asks of new members.
void moveTo(World& world, Player& player, int64_t id, const std::string& role) {
  // With an id of 0 this is the whole command: the player leaves whatever clan there is and joins
  // none.
  if (player.clan && player.clan != id) leaveClan(world, player);
  if (!id) return;
  auto& clan = world.clan(id);
  // Who is in the clan already isn't entered again; then only the role changes.
  if (!player.clan) enterClan(world, player, clan);
  // An owner keeps that role whatever the command says. It passes on only when another player is
  // made owner.
  if (clan.owner == player.id) return;
  auto& owner = world.player(clan.owner);
  if (role != "OWNER")
    return setRole(world, owner, player, role == "ADMIN" ? ClanRole::Admin : ClanRole::Member);
  // The clan changes hands in order: the old owner raises the player, who then makes the old owner
  // an admin, and last the clan names its new owner. Stopping halfway would leave the roles and
  // clan.owner at odds.
  setRole(world, owner, player, ClanRole::Owner);
  setRole(world, player, owner, ClanRole::Admin);
  clan.owner = player.id;
}

// Coins, level, hearts and tickets are set to the given value, and a missing key keeps the present
// one. Points and records go through addPoints and reach instead.
void changePlayer(World& world, const Json& command) {
  auto& player = world.player(command["id"].toInt64());
  player.coins = command["coins"].toInt(player.coins);
  player.level = command["level"].toInt(player.level);
  player.hearts = command["hearts"].toInt(player.hearts);
  player.tickets = command["tickets"].toInt(player.tickets);
  if (command.has("points")) addPoints(world, player, command["points"].toInt());
  if (command.has("record")) reach(world, recordBoard(player.edition), player.id, command["record"].toInt());
  if (command.has("clan")) moveTo(world, player, command["clan"].toInt64(), command["role"].toText("MEMBER"));
  // Comes after the level, because maxXp must see the one this command may have set. If maxXp
  // gives 100, almost_next_level leaves the player at 99, and an "xp" in the same command is
  // ignored.
  player.xp =
      command["almost_next_level"].toBool(false) ? maxXp(player.level) - 1 : command["xp"].toInt(player.xp);
}

}  // namespace

Json control(World& world, const Json& command) {
  auto what = command["do"].toText("");
  if (what == "set") {
    set(world, command);
  } else if (what == "end_tokens") {
    world.tokens.endAccess();
  } else if (what == "player") {
    changePlayer(world, command);
  } else if (what == "fill_tournaments") {
    fillTournaments(world);
  } else if (what.starts_with("clan_")) {
    // Takes every name with this prefix, so a command handled here needs a name without it or a
    // branch further up.
    return controlClan(world, command);
  } else if (what == "expire_game") {
    expire(world, world.game(command["id"].toInt64()));
  } else if (what == "opponent_gives_up") {
    auto& game = world.game(command["id"].toInt64());
    // Sides are 0 and 1, so this is the other one: for a player on side 0 it is side 1 that gives
    // up.
    giveUp(world, game, 1 - game.sideOf(command["player"].toInt64()));
  } else if (what == "send") {
    world.send(world.player(command["player"].toInt64()), static_cast<Event>(command["type"].toInt()),
               command["data"]);
  } else if (what == "right_choice") {
    const auto& game = world.recordGame(command["player"].toInt64());
    // Reads the answer to the question the player's record game stands at, and changes nothing.
    return Json::object({{"ok", true}, {"choice", world.question(game.question).correct}});
  } else {
    throw std::runtime_error("unknown command " + command.dump());
  }
  return Json::object({{"ok", true}});
}

}  // namespace velmora::server
