/*
 * Turns games and rounds into the Json that a client gets, and sends the events about them to the
 * members of both clans. Each view is built for one side, an index into the game's clans and each
 * round's sides, and the other side is 1 minus it. clanRoundView serves the pages as well as the
 * events, and its RoundFor decides whether the opponent's results are sealed and whether questions
 * come along.
 */
#include "server/clan_games/clan_game_view.h"

#include "server/clan_games/clan_games.h"
#include "server/clans/clan_feed.h"
#include "server/clans/clan_views.h"
#include "server/questions/asking.h"
#include "server/views.h"

namespace velmora::server {

namespace {

// The index comes from the round's address, so the round must be an element of game.rounds itself.
// A copy would give a meaningless id, and the same holds for the number in clanRoundView.
int64_t idOf(const ClanGame& game, const ClanRound& round) {
  return game.roundId(static_cast<size_t>(&round - game.rounds.data()));
}

// Before a round is played there is an entry for each question too. The client writes its answers into them,
// and sees by them that somebody plays.
Json results(World& world, const ClanGame& game, const ClanRound& round, size_t whose, bool seal) {
  const auto& side = round.sides[whose];
  Json results = Json::array();
  if (!side.player) return results;
  // An entry not yet played has -1 as its answer while the game runs. Afterwards it has 0, the
  // same as a question left without a choice.
  const int unplayed = game.running() ? -1 : 0;
  for (size_t i = 0; i < round.questions.size(); ++i) {
    const auto id = round.questions[i];
    const int choice = side.played() ? side.choices[i] : unplayed;
    // If 3 is right, a choice of 3 gives 1 and a choice of 2 gives -1. Both 0 and -1 as the choice
    // give 0, so a missing answer isn't shown as a wrong one.
    const int status = choice <= 0 ? 0 : choice == world.question(id).correct ? 1 : -1;
    // Status and answer go through here, so both are sealed or both are plain numbers. The
    // question's id and number stay readable either way.
    const auto value = [&](int plain) {
      return seal ? Json(sealed(world, std::to_string(plain), std::to_string(id))) : Json(plain);
    };
    results.add(Json::object({{"status", value(status)},
                              {"answer", value(choice)},
                              {"question_id", id},
                              {"question_number", static_cast<int>(i) + 1}}));
  }
  return results;
}

void tell(World& world, int64_t clan, Event event, Json data) {
  callMembers(world, clan, Json::object({{"type", static_cast<int>(event)}, {"data", std::move(data)}}));
}

}  // namespace

Json clanGameView(World& world, const ClanGame& game, int side) {
  // The phase is the index, so the names must stand in the order of its enumerators.
  constexpr const char* kStates[] = {"PLAYING", "FINISHED", "EXPIRED"};
  return Json::object({{"id", game.id},
                       {"state", kStates[static_cast<size_t>(game.phase)]},
                       {"my_score", game.score(side)},
                       {"opponent_score", game.score(1 - side)},
                       {"opponent", clanSummary(world.clan(game.clans[static_cast<size_t>(1 - side)]))},
                       {"created_at", game.createdAt},
                       {"updated_at", game.updatedAt},
                       {"ending_time", game.endsAt}});
}

Json clanGames(World& world, const Clan& clan) {
  Json games = Json::array();
  for (const auto id : gamesOf(world, clan)) {
    const auto& game = world.clanGame(id);
    // Games that are over are listed whatever clan.game says, while of the running ones only the
    // current one is.
    if (game.running() && clan.game != id) continue;  // begun before any of the people came
    games.add(clanGameView(world, game, game.sideOf(clan.id)));
  }
  return games;
}

Json clanRoundView(World& world, const ClanGame& game, const ClanRound& round, int side, RoundFor use) {
  const auto own = static_cast<size_t>(side), other = 1 - own;
  // The viewer's own results are always plain. The opponent's are sealed where the viewer's clan
  // may still have to play the round, since they would give away right answers.
  const bool seal = use == RoundFor::List || use == RoundFor::Play;
  auto view = Json::object({{"id", idOf(game, round)},
                            {"number", static_cast<int>(&round - game.rounds.data()) + 1},
                            {"category_id", round.category},
                            {"my_results", results(world, game, round, own, false)},
                            {"opponent_results", results(world, game, round, other, seal)}});
  // A side that nobody has taken gets no player entry at all, and its results are an empty list.
  for (const auto& [name, which] : {std::pair("our_player", own), std::pair("opponent_player", other)})
    if (const auto player = round.sides[which].player)
      view.set(name, playerView(world, world.player(player)));
  if (use == RoundFor::List || use == RoundFor::Event) return view;
  Json questions = Json::array();
  for (const auto id : round.questions)
    questions.add(questionView(world, world.question(id), round.category, game.edition, true));
  return view.set("questions", questions);
}

Json clanGameWithRounds(World& world, const ClanGame& game, int side) {
  Json rounds = Json::array();
  for (const auto& round : game.rounds) rounds.add(clanRoundView(world, game, round, side, RoundFor::List));
  return clanGameView(world, game, side).set("rounds", rounds);
}

void tellSearch(World& world, const Clan& clan, const Player& leader) {
  // seekGame takes the cost before it calls this, so the members see the coins that are left.
  tell(world, clan.id, Event::Clan_GAME_STARTED,
       Json::object({{"clan_member", memberView(world, leader)}, {"coins", clan.coins}}));
}

void tellClans(World& world, const ClanGame& game, Event event, Event ofOther, Json data, int ours) {
  data.set("game_id", game.id);
  // The data is copied here, not moved, because the second call needs it too.
  tell(world, game.clans[static_cast<size_t>(ours)], event, data);
  tell(world, game.clans[static_cast<size_t>(1 - ours)], ofOther, data);
}

void tellBusy(World& world, const ClanGame& game, const ClanRound& round, const Player& player) {
  tellClans(world, game, Event::Clan_GAME_PLAYER_BUSY, Event::Clan_GAME_OPPONENT_BUSY,
            Json::object({{"round_id", idOf(game, round)}, {"clan_member", memberView(world, player)}}),
            game.sideOf(player.clan));
}

void tellPlayed(World& world, const ClanGame& game, const ClanRound& round, size_t side) {
  const auto show = [&](int whom, Event event, RoundFor use) {
    tell(world, game.clans[static_cast<size_t>(whom)], event,
         Json::object({{"game_id", game.id}, {"clanRound", clanRoundView(world, game, round, whom, use)}}));
  };
  // The view is built once for each clan, as my_results and opponent_results change places between
  // them. The other clan may not have played this round yet, so it gets the sealed form.
  const int own = static_cast<int>(side);
  show(own, Event::Clan_GAME_PLAYER_PLAYED, RoundFor::Event);
  show(1 - own, Event::Clan_GAME_OPPONENT_PLAYED_ENCRYPTED, RoundFor::List);
}

}  // namespace velmora::server
