#pragma once
#include <cstdint>

namespace velmora::server {

constexpr int kAllCategories = -1;  // of record mode, as clients name it
constexpr int kRockets = 3;         // at the start; without one left, a wrong answer ends the game

// A player's latest game in record mode: alone against the clock, question after question. It counts as it is
// played, so nothing is left to do for one that breaks off.
struct RecordGame {
  static constexpr const char* kTable = "record_games";
  enum class Phase { Over, Asking, Offering };  // stored. Offering: the player may buy one more chance

  int64_t id = 0;  // the player's
  Phase phase = Phase::Over;
  int category = kAllCategories;
  int64_t clan = 0;  // of the player at its start, for which alone it counts
  int score = 0, rockets = 0;
  int coins = 0;  // that it has brought
  int64_t question = 0;
  int questionCategory = 0;
  bool answerTwice = false;  // a wrong answer to the question doesn't count yet
  bool survived = false;     // the second chance is used up
  int64_t at = 0;            // of the latest step

  bool operator==(const RecordGame&) const = default;
};

template <class Visit>
void fields(RecordGame& g, Visit visit) {
  visit("phase", g.phase);
  visit("category", g.category);
  visit("clan", g.clan);
  visit("score", g.score);
  visit("rockets", g.rockets);
  visit("coins", g.coins);
  visit("question", g.question);
  visit("question_category", g.questionCategory);
  visit("answer_twice", g.answerTwice);
  visit("survived", g.survived);
  visit("at", g.at);
}

struct RecordHint {
  const char* name;
  int price;  // in the first zone
};
// In the order of the client's buttons.
constexpr RecordHint kRecordHints[] = {
    {"DELETE_WRONG", 20}, {"ANSWER_AGAIN", 30}, {"ANSWER_PERCENTAGE", 30}, {"SKIP", 40}};

// The further a game gets, the harder the questions, the shorter the time and the dearer the hints.
struct RecordZone {
  int number = 1;
  int begin = 0, end = 0;  // scores
  int seconds = 0;         // for each answer
  int reward = 0;          // coins, at its end
  int difficulty = 0;      // of most questions

  int priceOf(const RecordHint& hint) const;
};
RecordZone zoneAt(int score);
int survivalCost(const RecordGame& game);  // coins for the second chance

}  // namespace velmora::server
