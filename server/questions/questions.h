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

// Of a question that a player has written. Stored.
enum class Judged { Accepted, NotYet, Declined };

struct Question {
  static constexpr const char* kTable = "questions";

  // Those of the data folder are numbered by their place there, so that a running game keeps its questions
  // when a file grows or a word is mended. Those that players write come after them.
  int64_t id = 0;
  int source = 0;
  Words text;
  std::array<Words, 4> choices;
  int correct = 1;      // from 1
  int difficulty = 1;   // to 3
  std::string picture;  // name of one of the server's own

  // Players write in one language, which stands in all three places of the texts. So their questions are
  // asked in one category only, all others in each that has the source.
  int64_t writer = 0;
  int category = 0;
  Judged judged = Judged::Accepted;
  int reason = 0;  // for which it was declined, by its id in the catalogue
  int flaw = 0;    // the reason for which the server's own players decline it; 0: they accept it
  int64_t sentAt = 0;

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
  visit("writer", q.writer);
  visit("category", q.category);
  visit("judged", q.judged);
  visit("reason", q.reason);
  visit("flaw", q.flaw);
  visit("sent_at", q.sentAt);
}

// The categories and first questions, from the data folder: categories.json, questions/<source>.json and, for
// what the server's own players have written, players/<language>.json.
class Questions {
 public:
  explicit Questions(std::string folder);  // what reads files throws std::runtime_error that names the file

  std::vector<Question> inFiles() const;
  std::vector<Question> ofOwnPlayers(Edition edition) const;  // still without their writers

  const std::vector<Category>& categories() const { return categories_; }
  const Category* category(int id) const;
  std::vector<int> offered(Edition edition) const;

 private:
  std::string folder_;
  std::vector<Category> categories_;
};

}  // namespace velmora::server
