/*
 * Builds the JSON in which clients see players, games and rounds. A game is seen from one side, 0
 * or 1, and the opponent is 1 - side; gameWithRounds takes the view from gameView and adds a
 * roundView for each round. The Seal is handed down unchanged, and roundView decides by it what is
 * enciphered, which one's own answers never are.
 */
#include "server/views.h"

#include "server/clans/clan_views.h"
#include "server/questions/asking.h"

namespace velmora::server {

namespace {

Json answersView(World& world, const Round& round, int side, bool seal) {
  Json views = Json::array();
  for (size_t i = 0; i < kQuestions; ++i) {
    const auto& answer = round.answers[static_cast<size_t>(side)][i];
    // Without a choice the status is 0, whatever `right` says; a wrong choice gives -1.
    int status = answer.choice <= 0 ? 0 : answer.right ? 1 : -1;
    auto id = std::to_string(round.questions[i]);
    // The question's id goes into the sealing as text, while the id and number in the view stay
    // plain.
    auto value = [&](int plain) {
      return seal ? Json(sealed(world, std::to_string(plain), id)) : Json(plain);
    };
    views.add(Json::object({{"question_id", round.questions[i]},
                            {"question_number", static_cast<int>(i) + 1},
                            {"status", value(status)},
                            {"answer", value(answer.choice)}}));
  }
  return views;
}

}  // namespace

// The server's own count as online at any time, people for kOnlineSeconds after they were last
// seen.
Json playerView(const Player& player) {
  return Json::object({{"id", player.id},
                       {"name", player.name},
                       {"level", player.level},
                       {"score", player.score},
                       {"online", player.bot || now() - player.seenAt < kOnlineSeconds},
                       {"avatar", Json::object({{"face_id", player.avatar.face},
                                                {"eye_id", player.avatar.eye},
                                                {"mouth_id", player.avatar.mouth},
                                                {"hair_id", player.avatar.hair},
                                                {"special_id", player.avatar.special}})}});
}

Json playerView(World& world, const Player& player) {
  auto view = playerView(player);
  // Without a clan the member is left out, not set to null.
  if (player.clan) view.set("clan", clanSummary(world.clan(player.clan)));
  return view;
}

Json roundView(World& world, const Game& game, int side, size_t index, Seal seal) {
  const auto& round = game.rounds[index];
  auto edition = world.player(game.players[static_cast<size_t>(side)]).edition;
  const auto* category = world.questions.category(round.category);
  Json questions = Json::array();
  for (auto id : round.questions)
    questions.add(questionView(world, world.question(id), round.category, edition, seal == Seal::Everything));
  auto view = Json::object(
      {{"id", roundId(game.id, index)},
       {"number", static_cast<int>(index) + 1},
       {"category", Json::object({{"id", round.category}, {"title", category->title.in(edition)}})},
       {"questions", questions},
       {"my_results", answersView(world, round, side, false)}});
  // Somebody who waits sees by these that the opponent is in the middle of the round.
  bool opponentIsPlaying = !round.playedBy(side) && game.running() && game.toMove() == 1 - side;
  // If side 0 has yet to play and side 1 is to move, side 0 already gets side 1's answers as they
  // stand, with 0 for those still open. Otherwise they are left out until the opponent has played
  // the round.
  if (round.playedBy(1 - side) || opponentIsPlaying)
    view.set("opponent_results", answersView(world, round, 1 - side, seal != Seal::Nothing));
  return view;
}

Json gameView(World& world, const Game& game, int side) {
  auto view = Json::object({{"id", game.id},
                            {"current_round_number", game.roundNumber()},
                            {"state", static_cast<int>(game.state(side))},
                            {"created_at", game.createdAt},
                            {"updated_at", game.updatedAt},
                            {"my_score", game.score(side)}});
  // Without an opponent both members are missing, whereas scores gives opponent_score in any case.
  if (game.opponentOf(side))
    view.set("opponent", playerView(world, world.player(game.opponentOf(side))))
        .set("opponent_score", game.opponentScore(side));
  return view;
}

Json gameWithRounds(World& world, const Game& game, int side, Seal seal) {
  auto view = gameView(world, game, side);
  Json rounds = Json::array();
  for (size_t i = 0; i < game.rounds.size(); ++i) rounds.add(roundView(world, game, side, i, seal));
  return view.set("rounds", rounds);
}

Json scores(const Game& game, int side) {
  return Json::object(
      {{"game_id", game.id}, {"my_score", game.score(side)}, {"opponent_score", game.opponentScore(side)}});
}

}  // namespace velmora::server
