#pragma once
#include <array>
#include <string>
#include <vector>

#include "core/json.h"
#include "server/edition.h"

namespace velmora::server {

struct Category {
  int id = 0;
  Edition edition = Edition::Arabic;  // whose players choose it
  int source = 0;                     // editions share questions: the category whose questions it has
  Words title;
  std::string picture;  // name of one that comes with the client
};

struct Question {
  static constexpr const char* kTable = "questions";

  // Those of the data folder are numbered by their place there, so that a running game keeps its questions
  // when a file grows or a word is mended. All others come after them.
  int64_t id = 0;
  int source = 0;
  Words text;
  std::array<Words, 4> choices;
  int correct = 1;      // from 1
  int difficulty = 1;   // to 3
  std::string picture;  // name of one of the server's own

  bool operator==(const Question&) const = default;
};
constexpr int64_t kLastIdOfFiles = 999'999;

Json toColumn(const Words& words);
void fromColumn(const Json& column, Words& words);
Json toColumn(const std::array<Words, 4>& choices);
void fromColumn(const Json& column, std::array<Words, 4>& choices);

template <class Visit>
void fields(Question& q, Visit visit) {
  visit("source", q.source);
  visit("text", q.text);
  visit("choices", q.choices);
  visit("correct", q.correct);
  visit("difficulty", q.difficulty);
  visit("picture", q.picture);
}

// The categories and first questions, from the data folder: categories.json and questions/<source>.json.
class Questions {
 public:
  explicit Questions(std::string folder);  // this and `inFiles` throw std::runtime_error that names the file

  std::vector<Question> inFiles() const;

  const std::vector<Category>& categories() const { return categories_; }
  const Category* category(int id) const;
  std::vector<int> offered(Edition edition) const;

 private:
  std::string folder_;
  std::vector<Category> categories_;
};

}  // namespace velmora::server
