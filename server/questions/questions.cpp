/*
 * Reads the categories into memory and hands out the questions of the data folder as lists to be
 * stored. inFiles gives those that belong to a source, ofOwnPlayers those that still have to be
 * reviewed; both read their files anew at each call. The ids come from the place in the file and
 * are the same each time as long as the order stays. The column functions turn the texts of a
 * question into JSON text for the database and back.
 */
#include "server/questions/questions.h"

#include <algorithm>
#include <set>
#include <stdexcept>

#include "core/files.h"

namespace velmora::server {

namespace {

Json readFile(const std::string& path) {
  auto bytes = Files::read(path);
  auto json = bytes ? Json::parse(*bytes) : std::nullopt;
  if (!json) throw std::runtime_error(path + (bytes ? " is not JSON" : " can't be read"));
  return *json;
}

Words words(const Json& json) { return {json["ar"].toText(), json["fa"].toText(), json["en"].toText()}; }
Json inJson(const Words& words) {
  return Json::object({{"ar", words.ar}, {"fa", words.fa}, {"en", words.en}});
}

Question readQuestion(const Json& json, int source, int64_t number) {
  // The second question of source 12 is 12002. Three digits are left for the number, so a source
  // has room for 999.
  Question question{.id = source * 1000 + number, .source = source, .text = words(json["text"])};
  for (size_t i = 0; i < question.choices.size(); ++i) question.choices[i] = words(json["choices"][i]);
  question.correct = json["correct"].toInt();
  question.difficulty = json["difficulty"].toInt();
  question.picture = json["picture"].toText("");
  // Checked here because later code takes `correct` - 1 as an index into the four choices.
  if (question.correct < 1 || question.correct > 4)
    throw JsonError("\"correct\" is " + json["correct"].dump());
  return question;
}

std::vector<Question> readQuestions(const std::string& path, int source) {
  std::vector<Question> questions;
  auto file = readFile(path);
  for (const auto& json : file["questions"].items()) {
    auto number = static_cast<int64_t>(questions.size()) + 1;
    try {
      questions.push_back(readQuestion(json, source, number));
    } catch (const JsonError& error) {
      // A JsonError knows only the value, so the path and the number of the question are added for
      // whoever mends the file.
      throw std::runtime_error(path + ", question " + std::to_string(number) + ": " + error.what());
    }
  }
  if (questions.size() < 3) throw std::runtime_error(path + " has fewer than three questions");
  return questions;
}

}  // namespace

Json toColumn(const Words& words) { return inJson(words).dump(); }
// A column that holds no JSON makes value() throw std::bad_optional_access.
void fromColumn(const Json& column, Words& into) { into = words(Json::parse(column.toText()).value()); }

Json toColumn(const std::array<Words, 4>& choices) {
  Json all = Json::array();
  for (const auto& choice : choices) all.add(inJson(choice));
  return all.dump();
}
void fromColumn(const Json& column, std::array<Words, 4>& choices) {
  const auto all = Json::parse(column.toText()).value();
  // By position, since `correct` names a choice by its place.
  for (size_t i = 0; i < choices.size(); ++i) choices[i] = words(all[i]);
}

Questions::Questions(std::string folder) : folder_(std::move(folder)) {
  auto file = readFile(folder_ + "/categories.json");
  for (const auto& json : file.items())
    categories_.push_back({json["id"].toInt(), editionOf(json["language"].toText()),
                           json["questions"].toInt(), words(json["title"]), json["picture"].toText("")});
}

std::vector<Question> Questions::inFiles() const {
  // Several categories may name the same source. The set keeps each once, so that no question is
  // returned twice under one id.
  std::set<int> sources;
  for (const auto& category : categories_) sources.insert(category.source);
  std::vector<Question> all;
  for (int source : sources)
    for (auto& question : readQuestions(folder_ + "/questions/" + std::to_string(source) + ".json", source))
      all.push_back(std::move(question));
  return all;
}

std::vector<Question> Questions::ofOwnPlayers(Edition edition) const {
  constexpr int kFirst = 900;  // above all sources
  std::vector<Question> all;
  const auto file = readFile(folder_ + "/players/" + nameOf(edition) + ".json");
  for (const auto& json : file.items()) {
    const auto inAll = [](const Json& text) { return Words{text.toText(), text.toText(), text.toText()}; };
    const int id = json["category"].toInt();
    // An edition of value 1 starts at 901001. That is above the sources below 900 and still within
    // kLastIdOfFiles. `correct` isn't set and stays 1, so the file has to put the right choice
    // first. The category must be in categories.json, as its source is taken from there.
    Question question{
        .id = (kFirst + static_cast<int>(edition)) * 1000 + static_cast<int64_t>(all.size()) + 1,
        .source = category(id)->source,
        .text = inAll(json["question"]),
        .category = id,
        .judged = Judged::NotYet,
        .flaw = json["flaw"].toInt(0)};
    for (size_t i = 0; i < question.choices.size(); ++i) question.choices[i] = inAll(json["choices"][i]);
    all.push_back(std::move(question));
  }
  return all;
}

const Category* Questions::category(int id) const {
  auto found =
      std::find_if(categories_.begin(), categories_.end(), [&](const auto& one) { return one.id == id; });
  // The pointer stays good because the list isn't changed after the constructor.
  return found == categories_.end() ? nullptr : &*found;
}

std::vector<int> Questions::offered(Edition edition) const {
  std::vector<int> ids;
  for (const auto& category : categories_)
    if (category.edition == edition) ids.push_back(category.id);
  return ids;
}

}  // namespace velmora::server
