/*
 * Loads the categories and their questions from the data folder once, in the constructor, and
 * answers lookups from memory afterwards. Questions are kept by source, so categories that share a
 * source share one list, and its file is read once. The place of a question in its file makes its
 * id, and `question` turns the id back into source and place. A question that can't be read ends
 * the loading with an error that names its file and number.
 */
#include "server/questions.h"

#include <algorithm>
#include <stdexcept>

#include "core/files.h"
#include "core/json.h"

namespace velmora::server {

namespace {

Json readFile(const std::string& path) {
  auto bytes = Files::read(path);
  auto json = bytes ? Json::parse(*bytes) : std::nullopt;
  if (!json) throw std::runtime_error(path + (bytes ? " is not JSON" : " can't be read"));
  return *json;
}

Words words(const Json& json) { return {json["ar"].toText(), json["fa"].toText(), json["en"].toText()}; }

Question readQuestion(const Json& json, int64_t id) {
  Question question{.id = id, .text = words(json["text"])};
  for (size_t i = 0; i < question.choices.size(); ++i) question.choices[i] = words(json["choices"][i]);
  question.correct = json["correct"].toInt();
  question.difficulty = json["difficulty"].toInt();
  question.picture = json["picture"].toText("");
  if (question.correct < 1 || question.correct > 4)
    throw JsonError("\"correct\" is " + json["correct"].dump());
  return question;
}

std::vector<Question> readQuestions(const std::string& path, int source) {
  std::vector<Question> questions;
  auto file = readFile(path);
  for (const auto& json : file["questions"].items()) {
    // Counted from 1 by what is read so far: the third question of source 7 gets the id 7003. The
    // place has three digits of the id, so a source has room for 999.
    auto number = static_cast<int64_t>(questions.size()) + 1;
    try {
      questions.push_back(readQuestion(json, source * 1000 + number));
    } catch (const JsonError& error) {
      throw std::runtime_error(path + ", question " + std::to_string(number) + ": " + error.what());
    }
  }
  if (questions.size() < 3) throw std::runtime_error(path + " has fewer than three questions");
  return questions;
}

}  // namespace

Questions::Questions(const std::string& folder) {
  auto file = readFile(folder + "/categories.json");
  for (const auto& json : file.items()) {
    Category category{json["id"].toInt(), editionOf(json["language"].toText()), json["questions"].toInt(),
                      words(json["title"]), json["picture"].toText("")};
    if (!questions_.contains(category.source))
      questions_[category.source] =
          readQuestions(folder + "/questions/" + std::to_string(category.source) + ".json", category.source);
    categories_.push_back(std::move(category));
  }
}

const Category* Questions::category(int id) const {
  auto found =
      std::find_if(categories_.begin(), categories_.end(), [&](const auto& one) { return one.id == id; });
  return found == categories_.end() ? nullptr : &*found;
}

const Question& Questions::question(int64_t id) const {
  // Undoes the numbering of readQuestions: 7003 gives source 7 and index 2. An unknown source or
  // place makes `at` throw std::out_of_range.
  return questions_.at(static_cast<int>(id / 1000)).at(static_cast<size_t>(id % 1000 - 1));
}

const std::vector<Question>& Questions::of(int category) const {
  // The category must exist; ids from `offered` do.
  return questions_.at(this->category(category)->source);
}

std::vector<int> Questions::offered(Edition edition) const {
  std::vector<int> ids;
  for (const auto& category : categories_)
    if (category.edition == edition) ids.push_back(category.id);
  return ids;
}

}  // namespace velmora::server
