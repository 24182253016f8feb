/*
 * Chooses questions for a round, turns them into what the client shows and reads what it submits.
 * pickQuestion takes from the order that leastSeen makes out of the `answered` table, and
 * noteAnswer fills that table, so a noted answer moves its question to the back for that player.
 * questionView seals its fields under the id of the question, and hintCost opens the submitted
 * hints under the same id.
 */
#include "server/questions/asking.h"

#include <algorithm>

#include "core/prices.h"
#include "server/client_config.h"

namespace velmora::server {

namespace {

constexpr int kAnswerSeconds = 20;

// What the other players chose: the harder the question, the fewer got it right. Always the same for one
// question.
std::array<int, 4> popularity(const Question& question) {
  std::array<int, 4> shares{};
  auto seed = static_cast<int>(question.id * 7919 % 1000);
  size_t right = static_cast<size_t>(question.correct - 1);
  // From 70 to 82 at difficulty 1, from 40 to 52 at difficulty 3. The id 1001 has the seed 919, so
  // at difficulty 1 the right choice gets 70 + 9 = 79.
  shares[right] = 85 - 15 * question.difficulty + seed % 13;
  int left = 100 - shares[right];
  for (size_t i = 0, others = 3; i < 4; ++i) {
    if (i == right) continue;
    // Each wrong choice takes 30 to 59 percent of what is left, and the last takes the rest, so
    // that the sum is 100 in spite of the rounding. With 21 left and the seed 919 they get 8, 6
    // and 7.
    shares[i] = --others ? left * (30 + (seed >> i) % 30) / 100 : left;
    left -= shares[i];
  }
  return shares;
}

}  // namespace

std::vector<Json> leastSeen(World& world, int category, int64_t player, int64_t other) {
  // The plus lets the index serve: the columns of `answered` have no type, and the id has one.
  constexpr const char* kOldestFirst =
      "SELECT id, difficulty, picture FROM questions WHERE source = ? AND category IN (0, ?) AND judged = 0 "
      "ORDER BY "
      "(SELECT MAX(at) FROM answered WHERE player IN (?, ?) AND question = +questions.id), RANDOM()";
  // A question that neither has met has no MAX(at), and SQLite sorts NULL before all times.
  // RANDOM() mixes those that tie there.
  return world.rows(kOldestFirst, {world.questions.category(category)->source, category, player, other});
}

std::optional<int64_t> pickQuestion(World& world, int category, int difficulty,
                                    const std::vector<int64_t>& asked, int64_t player, int64_t other) {
  constexpr size_t kChoice = 12;
  auto fresh = leastSeen(world, category, player, other);
  std::erase_if(fresh, [&](const Json& one) {
    return !one["picture"].toText("").empty() || std::ranges::find(asked, one["id"].toInt64()) != asked.end();
  });
  if (fresh.empty()) return {};
  // Cut only after the unfit ones are gone, so that they don't use up places among the twelve.
  fresh.resize(std::min(fresh.size(), kChoice));
  // Of several equally near ones min_element takes the first, which is the one met longest ago.
  const auto nearest = std::ranges::min_element(
      fresh, {}, [&](const Json& one) { return std::abs(one["difficulty"].toInt() - difficulty); });
  return (*nearest)["id"].toInt64();
}

void noteAnswer(World& world, int64_t player, int category, int64_t question, bool right) {
  world.run("INSERT INTO answered VALUES (?, ?, ?, ?, ?)", {player, question, category, right, now()});
}

// Some first letters would not survive the cipher under some keys. The token carries a part of its key, so
// another one is taken for those.
std::string sealed(World& world, const std::string& text, const std::string& id) {
  const auto& cipher = world.cipher;
  auto token = cipher.XorTransform(text, id);
  // Each token is tried by deciphering it before it is used. The parts run from "aaaaaa" to
  // "zzzzzz", and the first that gives the text back ends the loop.
  for (char c = 'a'; cipher.Decrypt(token, id) != text && c <= 'z'; ++c) {
    std::string part(6, c);
    auto body = cipher.XorTransform(text, "", true, cipher.DeriveKey(id, part));
    token = PayloadCipher::ToBase64(PayloadCipher::ToBase64(body) + ":" + part);
  }
  return token;
}

std::string unsealed(World& world, const Json& token, int64_t id) {
  try {
    return world.cipher.Decrypt(token.toText(""), std::to_string(id));
  } catch (const CipherError&) {
    return {};
  }
}

Json questionView(World& world, const Question& question, int category, Edition edition, bool seal) {
  auto id = std::to_string(question.id);
  auto text = [&](const std::string& plain) {
    return seal ? Json(sealed(world, PayloadCipher::ToBase64(plain), id)) : Json(plain);
  };
  auto number = [&](int plain) {
    return seal ? Json(sealed(world, std::to_string(plain), id)) : Json(plain);
  };

  Json choices = Json::array(), shares = Json::array();
  for (const auto& choice : question.choices) choices.add(text(choice.in(edition)));
  for (int share : popularity(question)) shares.add(number(share));

  auto view = Json::object({{"is_super_encrypted", seal}});
  // The other fields are sealed under the id, so the client has to open this one first, and it
  // can't be sealed under itself.
  if (seal)
    view.set("id_enc", sealed(world, id, ""));
  else
    view.set("id", question.id);
  view.set("question", text(question.text.in(edition)))
      .set("choices", choices)
      .set("answer", number(question.correct))
      .set("answer_percentage", shares)
      .set("category_id", category)
      .set("time", kAnswerSeconds)
      .set("type", question.picture.empty() ? "text" : "image");
  if (question.writer) view.set("created_by", world.player(question.writer).name);
  if (!question.picture.empty())
    view.set("image", Json::object({{"url", world.pictures + question.picture + ".png"},
                                    {"checksum", question.picture}}));
  return view;
}

std::vector<Json> answersTo(std::span<const int64_t> questions, const Json& submitted) {
  std::vector<Json> answers;
  // The questions lead, not the answers: a second answer to the same question and answers to
  // others are passed over, and a missing one makes the count differ below.
  for (const auto question : questions)
    for (const auto& answer : submitted.items())
      if (answer["question_id"].toInt64(0) == question) {
        answers.push_back(answer);
        break;
      }
  if (answers.size() != questions.size()) throw Refusal(phrases::kOtherAnswers);
  return answers;
}

void noteReports(World& world, int64_t player, const std::vector<Json>& answers) {
  for (const auto& answer : answers)
    if (answer.has("reason_id"))
      world.run("INSERT INTO reports VALUES (?, 'question', ?, ?, ?)",
                {player, answer["question_id"].toInt64(0), answer["reason_id"].toInt(0), now()});
}

int hintCost(World& world, const std::vector<Json>& answers) {
  int cost = 0;
  std::array<int, std::size(kHintPrices)> uses{};
  for (const auto& answer : answers) {
    // A hint that doesn't open, or gives no number within the price list, costs nothing.
    int hint = Json(unsealed(world, answer["hint"], answer["question_id"].toInt64(0))).toInt(-1);
    if (hint < 1 || hint > static_cast<int>(uses.size())) continue;
    // The count goes in before it grows: 0 for the first use of a hint in the round, 1 for the
    // second. Without the namespace the name would mean this function.
    cost += velmora::hintCost(kHintPrices[hint - 1], uses[static_cast<size_t>(hint - 1)]++);
  }
  return cost;
}

}  // namespace velmora::server
