#include "server/views.h"

namespace velmora::server {

namespace {

constexpr int kAnswerSeconds = 20;

// What the other players chose: the harder the question, the fewer got it right. Always the same for one
// question.
std::array<int, 4> popularity(const Question& question) {
  std::array<int, 4> shares{};
  auto seed = static_cast<int>(question.id * 7919 % 1000);
  size_t right = static_cast<size_t>(question.correct - 1);
  shares[right] = 85 - 15 * question.difficulty + seed % 13;
  int left = 100 - shares[right];
  for (size_t i = 0, others = 3; i < 4; ++i) {
    if (i == right) continue;
    shares[i] = --others ? left * (30 + (seed >> i) % 30) / 100 : left;
    left -= shares[i];
  }
  return shares;
}

// Some first letters would not survive the cipher under some keys. The token carries a part of its key, so
// another one is taken for those.
std::string sealed(const PayloadCipher& cipher, const std::string& text, const std::string& id) {
  auto token = cipher.XorTransform(text, id);
  for (char c = 'a'; cipher.Decrypt(token, id) != text && c <= 'z'; ++c) {
    std::string part(6, c);
    auto body = cipher.XorTransform(text, "", true, cipher.DeriveKey(id, part));
    token = PayloadCipher::ToBase64(PayloadCipher::ToBase64(body) + ":" + part);
  }
  return token;
}

Json questionView(World& world, const Question& question, int category, Edition edition, bool seal) {
  auto id = std::to_string(question.id);
  auto text = [&](const std::string& plain) {
    return seal ? Json(sealed(world.cipher, PayloadCipher::ToBase64(plain), id)) : Json(plain);
  };
  auto number = [&](int plain) {
    return seal ? Json(sealed(world.cipher, std::to_string(plain), id)) : Json(plain);
  };

  Json choices = Json::array(), shares = Json::array();
  for (const auto& choice : question.choices) choices.add(text(choice.in(edition)));
  for (int share : popularity(question)) shares.add(number(share));

  auto view = Json::object({{"is_super_encrypted", seal}});
  if (seal)
    view.set("id_enc", sealed(world.cipher, id, ""));
  else
    view.set("id", question.id);
  view.set("question", text(question.text.in(edition)))
      .set("choices", choices)
      .set("answer", number(question.correct))
      .set("answer_percentage", shares)
      .set("category_id", category)
      .set("time", kAnswerSeconds)
      .set("type", question.picture.empty() ? "text" : "image");
  if (!question.picture.empty())
    view.set("image", Json::object({{"url", world.pictures + question.picture + ".png"},
                                    {"checksum", question.picture}}));
  return view;
}

Json answersView(World& world, const Round& round, int side, bool seal) {
  Json views = Json::array();
  for (size_t i = 0; i < kQuestions; ++i) {
    const auto& answer = round.answers[static_cast<size_t>(side)][i];
    int status = answer.choice <= 0 ? 0 : answer.right ? 1 : -1;
    auto id = std::to_string(round.questions[i]);
    auto value = [&](int plain) {
      return seal ? Json(sealed(world.cipher, std::to_string(plain), id)) : Json(plain);
    };
    views.add(Json::object({{"question_id", round.questions[i]},
                            {"question_number", static_cast<int>(i) + 1},
                            {"status", value(status)},
                            {"answer", value(answer.choice)}}));
  }
  return views;
}

}  // namespace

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

Json roundView(World& world, const Game& game, int side, size_t index, Seal seal) {
  const auto& round = game.rounds[index];
  auto edition = world.player(game.players[static_cast<size_t>(side)]).edition;
  const auto* category = world.questions.category(round.category);
  Json questions = Json::array();
  for (auto id : round.questions)
    questions.add(
        questionView(world, world.questions.question(id), round.category, edition, seal == Seal::Everything));
  auto view = Json::object(
      {{"id", roundId(game.id, index)},
       {"number", static_cast<int>(index) + 1},
       {"category", Json::object({{"id", round.category}, {"title", category->title.in(edition)}})},
       {"questions", questions},
       {"my_results", answersView(world, round, side, false)}});
  // Somebody who waits sees by these that the opponent is in the middle of the round.
  bool opponentIsPlaying = !round.playedBy(side) && game.running() && game.toMove() == 1 - side;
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
  if (game.opponentOf(side))
    view.set("opponent", playerView(world.player(game.opponentOf(side))))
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
