#pragma once
#include <optional>
#include <string>
#include <vector>

#include "config/app_constants.h"
#include "core/json.h"
#include "model/games/abstract_question.h"

namespace velmora {

inline constexpr int kGeneralRecord = -1;  // in place of a category: questions of all of them

// The player in a game.
struct RecordUserState {
  int rockets = 0;          // a wrong answer costs one
  int score = 0;            // the record so far
  bool canSurvive = false;  // the game is over, but one more chance is for sale
  int surviveCost = 0;      // coins
  int surviveTime = 0;      // milliseconds to decide

  RecordUserState() = default;
  explicit RecordUserState(const Json& user);
};

// The further a game gets, the harder is the zone.
struct RecordZone {
  int zoneNumber = 0;
  int endZoneReward = 0;
  int endZoneQuestion = 0;  // the score that ends it
  int answerTime = 0;       // seconds for each question

  RecordZone() = default;
  explicit RecordZone(const Json& zone);
};

// What the player had reached before the game.
struct RecordStats {
  int bestRecord = 0, dailyRecord = 0, weeklyRecord = 0;

  RecordStats() = default;
  explicit RecordStats(const Json& record);  // throws JsonError when one is missing
};

struct HintPrice {
  HintType type = HintType::none;
  int price = 0;
  std::string currency;

  explicit HintPrice(const Json& hint);  // throws JsonError
};

class RecordQuestion : public AbstractQuestion {
 public:
  int answeredChoice = 0;  // from 1; 0: none in time
  std::string categoryTitle;

  explicit RecordQuestion(const Json& question);  // throws JsonError
};

// A game in record mode as the server's replies describe it. Only those change it.
class RecordGameplayDeserialization {
 public:
  int categoryId = kGeneralRecord;
  std::optional<RecordQuestion> currentQuestion, nextQuestion;  // the one on screen, and what comes after it
  RecordZone currentZone;
  std::vector<HintPrice> hints;
  RecordUserState userData;
  std::optional<RecordStats> scores;
  bool gameOver = false;
  bool hasZoneChanged = false;
  bool answerAgain = false;  // the answer was wrong, and a hint lets the player try once more
  int addedCoins = 0;        // that the game has brought

  // Throws JsonError, having changed nothing, when the reply is none of a game.
  void Parse(const Json& reply);
  const HintPrice* GetHint(HintType type) const;
  void AdvanceQuestion() { currentQuestion = nextQuestion; }
  // A game of all categories counts for the records that the main page shows.
  void ApplyFinalScore() const;
};

}  // namespace velmora
