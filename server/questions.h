#pragma once
#include <array>
#include <map>
#include <string>
#include <vector>

#include "server/edition.h"

namespace velmora::server {

struct Category {
  int id = 0;
  Edition edition = Edition::Arabic;  // whose players choose it
  int source = 0;                     // editions share questions: the category whose file holds them
  Words title;
  std::string picture;  // name of one that comes with the client
};

struct Question {
  int64_t id = 0;
  Words text;
  std::array<Words, 4> choices;
  int correct = 1;      // from 1
  int difficulty = 1;   // to 3
  std::string picture;  // name of one of the server's own
};

// All questions and categories, read once from the data folder: categories.json and questions/<source>.json.
class Questions {
 public:
  explicit Questions(const std::string& folder);  // throws std::runtime_error that names the file

  const std::vector<Category>& categories() const { return categories_; }
  const Category* category(int id) const;
  const Question& question(int64_t id) const;
  const std::vector<Question>& of(int category) const;
  std::vector<int> offered(Edition edition) const;

 private:
  std::vector<Category> categories_;
  std::map<int, std::vector<Question>> questions_;  // by source
};

}  // namespace velmora::server
