/*
 * Turns questions and whole games into JSON and back, for the server's replies and for the file of
 * a saved game. Reading never insists on a member: what is missing gets a default. ToJson and the
 * constructor of each type have to agree on names and forms, or a saved game loses that part when
 * it is loaded.
 */
#include "features/tournament/tournament_question.h"

#include <algorithm>

namespace velmora::tournament {
namespace {

// An item that isn't text becomes an empty one instead of being dropped, so the positions still
// match `answer` and `answer_percentage`.
std::vector<std::string> texts(const Json& list) {
  std::vector<std::string> read;
  for (const auto& item : list.items()) read.push_back(item.toText(""));
  return read;
}

std::vector<int> numbers(const Json& list) {
  std::vector<int> read;
  for (const auto& item : list.items()) read.push_back(item.toInt(0));
  return read;
}

Json array(const auto& values) { return Json::array(std::vector<Json>(values.begin(), values.end())); }

}  // namespace

// The server's questions may come without the player's part; the defaults then equal those of a
// new Question. For `reasonId` that is -1, not 0, as -1 stands for no report.
Question::Question(const Json& json)
    : is_super_encrypted(json["is_super_encrypted"].toBool(false)),
      question(json["question"].toText("")),
      choices(texts(json["choices"])),
      answer(json["answer"].toInt(0)),
      type(json["type"].toText("")),
      category_id(json["category_id"].toInt(0)),
      reason_id(json["reason_id"].toInt(0)),
      created_by(json["created_by"].toText("")),
      answer_percentage(numbers(json["answer_percentage"])),
      id_enc(json["id_enc"].toText("")),
      userAnswerIndex(json["userAnswerIndex"].toInt(0)),
      status(static_cast<TournamentQuestionStatus>(json["status"].toInt(0))),
      time(json["time"].toInt(0)),
      hint(static_cast<HintType>(json["hint"].toInt(0))),
      reasonId(json["reasonId"].toInt(-1)),
      rate(json["rate"].toInt(0)) {}

// The enums are written as their numbers, so a wrong answer is kept as -1 and read back by the
// same cast.
Json Question::ToJson() const {
  return Json::object({{"is_super_encrypted", is_super_encrypted},
                       {"question", question},
                       {"choices", array(choices)},
                       {"answer", answer},
                       {"type", type},
                       {"category_id", category_id},
                       {"reason_id", reason_id},
                       {"created_by", created_by},
                       {"answer_percentage", array(answer_percentage)},
                       {"id_enc", id_enc},
                       {"userAnswerIndex", userAnswerIndex},
                       {"status", static_cast<int>(status)},
                       {"time", time},
                       {"hint", static_cast<int>(hint)},
                       {"reasonId", reasonId},
                       {"rate", rate}});
}

// The questions are a text of their own inside the file.
QuestionSet::QuestionSet(const Json& json)
    : timeLeft(json["time_left"].toInt(kNoTime)),
      correctAnswersCount(json["correct_answers_count"].toInt(0)),
      usedCoins(json["used_coins"].toInt(0)),
      needsSync(json["needs_sync"].toBool(false)) {
  // Text that can't be parsed gives an empty list, not an error.
  const auto list = Json::parse(json["questions"].toText("")).value_or(Json());
  for (const auto& question : list.items()) questions.emplace_back(question);
  // Needs the questions to be read already. The upper end is their count, not the last index,
  // because a game with all questions answered stands there: with 10 questions, 12 becomes 10 and
  // 10 stays.
  currQuestionIndex = std::clamp(json["curr_question_index"].toInt(0), 0, static_cast<int>(questions.size()));
}

Json QuestionSet::ToJson() const {
  Json list = Json::array();
  for (const auto& question : questions) list.add(question.ToJson());
  auto json = Json::object({{"curr_question_index", currQuestionIndex},
                            {"questions", list.dump()},
                            {"correct_answers_count", correctAnswersCount},
                            {"used_coins", usedCoins},
                            {"needs_sync", needsSync}});
  // Left out when unknown, so that reading it back gives kNoTime again.
  if (timeLeft != kNoTime) json.set("time_left", static_cast<double>(timeLeft));
  return json;
}

}  // namespace velmora::tournament
