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

Question readQuestion(const Json& json, int category, size_t index) {
  Question question{.id = category * 1000 + static_cast<int64_t>(index) + 1, .category = category};
  question.text = words(json["text"]);
  for (size_t i = 0; i < question.choices.size(); ++i) question.choices[i] = words(json["choices"][i]);
  question.correct = json["correct"].toInt();
  question.difficulty = json["difficulty"].toInt();
  question.picture = json["picture"].toText("");
  if (question.correct < 1 || question.correct > 4) throw JsonError("\"correct\" is " + json["correct"].dump());
  return question;
}

}  // namespace

Questions::Questions(const std::string& folder) {
  for (const auto& json : readFile(folder + "/categories.json").items()) {
    Category category{json["id"].toInt(), words(json["title"]), json["picture"].toText("")};
    auto path = folder + "/questions/" + std::to_string(category.id) + ".json";
    auto file = readFile(path);
    auto& questions = questions_[category.id];
    for (const auto& question : file["questions"].items()) {
      try {
        questions.push_back(readQuestion(question, category.id, questions.size()));
      } catch (const JsonError& error) {
        throw std::runtime_error(path + ", question " + std::to_string(questions.size() + 1) + ": " + error.what());
      }
    }
    if (questions.size() < 3) throw std::runtime_error(path + " has fewer than three questions");
    categories_.push_back(std::move(category));
  }
}

const Category* Questions::category(int id) const {
  auto found = std::find_if(categories_.begin(), categories_.end(), [&](const auto& one) { return one.id == id; });
  return found == categories_.end() ? nullptr : &*found;
}

const Question& Questions::question(int64_t id) const {
  return questions_.at(static_cast<int>(id / 1000)).at(static_cast<size_t>(id % 1000 - 1));
}

const std::vector<Question>& Questions::of(int category) const { return questions_.at(category); }

std::vector<int> Questions::offered(Edition edition) const {
  std::vector<int> ids;
  for (const auto& category : categories_)
    if (editionOfCategory(category.id) == edition) ids.push_back(category.id);
  return ids;
}

// The clients' built-in tables give each edition ids of its own.
Edition editionOfCategory(int id) {
  return id >= 161 && id <= 176 ? Edition::Arabic : id >= 147 && id <= 160 ? Edition::English : Edition::Persian;
}

}  // namespace velmora::server
