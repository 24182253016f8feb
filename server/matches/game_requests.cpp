/*
 * Answers the players' requests about games: each handler finds the game, lets the functions of
 * matches.h apply the rules to it and builds the JSON reply. Handlers for an existing game go
 * through ownGame(), which turns away whoever has no seat in it, so that sideOf() can be asked for
 * the caller's side afterwards. Requests that start a game or count a round first look up with
 * ledTo() what the same request has led to and store the result with keep(), so that a repetition
 * isn't paid or played twice. Whatever isn't allowed leaves a handler as a thrown Refusal.
 */
#include <algorithm>

#include "core/match_rules.h"
#include "core/prices.h"
#include "server/call.h"
#include "server/client_config.h"
#include "server/matches/matches.h"
#include "server/matches/opponents.h"
#include "server/players/friends.h"
#include "server/questions/asking.h"
#include "server/repetition.h"
#include "server/rewards.h"
#include "server/tournaments/tournaments.h"
#include "server/views.h"

// The requests of the games between two, in front of their rules.
namespace velmora::server {

namespace {

// A stranger is told that there is no such game, not that it belongs to others. While a game still
// searches, its second seat holds 0.
Game& ownGame(Call& call, int64_t id) {
  auto& game = call.world.game(id);
  auto me = call.me().id;
  if (game.players[0] != me && game.players[1] != me) throw Refusal(phrases::kNoSuchGame);
  return game;
}
Game& ownGame(Call& call) { return ownGame(call, call.id("game_id")); }

// Beyond the limit a game costs coins, unless an advert was watched for it.
void payForGame(Call& call) {
  auto& me = call.me();
  // With kGameLimit games running, the next one is the first that isn't free. A view_ad flag sent
  // below the limit is ignored, so no advert is used up there, and coins are taken only when
  // extra_game agrees to it.
  if (me.unlimitedUntil > now() || runningGames(call.world, me) < kGameLimit) return;
  if (call.flag("view_ad")) return acceptAdvert(me, call.form["ad_key"]);
  if (!call.flag("extra_game")) throw Refusal(phrases::kGameLimit);
  pay(me, kGameCost);
}

// With somebody else about, a player waits a moment for them; alone, one of the server's own is there at
// once.
bool alone(World& world, const Player& player) {
  constexpr const char* kOthers =
      "SELECT 1 FROM players WHERE NOT bot AND edition = ? AND id != ? AND seen_at > ?";
  // No row means alone. The caller's own id is left out, or somebody seen just now would count as
  // their own company.
  return world.row(kOthers, {static_cast<int>(player.edition), player.id, now() - kOnlineSeconds}).isNull();
}

// The game that this tap has brought before, unless its player has found it meanwhile and played.
Game* broughtBefore(Call& call) {
  auto id = ledTo(call, tap(call));
  if (id.isNull()) return nullptr;
  auto& game = call.world.game(id.toInt64());
  return game.running() && !game.playedBy(game.sideOf(call.me().id)) ? &game : nullptr;
}

// Payment comes first: a refusal then leaves no game behind, and the new game doesn't count
// towards its own limit. When joinOne() finds nobody, the game stays in Searching with the time
// that schedule() has planned for it.
Game& newRandomGame(Call& call) {
  payForGame(call);
  auto& game = startRandomGame(call.world, call.me());
  if (game.phase == Game::Phase::Searching && alone(call.world, call.me())) joinOne(call.world, game);
  keep(call, tap(call), game.id);
  return game;
}

Json random(Call& call) {
  auto* before = broughtBefore(call);
  // Only a new game passes through payForGame(); one that was brought before is shown again for
  // nothing.
  const auto& game = before ? *before : newRandomGame(call);
  return Json::object(
      {{"new_coin", call.me().coins},
       {"game", gameWithRounds(call.world, game, game.sideOf(call.me().id), Seal::Everything)}});
}

// A block is checked before any coins are taken. If the other player has already invited the
// caller, invite() accepts that game instead of adding one, so it costs nothing here.
Game& newInvitation(Call& call) {
  auto& other = call.world.player(call.id("player_id"));
  if (blocks(call.world, other.id, call.me().id)) throw Refusal(phrases::kNotReachable);
  if (!invitation(call.world, other, call.me())) payForGame(call);
  auto& game = invite(call.world, call.me(), other);
  keep(call, tap(call), game.id);
  return game;
}

Json inviteByName(Call& call) {
  auto* before = broughtBefore(call);
  const auto& game = before ? *before : newInvitation(call);
  return Json::object(
      {{"new_coin", call.me().coins}, {"game", gameView(call.world, game, game.sideOf(call.me().id))}});
}

// Only the second seat was invited; without this check the sender could answer their own
// invitation.
Game& ownInvitation(Call& call) {
  auto& game = ownGame(call);
  if (game.players[1] != call.me().id) throw Refusal(phrases::kInvitationGone);
  return game;
}

Json accept(Call& call) {
  acceptInvitation(call.world, ownInvitation(call));
  call.top.set("new_coin", call.me().coins);
  return {};
}

Json reject(Call& call) {
  rejectInvitation(call.world, ownInvitation(call));
  return {};
}

Json fetch(Call& call) {
  const auto& game = ownGame(call);
  return Json::object(
      {{"game", gameWithRounds(call.world, game, game.sideOf(call.me().id), Seal::Everything)}});
}

Json quit(Call& call) {
  auto& game = ownGame(call);
  giveUp(call.world, game, game.sideOf(call.me().id));
  return {};
}

Json clearCompleted(Call& call) {
  // The caller may sit on either side, so each seat has its own update and its own column, and the
  // other player's list stays as it is. The names are spliced into the text because a placeholder
  // can stand only for a value. The comparison relies on the ended phases coming after Playing in
  // the enum.
  for (auto [player, column] : {std::pair("player", "cleared"), std::pair("opponent", "opponent_cleared")})
    call.world.run("UPDATE games SET " + std::string(column) + " = 1 WHERE " + player + " = ? AND phase > ?",
                   {call.me().id, static_cast<int>(Game::Phase::Playing)});
  clearEndedTournaments(call.world, call.me());
  return {};
}

Json setCategory(Call& call) {
  auto& game = ownGame(call);
  auto& me = call.me();
  int side = game.sideOf(me.id);
  // Has to be read before openRound(), which adds the round and so changes the answer. A repeated
  // request finds the round open and isn't charged again.
  bool fresh = game.openingRound();
  openRound(call.world, game, side, call.form["category_id"].toInt(0));
  // As with hints: the coins may be gone since, and refused, the player could open no round any more.
  if (fresh && unsealed(call.world, call.form["hint_used"], game.id) == "1")
    takeCoins(me, kOtherCategoriesPrice);
  return Json::object({{"round", roundView(call.world, game, side, game.rounds.size() - 1, Seal::Everything)},
                       {"new_coin", me.coins}});
}

Json submit(Call& call) {
  // Only the first entry of the list is used. Text that can't be parsed becomes an empty Json
  // instead of an error here.
  auto submitted = Json::parse(call.text("submittedAnswers")).value_or(Json())[0];
  auto id = submitted["round_id"].toInt64(0);
  auto& game = ownGame(call, gameOfRound(id));
  auto& me = call.me();
  int side = game.sideOf(me.id);
  auto index = indexOfRound(id);
  // The index is worked out from an id that the client sent, so it may lie beyond the rounds
  // opened so far.
  if (index >= game.rounds.size()) throw Refusal(phrases::kNoSuchGame);

  // Named after the round rather than the tap, so a second submission of the round looks up the
  // same entry whichever tap brought it.
  const auto round = "round " + std::to_string(id);
  Json told = ledTo(call, round);
  if (game.rounds[index].playedBy(side)) {
    // The reply was lost, or another phone was first: this is how the game stands with what has counted.
    told.set("game", gameWithRounds(call.world, game, side, Seal::Everything));
  } else {
    auto answers = answersTo(game.rounds[index].questions, submitted["answers"]);
    std::array<int, kQuestions> choices{};
    for (size_t i = 0; i < kQuestions; ++i) choices[i] = answers[i]["answer"].toInt(0);
    told = playRound(call.world, game, side, index, choices);
    // Taken only after playRound() has accepted the choices, since a refusal there must not cost a
    // hint. What it returned is kept when it isn't null, which is when this move ended the game,
    // so that a repeated request can still show the reward.
    takeCoins(me, hintCost(call.world, answers));
    if (!told.isNull()) keep(call, round, told);
    noteReports(call.world, me.id, answers);
  }
  return told.set("new_coin", me.coins).set("current_xp", me.xp);
}

Json reportQuestion(Call& call) {
  // The form itself has the shape of one answer, so it goes in as a list of one.
  noteReports(call.world, call.me().id, {call.form});
  return {};
}

// All of them, since an old game can be of another edition; only the player's own can be chosen.
Json categories(Call& call) {
  Json all = Json::array();
  for (const auto& category : call.world.questions.categories())
    all.add(Json::object({{"id", category.id},
                          {"title", category.title.in(call.edition)},
                          {"status", category.edition == call.edition ? "ACTIVE" : "DEACTIVE"},
                          {"icon_url", category.picture}}));
  call.top.set("categories", all);
  return {};
}

}  // namespace

std::vector<Route> gameRoutes() {
  return {{"/game/random", random},
          {"/game/invite", inviteByName},
          {"/game/accept", accept},
          {"/game/reject", reject},
          {"/game/fetch", fetch},
          {"/game/giveup", quit},
          {"/game/completed", clearCompleted},
          {"/game/setcategory", setCategory},
          {"/question/submit", submit},
          {"/question/report", reportQuestion},
          {"/question/category/get-by-country", categories, true}};
}

}  // namespace velmora::server
