#include <algorithm>

#include "server/call.h"
#include "server/clan_games/clan_game_result.h"
#include "server/clan_games/clan_game_view.h"
#include "server/clan_games/clan_games.h"
#include "server/clans/clan_views.h"
#include "server/clans/clans.h"
#include "server/questions/asking.h"
#include "server/repetition.h"

// The requests of games between clans, in front of their rules.
namespace velmora::server {

namespace {

// A game of the player's clan, seen from there.
struct OwnGame {
  ClanGame& game;
  int side;
};

OwnGame ownGame(Call& call, int64_t id) {
  auto& game = call.world.clanGame(id);
  const int side = game.sideOf(call.me().clan);
  if (side < 0) throw Refusal(phrases::kNoSuchGame);
  return {game, side};
}

struct OwnRound : OwnGame {
  ClanRound& round;
  ClanRound::Side& own() const { return round.sides[static_cast<size_t>(side)]; }
};

OwnRound ownRound(Call& call) {
  const auto id = call.id("round_id");
  const auto [game, side] = ownGame(call, ClanGame::gameOf(id));
  auto* round = game.roundWith(id);
  if (!round) throw Refusal(phrases::kNoSuchGame);
  return {{game, side}, *round};
}

// When the game that this tap has brought before is over, another one is wanted.
Json seekOnce(Call& call) {
  const auto& clan = clanOf(call.world, call.me());
  const bool seeksOrPlays = clan.seeksSince || clan.game;
  if (!seeksOrPlays || ledTo(call, tap(call)).isNull()) {
    seekGame(call.world, call.me());
    keep(call, tap(call), true);
  }
  auto data = Json::object({{"clan_coins", clan.coins}});
  if (const auto* game = gameOfClan(call.world, clan.id))
    data.set("game", clanGameView(call.world, *game, game->sideOf(clan.id)));
  return data;
}

Json fetch(Call& call) {
  const auto [game, side] = ownGame(call, call.id("game_id"));
  return Json::object({{"game", clanGameWithRounds(call.world, game, side)}});
}

Json begin(Call& call) {
  const auto own = ownRound(call);
  beginRound(call.world, own.game, own.round, call.me());
  return Json::object({{"round", clanRoundView(call.world, own.game, own.round, own.side, RoundFor::Play)}});
}

// Whoever may still play the round must not read its answers.
Json review(Call& call) {
  const auto own = ownRound(call);
  if (own.game.running() && !own.own().played()) throw Refusal(phrases::kNoSuchGame);
  return Json::object(
      {{"round", clanRoundView(call.world, own.game, own.round, own.side, RoundFor::Review)}});
}

void count(Call& call, const OwnRound& own) {
  if (!own.game.running()) throw Refusal(phrases::kGameOver);
  auto& me = call.me();
  const auto& questions = own.round.questions;
  const auto answers = answersTo(questions, Json::parse(call.text("answers")).value_or(Json()));
  std::vector<int> choices;
  for (size_t i = 0; i < answers.size(); ++i) {
    choices.push_back(std::clamp(answers[i]["answer"].toInt(0), 0, 4));
    noteAnswer(call.world, me.id, own.round.category, questions[i],
               choices[i] == call.world.question(questions[i]).correct);
  }
  takeCoins(me, hintCost(call.world, answers));
  noteReports(call.world, me.id, answers);
  playRound(call.world, own.game, own.round, static_cast<size_t>(own.side), choices);
}

// The client adds the round's right answers to the score itself.
Json submit(Call& call) {
  const auto own = ownRound(call);
  if (own.own().player != call.me().id) throw Refusal(phrases::kOtherAnswers);
  if (!own.own().played()) count(call, own);  // else the reply was lost, and the round comes once more
  return addMayPlay(call.world, call.me(),
                    Json::object({{"player_coins", call.me().coins},
                                  {"new_score", own.game.score(own.side) - own.own().correct}}));
}

Json claim(Call& call) { return claimReward(call.world, call.me(), call.id("game_id")); }

// A new level is told again when the reply was lost.
Json claimOnce(Call& call) { return once(call, "clan game " + call.text("game_id"), claim); }

Json status(Call& call) { return Json::object({{"play_flag", !whyNoRound(call.world, call.me())}}); }

}  // namespace

std::vector<Route> clanGameRoutes() {
  return {{"/clan/game/random", seekOnce},    {"/clan/game/fetch", fetch},   {"/clan/game/play", begin},
          {"/clan/game/round/fetch", review}, {"/clan/game/submit", submit}, {"/clan/game/claim", claimOnce},
          {"/clan/game/status", status}};
}

}  // namespace velmora::server
